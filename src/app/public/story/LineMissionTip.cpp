#include "app/public/story/LineMissionTip.h"

#include "app/DataCenter/ConfigData.h"
#include "app/Edition.h"
#include "app/QVutil.h"
#include "app/public/FlyThrough.h"
#include "app/public/text/TextFit.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {
constexpr double TIP_H = 253, movein_t = 0.3, stay_t = 2, moveout_t = 0.3;
constexpr std::int64_t z = 200;
}  // namespace

LineMissionTip::~LineMissionTip() {
    if (banner) banner->removeFromParent();
}

void LineMissionTip::addToShow(int mission_id) {
    if (!ConfigData->st_mission.find(mission_id)) return;
    const bool is_show = banner && banner->isRunning();
    if (!is_show) limeMissionIds.clear();  // those of a scene that has ended
    limeMissionIds.push_back(mission_id);
    if (!is_show) showNext();
}

void LineMissionTip::showNext() {
    if (limeMissionIds.empty()) return;
    const LayoutMap map = QVutil->createCellNode(edition().drawnForJapan ? "JapanUI/Node_side_mission_JP"
                                                                         : "MissionUI/Node_side_mission");
    Label& text = map.text("Text_desc_M");
    text.setText(ConfigData->st_mission.at(limeMissionIds.front()).mission_desc);
    limeMissionIds.pop_front();
    fitText(text);

    const Size screen = Loop::current()->screenSize();
    const double x = screen.width / 2, y = takePlace(*map.root, map["Image_bg"].size().height);
    map.root->setPosition(x, -TIP_H / 2);
    map.root->run(sequence(moveTo(movein_t, {x, y}), delay(stay_t), moveTo(moveout_t, {x, screen.height + TIP_H / 2}),
                           call([this] { showNext(); }), remove()));
    banner = map.root;
    Loop::current()->scene()->addChild(map.root, z);
}
