#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <unordered_map>

// New restaurants open at a pace that friends never meet, not even fifty at once, and a script can't fill the disk.
// All may come by one address, so the pace is that of the server as a whole.
//
// When more want in, they stand in a line, and who asked first is first as long as he goes on asking. So a script that
// comes under ever new names keeps nobody out.
class NewcomersLine {
public:
    static constexpr int atOnce = 60;
    static constexpr int pace = 60;       // seconds for each one after them
    static constexpr int patience = 120;  // seconds for which a place is kept

    // Whether this account may have a restaurant now. It then leaves the line.
    bool admits(const std::string& user_id, std::int64_t now);

private:
    struct Waiting {
        std::string user_id;
        std::int64_t asked_at;
    };
    std::map<std::int64_t, Waiting> line;  // by their numbers
    std::unordered_map<std::string, std::int64_t> numbers;
    std::int64_t last_number = 0;
    std::int64_t full_since = 0;  // no place was left then; each `pace` since has brought another one
};
