#include "app/Present/PresentSceneLayer.h"

#include "app/Define.h"
#include "app/Edition.h"
#include "app/Present/FirstPayLayer.h"
#include "app/Present/PresentLayer.h"
#include "app/Present/SignLayer.h"
#include "app/Present/WareHouseLayer.h"
#include "app/QVutil.h"
#include "app/QvWidget/TabGroup.h"
#include "app/Ways.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/public/CTGuideManage.h"
#include "app/public/boards/Showcase.h"
#include "app/public/money/TopCurrencyNode.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {

using enum DyPersentModule::Page;

const std::string tabNames[] = {"lb", "ck", "qd", "sc"};

const Offer presents(Ways::presents, opens<PresentSceneLayer>);
const Offer giftShop(Ways::giftShop, [](int tab) { opens<PresentSceneLayer>(LB, tab); });

bool hasPage(int page) {
    if (page == QD) return !edition().signsInAmongEvents;
    if (page == SC) return !edition().firstPurchaseByMail;
    return page == LB || page == CK;
}

}  // namespace

PresentSceneLayer::PresentSceneLayer(int page, int shopTab) : shopTab(shopTab) {
    load("PresentUI/Scene_present");
    closesOn("Button_guanbi", backKey, atOnce);
    bar = TopCurrencyNode->initCurrencyNode(&uimap["FileNode_currency"]);
    for (const char* button : {"Button_pinkadd", "Button_blueadd"}) bar[button].setVisible(false);
    for (const char* part : {"Node_column", "Image_pile"})
        uimap[part].setPosition(uimap[part].position() + Vec2{showcase::railIndent(), 0});
    addTabs(hasPage(page) ? page : LB);
    updateRedPoints();
    on(QvEvent::UpdateMianSceneRedPoint, [this](int kind) {
        if (kind == PRESENT_REDPOINT) updateRedPoints();
    });
    whenLeft([] {
        QvEventCenter->DispichEvent(QvEvent::UpdataDressUpLayer);  // the furniture cart may be affordable now
        QVutil->clearCache();
    });
    CTGuideManage->initGuideOnPresentSceneLayer(uimap);
    CTGuideManage->presentCheckGuide(1);
}

void PresentSceneLayer::dismiss() {
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, PRESENT_REDPOINT);
    ScreenLayer::dismiss();
}

void PresentSceneLayer::addTabs(int page) {
    const auto tabOf = [this](int shown) -> CheckBox& {
        return uimap.get<CheckBox>("CheckBox_" + tabNames[shown - 1]);
    };
    for (const int each : {LB, CK, QD, SC}) tabOf(each).setVisible(hasPage(each));
    if (!hasPage(QD)) tabOf(SC).setPosition(tabOf(QD).position());
    const auto tabs = makeTabGroup(uimap, namesOf(tabNames), {"Image_{}1", "Image_{}2"});
    tabs->addSubChangeCallback([this](int chosen) { checkBoxCallFunc(chosen); });
    tabs->setSelect(page);
}

void PresentSceneLayer::checkBoxCallFunc(int page) {
    shownPage = page;
    if (!checkLayers.contains(page)) {
        const Ref<Node> made = checkLayers[page] = makePage(page);
        uimap["Node_pages"].addChild(made);
    }
    for (const auto& [number, layer] : checkLayers) layer->setVisible(number == page);
    changeTopType();
}

Ref<Node> PresentSceneLayer::makePage(int page) {
    if (page == CK) return make<WareHouseLayer>();
    if (page == QD) return make<SignLayer>();
    if (page == SC) return make<FirstPayLayer>();
    return make<PresentLayer>(shopTab, [this](int tab) {
        shopTab = tab;
        changeTopType();
        updateRedPoints();
    });
}

void PresentSceneLayer::changeTopType() {
    const bool friends = shownPage == LB && shopTab == LB_FRIEND;
    TopCurrencyNode->changeTopType(bar, friends ? TopCurrencyNode->FRIEND : TopCurrencyNode->NONE);
}

void PresentSceneLayer::updateRedPoints() {
    for (int page = LB; page <= SC; ++page)
        uimap["Image_" + tabNames[page - 1] + "_tip"].setVisible(DyPersent->checkRedPoint(page));
}
