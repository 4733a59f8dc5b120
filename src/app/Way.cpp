#include "app/Way.h"

#include <map>

std::vector<const void*>& ways::offersFor(std::string_view way) {
    // Offers are made before main() begins, in any order: the first one brings the table about.
    static std::map<std::string_view, std::vector<const void*>> offers;
    return offers[way];
}
