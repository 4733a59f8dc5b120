#pragma once

#include <string>
#include <string_view>

// What client and server told each other last, by the names of the messages. It is reported when the two no longer
// agree.
inline struct CFightDataModule {
    std::string battle_log_buf;

    void note(std::string_view speaker, std::string_view message) {
        constexpr std::size_t longest = 4096;
        battle_log_buf.append(speaker).append(message).append("\n");
        if (battle_log_buf.size() > longest) battle_log_buf.erase(0, battle_log_buf.find('\n', longest / 2) + 1);
    }
} CFightData;
