#include "rules/formulas/Missions.h"
#include "../Business.h"
#include "../Sample.h"
#include "../Screens.h"
#include "Sample.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MissionData.h"
#include "app/Mission/MissionLayer.h"
#include "app/Mission/MissionRewardTipJP.h"
#include "app/MyApp.h"
#include "app/public/ServerTime.h"
#include "app/public/story/StoryNode.h"
#include "engine/scene/Loop.h"
#include "scene.pb.h"

namespace {

constexpr int dueMainMission = 10007;

// Of the main missions, all before the current one have been claimed. In every other class, some missions are under
// way, one can be claimed, and at least one has been.
const Sample sampleMissions{[](Sample::Kind) {
    for (int mission_class = MISSION_TYPE_MAIN; mission_class <= MISSION_TYPE_LIMIT; ++mission_class) {
        wire::SGetMission list;
        list.set_mission_class(mission_class);
        list.set_other_mission_num(4);
        for (const MissionRow& row : ConfigData->st_mission) {
            const bool isMain = mission_class == MISSION_TYPE_MAIN;
            if (row.mission_type != mission_class || (isMain && row.mission_id > dueMainMission)) continue;
            const int number = list.mission_datas_size();
            auto& mission = *list.add_mission_datas();
            mission.set_mission_class(mission_class);
            mission.set_mission_id(row.mission_id);
            const bool earned = mission_class == MISSION_TYPE_ECHIE && number % 5 <= row.group_id % 3;
            mission.set_is_get(isMain ? row.mission_id < dueMainMission : number == 1 || (earned && number != 2));
            mission.set_is_finsh(mission.is_get() || (!isMain && number == 2));
            mission.set_cur_plan(missions::target(row) / (mission.is_finsh() ? 1 : 3));
            mission.set_begin_time(ServerTime->getTime() - row.limit_time / 4);
        }
        MissionData->initMissionData(list);
    }
}};

void tell(int story_id) {
    MyApp->enterScene("MainScene");
    wire::CustomerRecord guest;
    guest.set_model_id(5004);
    guest.set_story_id(story_id);
    guest.set_has_finsh_story_id(1);
    StoryNode->showGuestStory(guest, said("여우 손님"), StoryNodeModule::onScene);
}

const Screens missionScreens{
    {"MissionLayer", [] { ScreenLayer::open<MissionLayer>(); }},
    {"MissionLayer/side", [] { ScreenLayer::open<MissionLayer>(MISSION_TYPE_LINE); }},
    {"MissionLayer/noRequests",
     [] {
         MissionData->lineMissionData.clear();
         ScreenLayer::open<MissionLayer>(MISSION_TYPE_LINE);
     }},
    {"MissionLayer/daily", [] { ScreenLayer::open<MissionLayer>(MISSION_TYPE_EVERY); }},
    {"MissionLayer/achievements", [] { ScreenLayer::open<MissionLayer>(MISSION_TYPE_ECHIE); }},
    {"MissionRewardTip",
     [] {
         enterSampleRestaurant();
         MissionRewardTip->addToShow({RW_PROP, PROP_GOLD_ID, 1000000});
     }},
    {"StoryLayer", [] { tell(1001); }},
    {"StoryLayer/guest", [] { tell(2002); }},
    {"StoryLayer/choice",
     [] {
         employSampleStaff(1, 2);
         tell(2002);
         engine::Loop& loop = *engine::Loop::current();
         loop.advance(4);
         loop.dispatcher.fingerDown(0, {600, 100});
         loop.dispatcher.fingerUp(0);
     }},
    {"StoryLayer/banner",
     [] {
         tell(2004);
         engine::Loop::current()->advance(4);
         StoryNode->storyMission(20002);
     }},
};

}  // namespace
