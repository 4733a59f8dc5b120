#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

#include "rules/tables/ShopRows.h"

// Adverts: how long they run and what they bring.
namespace adverts {

// A fixed advert runs from its purchase. With the other kind, players compete for the next full hour: the more copies
// of the advert they buy, the better their place.
enum Type { FIXED = 1, FIXED_RANK };
inline bool isContest(const AdRow& advert) { return advert.ad_type == FIXED_RANK; }

enum Channel { world = 1, group, friends };
inline constexpr int worldShares = 1, groupShares = 3;
inline constexpr int mostCopies = 9999;     // of one purchase
inline constexpr int longestWording = 140;  // characters

// How much longer an advert runs because of its likes, in percent.
inline int likeBonus(int likes) { return 2 * std::clamp(likes, 0, 25); }

inline std::int64_t endOf(const AdRow& advert, std::int64_t begin, int likes) {
    return begin + std::int64_t{advert.ad_time} * (100 + (isContest(advert) ? 0 : likeBonus(likes))) / 100;
}

// How much of its effect a contest advert has, in percent, for each band of places.
inline std::array<int, 7> bandBonuses(const AdRow& advert) {
    return {advert.rank_value1, advert.rank_value2, advert.rank_value3, advert.rank_value4,
            advert.rank_value5, advert.rank_value6, advert.rank_value7};
}
inline int placeBonus(const AdRow& advert, int place) {
    constexpr std::array lastOfBand{1, 3, 10, 50, 200, 1000, 999999};
    if (place < 1 || place > lastOfBand.back()) return 0;
    return bandBonuses(advert)[std::ranges::lower_bound(lastOfBand, place) - lastOfBand.begin()];
}

}  // namespace adverts
