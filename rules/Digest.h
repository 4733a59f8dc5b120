#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// A checksum (FNV-1a), by which a client and a server find out whether they have read the same tables.
class Digest {
public:
    void add(std::string_view text) {
        for (const unsigned char byte : text) sum = (sum ^ byte) * 0x100000001b3;
    }
    std::string text() const { return std::to_string(sum); }

private:
    std::uint64_t sum = 0xcbf29ce484222325;
};
