#include "app/Activity/ActivityLimitMission.h"

#include <algorithm>
#include <set>

#include "app/DataCenter/ConfigData.h"
#include "app/Edition.h"
#include "app/Mission/BaseMissionLayer.h"
#include "app/public/Countdown.h"
#include "app/public/Requests.h"
#include "app/public/ServerTime.h"

using namespace engine;

namespace {

// The page needs the hub, which closes when a mission leads to something on the main screen.
const ActivityPage::Offer offer(LIMIT_MISSION, [](int active_id, Node& hub) -> Ref<ActivityPage> {
    return make<ActivityLimitMission>(active_id, hub);
});

constexpr std::int64_t serverLag = 3;  // seconds after a start by which the server has surely handed the mission out

BaseMissionLayer::TimeWindow getLimitTimeOfMissionId(const ActivityFile& file, int mission_id) {
    const auto named = std::ranges::find(file.missions, mission_id, &ActivityFile::Mission::missionID);
    if (named != file.missions.end()) return {named->begin_time, named->last_time};
    if (ConfigData->st_mission.at(mission_id).limit_time > 0) return {};
    return {.seconds = file.endTime() - file.startTime};
}

}  // namespace

ActivityLimitMission::ActivityLimitMission(int active_id, Node& hub)
    : ActivityPage("ActivityUI/Node_timeMission1", active_id) {
    showHost();
    if (edition().countsSeasonItems) showCounter(file.iconID.value_or(0));
    const auto list = make<BaseMissionLayer>(uimap["ScrollView_1"], hub, MISSION_TYPE_LIMIT);
    list->windowOf = [this](int mission_id) { return getLimitTimeOfMissionId(file, mission_id); };
    addChild(list);
    askAtNextStart();
}

void ActivityLimitMission::askAtNextStart() {
    std::set<std::int64_t> ahead;
    for (const auto& mission : file.missions) {
        if (mission.begin_time > ServerTime->getTime()) ahead.insert(mission.begin_time);
    }
    if (ahead.empty()) return;
    const auto ask = [this] {
        requests::missions(MISSION_TYPE_LIMIT, false);
        askAtNextStart();
    };
    countDown(*this, *ahead.begin() + serverLag, [](std::int64_t) {}, ask);
}
