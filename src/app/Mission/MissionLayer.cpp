#include "app/Mission/MissionLayer.h"

#include <algorithm>

#include "app/DataCenter/PetManagerData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/Mission/SecondaryMissionLayer.h"
#include "app/QvWidget/TabGroup.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/MissionEvents.h"
#include "app/public/CTGuideManage.h"
#include "app/public/QvSound.h"
#include "app/public/Requests.h"
#include "app/texts/MissionTexts.h"
#include "engine/Log.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

const Offer offer(Ways::missions, opens<MissionLayer>);

struct Tab {
    std::string_view name;
    int mission_class;
};
constexpr Tab tabs[] = {{"mainline", MISSION_TYPE_MAIN},
                        {"sideline", MISSION_TYPE_LINE},
                        {"daily", MISSION_TYPE_EVERY},
                        {"weekly", MISSION_TYPE_WEEK},
                        {"achievement", MISSION_TYPE_ECHIE}};
constexpr int missionPage = 22;

}  // namespace

MissionLayer::MissionLayer(int mission_class) {
    setName("MissionLayer");
    load("MissionUI/MissionUI");
    CTGuideManage->initGuideOnMissionLayer(uimap, *this);
    closesOn("Button_guanbi", backKey);

    list = make<SecondaryMissionLayer>(uimap["ScrollView_1"], *this, MISSION_TYPE_MAIN);
    list->whenFilled = [this] { showMarks(); };
    addChild(list);
    on(QvEvent::missionUpdate, [this](const MissionUpdate&) { showMarks(); });

    checkBoxGroup = makeTabGroup(uimap, namesOf(tabs, &Tab::name), {"Image_word2", "Image_word1"});
    checkBoxGroup->addSubChangeCallback([this](int position) { checkBoxCallFunc(position); });
    checkBoxGroup->setSelect(std::clamp<int>(mission_class, 1, std::size(tabs)));

    whenEntered([] {
        QvSound->PlayJapanPetSound(PetManagerData->getCashID(), PetVoice::mission);
        SDKCenter->reportPage(missionPage);
    });
    CTGuideManage->missionCheckGuide(1);
}

void MissionLayer::checkBoxCallFunc(int position) {
    const int mission_class = tabs[position - 1].mission_class;
    if (mission_class == MISSION_TYPE_LINE) MissionData->removeLineRedPoints();
    uimap["Text_source"].setVisible(mission_class == MISSION_TYPE_LINE);
    list->setMissionClass(mission_class);
    if (MissionData->isGetMission.contains(mission_class)) return;
    requests::missions(mission_class);
}

void MissionLayer::showMarks() {
    for (const Tab& tab : tabs)
        uimap[formatted("CheckBox_{}", tab.name)]
            .child("Image_tip")
            ->setVisible(MissionData->checkRedPoint(tab.mission_class));
    uimap.text("Text_limit").setText(Language->missionui.line_mission_receive_nums(MissionData->other_mission_num));
    uimap["Node_empty"].setVisible(list->isEmpty());
    const bool moreToday = MissionData->other_mission_num < MaxLineMissionDay;
    const auto& texts = Language->missionui;
    uimap.text("Text_source").setText(moreToday ? texts.guests_ask : texts.max_receive_line_mission);
}

LayoutMap MissionLayer::CheckGuide(int mission_id) const { return list->cellOf(mission_id); }

void MissionLayer::onClose() {
    removeFromParent();
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, MISSION_REDPOINT);
}
