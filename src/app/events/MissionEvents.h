#pragma once

#include <vector>

#include "app/QvEventCenter/QvEvent.h"
#include "rules/Reward.h"

namespace wire {
class MissionStateData;
class SGetMission;
}  // namespace wire

struct MissionUpdate {
    const wire::MissionStateData* MISSION_DATA = nullptr;
    int UPDATE_TYPE = 0;  // 0 added, 1 claimed, 2 changed
    bool isNewMission = false;
    bool isGetFinshMission = false;
};

namespace QvEvent {

inline constexpr Event<MissionUpdate> missionUpdate{"Mission.missionUpdate"};
inline constexpr Event<MissionUpdate> UpdateLimitMission{"Mission.UpdateLimitMission"};
inline constexpr Event<wire::SGetMission> UpdateLimitMissionData{"Mission.UpdateLimitMissionData"};
inline constexpr Event<wire::MissionStateData> UpdateSeasonMission{"Mission.UpdateSeasonMission"};
// The rewards of a mission that was just claimed. Only the Japan edition shows them in a window, and sends this.
inline constexpr Event<std::vector<Reward>> showMissionRewards{"Mission.showMissionRewards"};

}  // namespace QvEvent
