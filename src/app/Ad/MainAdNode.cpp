#include "app/Ad/MainAdNode.h"

#include "app/Ad/AdvertParts.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyAd.h"
#include "app/Edition.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/Ways.h"
#include "app/events/AdvertEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/public/Countdown.h"
#include "engine/Strings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr int slotCount = 3;
constexpr Vec2 home{-166, -114};  // where the strip hides no guests

const Offer offer(Ways::ontoMainScreen, [](Node&, const LayoutMap& hud) {
    if (edition().hasAdvertStrip) hud["Node_top_r"].addChild(make<MainAdNode>());
});

}  // namespace

MainAdNode::MainAdNode() : uimap(QVutil->createCellNode("KearaUI/Node_mainad_KE")) {
    addChild(uimap.root);
    setPosition(home);
    listenTo(*this, QvEvent::UpdateMainAd, [this](const auto&) { updateAdItem(); });
    listenTo(*this, QvEvent::advertLiked, [this] { updateAdItem(); });
    updateAdItem();
}

// Shows the running adverts in the slots. The slot of a bid stays empty until its hour begins.
void MainAdNode::updateAdItem() {
    DyAd->removeEnded();
    auto held = DyAd->adData.begin();
    for (int slot = 1; slot <= slotCount; ++slot) {
        Label& time = uimap.text(formatText("Text_time%d", slot));
        const int ad_id = held == DyAd->adData.end() ? 0 : held++->first;
        const auto end = DyAd->runsUntil(ad_id);
        time.setVisible(end.has_value());
        stopCountdown(time);
        if (!end) continue;
        QVutil->createMap(time).image("Image_skill").load(advertIcon(ConfigData->st_ad.at(ad_id)));
        showCountdown(time, *end, [this] { updateAdItem(); });
    }
    if (const auto begin = DyAd->nextContestBegins()) countDown(*this, *begin, [](auto) {}, [this] { updateAdItem(); });
}
