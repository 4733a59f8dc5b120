#include "app/KearaUI/PosterKoreaLayer.h"

#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/Ways.h"
#include "app/public/Announcements.h"

using namespace engine;

namespace {

const Offer offer(Ways::noticePoster, [](const std::string&) { ScreenLayer::open<PosterKoreaLayer>(); });

// Shows the poster once after a login, but not to a player who is still in the tutorial.
const Offer greeting(Ways::ontoMainScreen, [](Node&, const LayoutMap&) {
    if (!edition().greetsWithPoster || !RoleData->has_login || !RoleData->player_info.hasFinishedGuide()) return;
    if (RoleData->CheckPosterDef()) Announcements->add(Announcements->poster, [] { Ways::noticePoster(); });
});

}  // namespace

PosterKoreaLayer::PosterKoreaLayer() {
    loadCentered("KearaUI/Node_window_KE");
    closesOn("Button_close", atOnce);
    uimap["Button_YES"].setVisible(false);
    for (const char* name : {"Image_danmu_kuang", "Image_tishi"}) {
        onTap(uimap[name], [this] {
            RoleData->setPosterDef(!uimap["Image_danmu_gou"].isVisible());
            showTick();
        });
    }
    showTick();
}

void PosterKoreaLayer::showTick() { uimap["Image_danmu_gou"].setVisible(!RoleData->CheckPosterDef()); }
