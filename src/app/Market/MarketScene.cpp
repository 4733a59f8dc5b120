#include "app/Market/MarketScene.h"

#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/ShopData.h"
#include "app/Define.h"
#include "app/JapanUI/HelpButtonNode.h"
#include "app/Market/MarketLayer.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/MainScreenEvents.h"
#include "app/public/money/TopCurrencyNode.h"

using namespace engine;

namespace {

const Offer offer(Ways::market, opens<MarketScene>);

constexpr int marketPage = 37;

}  // namespace

MarketScene::MarketScene() {
    load("MarketUI/Scene_market");
    TopCurrencyNode->initCurrencyNode(&uimap["FileNode_currency"]);
    closesOn("Button_guanbi", backKey, atOnce);

    addHelpButton(uimap["Node_top"], MARKET_HELP, DyHelperModule::TOP_NODE_POS);
    uimap.root->addChild(make<MarketLayer>(size()));
    ShopData->marketRedPoint = false;  // the new goods have been seen
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, MARKET_REDPOINT);
    whenEntered([] { SDKCenter->reportPage(marketPage); });
}
