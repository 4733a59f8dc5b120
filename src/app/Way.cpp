#include "app/Way.h"

#include <cassert>
#include <map>

std::vector<const void*>& ways::offersFor(std::string_view way) {
    // Offers are made before main() begins, in any order: the first one brings the table about.
    static std::map<std::string_view, std::vector<const void*>> offers;
    return offers[way];
}

const void* ways::latestOffer(std::string_view way) {
    assert(!offersFor(way).empty() && "a way that no screen offers");
    return offersFor(way).back();
}
