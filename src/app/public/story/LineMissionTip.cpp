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
constexpr double beyond = 126.5, rest = 2;
constexpr std::int64_t z = 200;
}  // namespace

LineMissionTip::~LineMissionTip() {
    if (banner) banner->removeFromParent();
}

void LineMissionTip::addToShow(int mission_id) {
    if (!ConfigData->st_mission.find(mission_id)) return;
    const bool is_show = banner && banner->isRunning();
    if (!is_show) limeMissionIds.clear();  // missions left over from a scene that has ended
    limeMissionIds.push_back(mission_id);
    if (!is_show) showNext();
}

void LineMissionTip::showNext() {
    if (limeMissionIds.empty()) return;
    const LayoutMap map = QVutil->createCellNode(edition().layouts.sideMission);
    Label& text = map.text("Text_desc_M");
    text.setText(ConfigData->st_mission.at(limeMissionIds.front()).mission_desc);
    limeMissionIds.pop_front();
    fitText(text);

    const Flight flight{
        .height = shownHeight(map["Image_bg"]), .beyond = beyond, .rest = rest, .whenOver = [this] { showNext(); }};
    flyThrough(*map.root, flight);
    banner = map.root;
    Loop::current()->scene()->addChild(map.root, z);
}
