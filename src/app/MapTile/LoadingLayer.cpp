#include "app/MapTile/LoadingLayer.h"

#include <algorithm>
#include <cmath>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/public/QvSound.h"
#include "app/public/ScreenShape.h"
#include "app/public/WayOut.h"
#include "app/texts/RestaurantTexts.h"
#include "engine/Random.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

// The bar and the hint are laid out for a phone. On a taller screen they sink towards its foot, clear of the picture.
constexpr double footSinks = 0.35;
constexpr const char* footParts[] = {"Image_tip",    "Text_tipword",     "Image_loadingbg",
                                     "LoadingBar_1", "Text_loadingword", "ArmatureNode_1"};

}  // namespace

LoadingLayer::LoadingLayer() : ScreenLayer(255) {
    loadCentered("GonggongUI/Node_crossmap");
    uimap.image("Image_bg").setOwnSize(true);
    uimap.image("Image_bg").load(IconPath->LoadingBg());
    for (const char* part : footParts)
        uimap[part].setPosition(uimap[part].position() - Vec2{0, (size().height - phoneHeight) * footSinks});
    const bool hasHints = edition().hintsWhileLoading;
    uimap["Image_tip"].setVisible(hasHints);
    uimap["Text_tipword"].setVisible(hasHints);
    const auto& hints = ConfigData->st_crossmap_tip;
    const auto* hint = hints.find(static_cast<int>(randomBetween(1, std::max(1, hints.countFromOne()))));
    uimap.text("Text_tipword").setText(hint ? hint->tip_desc : "");
    if (std::exchange(QvSound->SaveSound_Key, false))
        QvSound->PlayJapanPetSound(PetManagerData->getCashID(), PetVoice::load);

    holdBackKey(*this);

    show(0);
    uimap["ArmatureNode_1"].setVisible(false);
    advance(static_cast<double>(randomBetween(30, 45)), slow);
    eachFrame([this](double dt) {
        const double percent = uimap.get<LoadingBar>("LoadingBar_1").percent();
        if (percent < target) show(std::min(target, percent + speed * dt));
    });
}

void LoadingLayer::setPercentLayer(double percent, double within) {
    constexpr double early = 0.75;  // the bar is full a little early, so that the player sees it
    advance(percent, std::max(fast, (percent - uimap.get<LoadingBar>("LoadingBar_1").percent()) / (early * within)));
}

void LoadingLayer::advance(double percent, double perSecond) {
    if (percent <= uimap.get<LoadingBar>("LoadingBar_1").percent()) return;
    target = std::min(percent, 100.0);
    speed = perSecond;
    uimap["ArmatureNode_1"].setVisible(true);
}

void LoadingLayer::show(double percent) {
    auto& bar = uimap.get<LoadingBar>("LoadingBar_1");
    bar.setPercent(percent);
    uimap.text("Text_loadingword").setText(Language->tilemap.loading_progress(std::lround(std::floor(percent)), "%"));
    Node& runner = uimap["ArmatureNode_1"];
    const double width = bar.size().width;
    runner.setPosition(bar.position().x - width / 2 + percent / 100 * width, runner.position().y);
}
