#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

#include "rules/tables/ShopRows.h"

// Adverts: how long they run and what they bring.
namespace adverts {

// A fixed advert runs from its purchase. For the other kind one bids, in copies, for the next full hour.
enum Type { FIXED = 1, FIXED_RANK };
inline bool isContest(const AdRow& advert) { return advert.ad_type == FIXED_RANK; }

enum Channel { world = 1, group, friends };
inline constexpr int worldShares = 1, groupShares = 3;
inline constexpr int mostCopies = 9999;     // of one purchase
inline constexpr int longestWording = 140;  // characters

// In percent of the running time.
inline int likeBonus(int likes) { return 2 * std::clamp(likes, 0, 25); }

inline std::int64_t endOf(const AdRow& advert, std::int64_t begin, int likes) {
    return begin + std::int64_t{advert.ad_time} * (100 + (isContest(advert) ? 0 : likeBonus(likes))) / 100;
}

// In percent of the effect, for each band of places.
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
