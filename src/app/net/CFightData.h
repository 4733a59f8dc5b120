#pragma once

#include <string>
#include <string_view>

// The names of the latest messages between client and server, for the report that is sent when their data no longer
// match.
inline struct CFightDataModule {
    std::string battle_log_buf;

    void note(std::string_view speaker, std::string_view message) {
        constexpr std::size_t longest = 4096;
        battle_log_buf.append(speaker).append(message).append("\n");
        if (battle_log_buf.size() > longest) battle_log_buf.erase(0, battle_log_buf.find('\n', longest / 2) + 1);
    }
} CFightData;
