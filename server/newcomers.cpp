#include "server/newcomers.h"

#include <algorithm>

#include "server/dates.h"

bool NewcomersLine::admits(const std::string& user_id, std::int64_t now) {
    const std::int64_t number = numbers.try_emplace(user_id, ++last_number).first->second;
    line[number] = {user_id, now};

    if (full_since > now) full_since = 0;  // the clock was set back
    full_since = std::max(full_since, now - std::int64_t{atOnce} * pace);
    std::int64_t places = (now - full_since) / pace;
    for (auto one = line.begin(); places > 0 && one->first != number;) {
        if (isOver(one->second.asked_at + patience, now, patience)) {
            numbers.erase(one->second.user_id);
            one = line.erase(one);
        } else {
            ++one;
            --places;
        }
    }
    if (places == 0) return false;
    full_since += pace;
    line.erase(number);
    numbers.erase(user_id);
    return true;
}
