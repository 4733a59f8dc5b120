#include "app/PayUI/PayMarketJPLayer.h"

#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/public/WayOut.h"
#include "app/public/text/EditionText.h"
#include "app/texts/ShopTexts.h"
#include "engine/Platform.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

PayMarketJPLayer::PayMarketJPLayer() : uimap(QVutil->createSceneNode("JapanUI/Node_market_JP")) {
    addChild(uimap.root);
    for (const int type : {1, 2}) {
        auto& button = uimap.button("Button_txt" + std::to_string(type));
        onTap(button, [this, type] { showAgreement(type); });
    }
}

void PayMarketJPLayer::move(const char* button, std::optional<double> x, std::optional<double> y) {
    uimap[button].setPosition(uimap[button].position() + Vec2{x.value_or(0), y.value_or(0)});
}

const texts::Notice& PayMarketJPLayer::getShowContent(int agreement_type) const {
    const auto& notices = Language->Japan_Market_Content;
    return (platform.name == "ios" ? notices.ios_platform : notices.android_platform)[agreement_type];
}

void PayMarketJPLayer::buildPanel() {
    panel = QVutil->createUILayer();
    panel->setVisible(false);
    addChild(panel);
    panel->setPosition(fromWorld({0, 0}));
    agreement = QVutil->createSceneNode("JapanUI/LoginUIView_userAgreement");
    const Size screen = Loop::current()->screenSize();
    agreement.root->setPosition(screen.width / 2, screen.height / 2);
    panel->addChild(agreement.root);
    agreement.widget("Image_bg").setTouchEnabled(true);
    onWayOut(agreement["Button_YES"], [this] { panel->setVisible(false); });
}

void PayMarketJPLayer::showAgreement(int agreement_type) {
    if (!panel) buildPanel();
    if (panel->isVisible()) return;
    panel->setVisible(true);
    const texts::Notice& notice = getShowContent(agreement_type);
    agreement.text("Text_tittle1").setText(notice.title);
    showFromTop(agreement.scroll("ScrollView_1"), agreement.text("Text_content"), notice.content_desc);
}
