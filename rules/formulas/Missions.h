#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>

#include "rules/tables/PlayerRows.h"

namespace missions {

// Conditions that are met or not have the target 1, whatever their parameters say.
inline int target(const MissionRow& mission) {
    const bool metOrNot = mission.type_id == 11 || mission.type_id == 20 || mission.type_id == 39;
    return metOrNot ? 1 : mission.param2;
}

// What the mission's cell shows; `reported` is the server's count, if it sent one.
inline std::int64_t progress(const MissionRow& mission, std::optional<std::int64_t> reported, bool claimed) {
    const std::int64_t count = reported.value_or(target(mission));
    return claimed ? std::max<std::int64_t>(count, target(mission)) : count;
}

inline std::int64_t secondsLeft(std::int64_t begin, std::int64_t lifetime, std::int64_t now) {
    return std::max<std::int64_t>(begin + lifetime - now, 0);
}

// Whether a mission that is claimed, or whose time is over, is still listed.
inline bool staysListed(const MissionRow& mission) { return mission.visiable2 == 1; }

}  // namespace missions
