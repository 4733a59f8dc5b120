#include "app/CTRank/Podium.h"

#include <algorithm>

#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/public/GuestPortrait.h"
#include "app/public/boards/BoardParts.h"
#include "app/public/text/TextFit.h"
#include "engine/Strings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double widestName = 190;

// Who wears a pet's face is shown as that pet from head to foot; any other icon stands there as it is.
void showWinner(const LayoutMap& step, int icon) {
    const bool isPet = hasPortrait(icon);
    step["Image_face"].setVisible(!isPet);
    step.image("Image_face").load(IconPath->PetHeadIcon(icon));
    step["Node_figure"].removeAllChildren();
    if (!isPet) return;
    const auto portrait = IconPath->loadPetBigModle(icon);
    step["Node_figure"].addChild(portrait);
    IconPath->changeAction(*portrait);
}

}  // namespace

void showPodium(Node& podium, const wire::SGetRankList& list) {
    const LayoutMap map = QVutil->createMap(podium);
    for (int place = 1; hasMedal(place); ++place) {
        const auto winner = std::ranges::find(list.rank_data(), place, &wire::RankPlayerData::rank);
        const bool taken = winner != list.rank_data().end();
        const LayoutMap step = QVutil->createMap(map[numbered("Node_step", place)]);
        step.root->setVisible(taken);
        if (taken) showWinner(step, winner->icon());
        if (place != 1) continue;
        map["Node_champion"].setVisible(taken);
        map.text("Text_champion").setText(taken ? winner->name() : "");
        fitWidth(map.text("Text_champion"), widestName);
    }
}
