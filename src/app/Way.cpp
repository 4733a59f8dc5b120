#include "app/Way.h"

#include <cassert>
#include <map>

std::vector<const void*>& ways::offersFor(std::string_view way) {
    // Offers register before main() begins, in any order, so the first one creates the table.
    static std::map<std::string_view, std::vector<const void*>> offers;
    return offers[way];
}

const void* ways::latestOffer(std::string_view way) {
    assert(!offersFor(way).empty() && "a way that no screen offers");
    return offersFor(way).back();
}
