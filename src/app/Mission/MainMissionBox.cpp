// The box on the main screen that shows the main mission that is due. A tap leads to where the player can work on it or
// claim it. Once all main missions are done, those of the day and the week take their place.
#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Mission/BaseMissionLayer.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/Ways.h"
#include "app/events/MainScreenEvents.h"
#include "app/public/MapFrame.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Missions.h"

using namespace engine;

namespace {

constexpr Vec2 home{251, -179};  // between the player's card and the bubbles of the leftmost guests

// Returns the main mission that is due, or else a mission of the day or the week, if possible one that can be claimed.
const MissionStateData* dueMission() {
    if (const MissionStateData* step = MissionData->dueStep()) return step;
    const MissionStateData* due = nullptr;
    for (const int mission_class : {MISSION_TYPE_EVERY, MISSION_TYPE_WEEK}) {
        const auto& missions = MissionData->getMissionDataType(mission_class);
        if (missions.empty() || missions.front().is_get()) continue;
        if (missions.front().is_finsh()) return &missions.front();
        if (!due) due = &missions.front();
    }
    return due;
}

// Returns the first sentence of a mission's text, which says what to do.
std::string firstSentence(const std::string& text) {
    auto end = text.size();
    for (const std::string_view stop : {". ", "! ", "。", "！"})
        if (const auto at = text.find(stop); at != text.npos) end = std::min(end, at + stop.size());
    return text.substr(0, end);
}

void showMission(const LayoutMap& box) {
    const MissionStateData* mission = dueMission();
    box["Image_bg1"].setVisible(mission);
    if (!mission) return;
    const MissionRow& row = ConfigData->st_mission.at(mission->mission_id());
    box.text("Text_desc").setText(firstSentence(missionText(row)));
    fitText(box.text("Text_desc"));
    showMissionCounts(box, *mission, row);
    box["Image_jumpto"].setVisible(!mission->is_finsh());
    box["Image_jumpto1"].setVisible(mission->is_finsh());
    box["ArmatureNode_jumpto1"].setVisible(mission->is_finsh());
}

void workAt(const MissionRow& mission) {
    // The mission list has no button that leads to likes or to friend points.
    if (mission.type_id == missions::LIKE_ADVERTS) return Ways::chat();
    if (mission.type_id == missions::SEND_FRIEND_POINTS) return Ways::friends();
    if (mission.mission_type == MISSION_TYPE_MAIN && mission.goto_) return goToMission(mission);
    Ways::missions(mission.mission_type);
}

void follow() {
    const MissionStateData* mission = dueMission();
    const MissionRow* row = mission ? ConfigData->st_mission.find(mission->mission_id()) : nullptr;
    if (row && !mission->is_finsh() && RoleData->player_info.hasFinishedGuide())
        workAt(*row);
    else
        Ways::missions(row ? row->mission_type : MISSION_TYPE_MAIN);
}

const Offer offer(Ways::ontoMainScreen, [](Node&, const LayoutMap& hud) {
    const LayoutMap box = QVutil->createCellNode("MissionUI/Node_mission_tip");
    Node& root = *box.root;
    root.setName("mainMission");
    root.setPosition(home);
    hud["Node_top_l"].addChild(box.root);
    MapFrame->add(root);
    showMission(box);
    onTap(box["Image_bg1"], follow);
    listenTo(root, QvEvent::updateHomeMainMission, [&root](int) { showMission(QVutil->createMap(root)); });
    listenTo(root, QvEvent::setMainMissionVisible, [&root](bool visible) { root.setVisible(visible); });
});

}  // namespace
