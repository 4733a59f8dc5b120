#include "app/Login/GonggaoLayer.h"

#include <algorithm>

#include "app/Edition.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/net/Bounds.h"
#include "app/public/QvFileUtils.h"
#include "app/public/ScreenShape.h"
#include "app/public/WayOut.h"
#include "app/public/text/EditionText.h"
#include "engine/Platform.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/WebView.h"

using namespace engine;

namespace {

const Offer offer(Ways::notice, opens<GonggaoLayer>);

constexpr int noticePage = 9;
constexpr double titleFromTop = 30, closeFromEdges = 35;
constexpr Size aroundPage{30, 80};
constexpr double pageBelowMiddle = 23;

std::string newsPage() {
    return platform.global("origin_info")["news"].text() + (platform.name == "ios" ? "?pf=1" : "?pf=2");
}

// Puts the news under a picture, as wide as the window; other texts in this layout are beside a desk. On a higher
// screen the window is higher, and its letters are larger.
void showBanner(const LayoutMap& window, double taller) {
    const Rect sheet{-524, -240 - taller / 2, 1048, 300 + taller};
    constexpr Vec2 scrollInset{16, 6};
    constexpr double textInset = 24, buttonHeight = -286, letters = 28, growth = 0.04;
    Node& frame = window["Image_bg"];
    frame.setSize({frame.size().width, frame.size().height + taller});
    for (const auto& title : frame.children()) title->setPosition(title->position() + Vec2{0, taller});
    window["Image_banner"].setPosition(window["Image_banner"].position() + Vec2{0, taller / 2});
    window.text("Text_content").change([taller](TextStyle& style) {
        style.size = letters + growth * taller;
        style.lineSpacing = 4;
    });
    window["Image_desk"].setVisible(false);
    window["Image_banner"].setVisible(true);
    window["Image_sheet"].setSize({sheet.width, sheet.height});
    window["Image_sheet"].setPosition(0, sheet.y + sheet.height / 2);
    const Size view{sheet.width - 2 * scrollInset.x, sheet.height - 2 * scrollInset.y};
    window["ScrollView_1"].setSize(view);
    window["ScrollView_1"].setPosition(Vec2{sheet.x, sheet.y} + scrollInset);
    window.text("Text_content").setArea({view.width - 2 * textInset, 0});
    window["Text_content"].setPosition(view.width / 2, view.height / 2);
    window["Button_YES"].setPosition(0, buttonHeight - taller / 2);
}

}  // namespace

GonggaoLayer::GonggaoLayer(std::string address) : address(std::move(address)) {
    const bool asPage = platform.isPhone() && (edition().newsAreWebPage || !this->address.empty());
    loadCentered(asPage ? "JapanUI/LoginUIView_announcement_JP" : "LoginUIall/LoginUIView_announcement");
    uimap.text("Text_content").setText("");
    uimap["Button_close"].setVisible(false);
    closesOn("Button_YES", backKey, atOnce);

    if (asPage) {
        SDKCenter->reportPage(noticePage);
        uimap["Image_tittle1"].setVisible(this->address.empty());
        if (Node* other = uimap.find("Image_tittle2")) other->setVisible(!this->address.empty());
        initWebView();
        return;
    }
    constexpr double tallest = 120;
    showBanner(uimap, std::clamp(size().height / uimap.root->parent()->scale().y - phoneHeight, 0.0, tallest));
    if (const auto list = fromJson(QvFileUtils->readFile(QvFileUtils->getServerListPath()))) updateNotice(*list);
}

void GonggaoLayer::updateNotice(const Value& server_list) {
    if (server_list["notice"].isAbsent()) return;
    showDocument(uimap.scroll("ScrollView_1"), uimap.text("Text_content"), cutToBounds(server_list["notice"].text()));
}

void GonggaoLayer::initWebView() {
    for (const char* part : {"ScrollView_1", "Text_content", "Button_YES"}) uimap[part].setVisible(false);
    const Size screen = size();
    auto& frame = uimap.image("Image_bg");
    frame.setOwnSize(false);
    frame.setSize(screen);
    frame.setPosition(0, 0);
    uimap["Image_tittle"].setPosition(screen.width / 2, screen.height - titleFromTop);
    Node& close = uimap["Button_close"];
    close.setVisible(true);
    close.setPosition(screen.width / 2 - closeFromEdges, screen.height / 2 - closeFromEdges);
    onWayOut(close, [this] { removeFromParent(); });

    if (!WebView::isOffered()) return;
    const auto page = make<WebView>(address.empty() ? newsPage() : address,
                                    Size{screen.width - aroundPage.width, screen.height - aroundPage.height});
    page->setPosition(screen.width / 2, screen.height / 2 - pageBelowMiddle);
    addChild(page);
}
