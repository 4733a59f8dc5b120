#include <set>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MissionData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/ActivityEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/MissionEvents.h"
#include "app/models/MessageHandlers.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/RewardTip.h"
#include "app/public/story/StoryNode.h"
#include "app/texts/MissionTexts.h"
#include "rules/ActivityFile.h"

namespace {

enum Report { missionAdded = 108, missionFinished, missionClaimed };

void report(Report what, int mission_id) { SDKCenter->setEventInfo({{"missionid", std::to_string(mission_id)}}, what); }

// Whether the list of the mission's class has arrived. Until then, a mission can be ignored, as the list will contain
// it.
bool isListed(const MissionStateData& mission) { return MissionData->isGetMission.contains(mission.mission_class()); }

void tellLists(const MissionUpdate& update) {
    QvEventCenter->DispichEvent(QvEvent::missionUpdate, update);
    QvEventCenter->DispichEvent(QvEvent::UpdateLimitMission, update);
}

void tellHome(int mission_class) {
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, MISSION_REDPOINT);
    QvEventCenter->DispichEvent(QvEvent::updateHomeMainMission, mission_class);
}

void tellActivities() {
    QvEventCenter->DispichEvent(QvEvent::updateActivityRedPoint, LIMIT_MISSION);
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, ACTIVITY_REDPOINT);
}

void change(const MissionStateData& mission) {
    MissionData->FinshMission(mission);
    tellLists({.MISSION_DATA = &mission, .UPDATE_TYPE = MissionDataModule::UPDATE_TYPE});
}

void onList(const wire::SGetMission& msg) {
    MissionData->initMissionData(msg);
    tellHome(msg.mission_class());
    if (msg.mission_class() != MISSION_TYPE_LIMIT) return;
    QvEventCenter->DispichEvent(QvEvent::UpdateLimitMissionData, msg);
    tellActivities();
}

void onFinished(const wire::SFinshMission& msg) {
    const MissionStateData& mission = msg.mission_data();
    if (!isListed(mission)) return;
    change(mission);
    tellHome(mission.mission_class());
    tellActivities();
    report(missionFinished, mission.mission_id());
}

void onAdded(const wire::SAddNewMission& msg) {
    const MissionStateData& mission = msg.mission_data();
    if (!isListed(mission) || !MissionData->addProtoMission(mission)) return;
    if (mission.mission_class() == MISSION_TYPE_LINE) {
        MissionData->changeMissionNum();
        if (MissionData->other_mission_num >= MaxLineMissionDay)
            MoveMessage->show(Language->missionui.max_receive_line_mission);
        StoryNode->storyMission(mission.mission_id());
    }
    tellHome(mission.mission_class());
    tellLists({.MISSION_DATA = &mission, .UPDATE_TYPE = MissionDataModule::ADD_TYPE, .isNewMission = true});
    report(missionAdded, mission.mission_id());
}

void onChanged(const wire::SMissionChange& msg) {
    std::set<int> classes;
    for (const MissionStateData& mission : msg.mission_data()) {
        if (!isListed(mission)) continue;
        change(mission);
        classes.insert(mission.mission_class());
    }
    for (const int mission_class : classes) QvEventCenter->DispichEvent(QvEvent::updateHomeMainMission, mission_class);
}

void onClaimed(const wire::SGiveMission& msg) {
    const MissionRow* row = ConfigData->st_mission.find(msg.mission_id());
    if (!row) return void(QvEventCenter->DispichEvent(QvEvent::missionUpdate, MissionUpdate{}));
    MissionStateData claimed;
    claimed.set_mission_class(row->mission_type);
    claimed.set_mission_id(row->mission_id);
    claimed.set_is_finsh(1);
    claimed.set_is_get(1);
    MissionData->getFinshMission(claimed);

    const auto rewards = rewardsOf(msg.reward_datas());
    if (edition().rewardsMissionsInWindow)
        QvEventCenter->DispichEvent(QvEvent::showMissionRewards, rewards);
    else
        RewardTip->addToShow(rewards);
    tellHome(row->mission_type);
    tellActivities();
    QvEventCenter->DispichEvent(QvEvent::UpdateSeasonMission, claimed);
    tellLists({.MISSION_DATA = &claimed, .UPDATE_TYPE = MissionDataModule::LOCAL_TYPE, .isGetFinshMission = true});
    report(missionClaimed, row->mission_id);
}

struct MissionCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<MissionCtrl>);

}  // namespace

void MissionCtrl::init() {
    on<wire::SGetMission>(onList);
    on<wire::SFinshMission>(onFinished);
    on<wire::SAddNewMission>(onAdded);
    on<wire::SMissionChange>(onChanged);
    onSuccess<wire::SGiveMission>(onClaimed);
}
