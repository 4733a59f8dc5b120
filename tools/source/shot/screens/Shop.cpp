#include "../Screens.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyPay.h"
#include "app/DataCenter/DyPersent.h"
#include "app/DataCenter/PropData.h"
#include "app/Edition.h"
#include "app/KearaUI/AccountSettingLayer.h"
#include "app/KearaUI/ContentShowLayer.h"
#include "app/KearaUI/PayPropItemLayer.h"
#include "app/MyApp.h"
#include "app/Present/GiftRewardLayer.h"
#include "app/Present/OpenGiftLayer.h"
#include "app/Present/PersentBuyLayer.h"
#include "app/Present/PresentSceneLayer.h"
#include "app/Ways.h"
#include "reward.pb.h"
#include "rules/Ids.h"

using namespace engine;

namespace {

void presents(int page, int shopTab = 0) {
    MyApp->enterScene("MainScene");
    DyPersent->infoSignData({.sign_id = 1, .sign_day = 2});
    DyPersent->setMallTimesData(2, 2006);
    DyPersent->setMallRedPoint(4, true);
    for (const auto& [prop_id, count] : {std::pair(50002, 3), {50003, 1}, {50006, 25}, {50018, 2}}) {
        wire::PropItemData gift;
        gift.set_prop_id(prop_id);
        gift.set_num(count);
        PropData->addProp(gift);
    }
    ScreenLayer::open<PresentSceneLayer>(page, shopTab);
}

void diamonds() {
    MyApp->enterScene("MainScene");
    DyPay->addPayData({.product_id = 2, .times = 1});
    Ways::diamondShop();
}

template <class Dialog, class... Arguments>
void overGifts(int page, const Arguments&... arguments) {
    presents(page);
    ScreenLayer::open<Dialog>(arguments...);
}

void product(int config_id) {
    diamonds();
    ScreenLayer::open<PayPropItemLayer>(ConfigData->st_pay.at(config_id), [] {});
}

const Screens shop{
    {"PayUIlayer", diamonds},
    {"PayPropItemLayer", Screens::onlyWhere(&Edition::sellsPacks, [] { product(202); })},
    {"PayPropItemLayer/card", Screens::onlyWhere(&Edition::sellsPacks, [] { product(200); })},
    {"ContentShowLayer",
     [] {
         diamonds();
         ScreenLayer::open<ContentShowLayer>();
     }},
    {"PresentSceneLayer", [] { presents(DyPersent->LB); }},
    {"PresentSceneLayer/gold", [] { presents(DyPersent->LB, LB_GOLD); }},
    {"PresentSceneLayer/warehouse", [] { presents(DyPersent->CK); }},
    // An edition without this page shows another tab of the shop instead.
    {"PresentSceneLayer/week",
     [] { presents(edition().signsInAmongEvents ? DyPersent->LB : DyPersent->QD, LB_FRIEND); }},
    {"PresentSceneLayer/first",
     [] { presents(edition().firstPurchaseByMail ? DyPersent->LB : DyPersent->SC, LB_FRIEND); }},
    {"PersentBuyLayer", [] { overGifts<PersentBuyLayer>(DyPersent->LB, *DyPersent->getMallData(1, 1004)); }},
    {"PersentBuyLayer/card", [] { overGifts<PersentBuyLayer>(DyPersent->LB, *DyPersent->getMallData(2, 3001)); }},
    {"OpenGiftLayer", [] { overGifts<OpenGiftLayer>(DyPersent->CK, Reward{RW_PROP, 50006, 25}); }},
    {"GiftRewardLayer",
     [] {
         overGifts<GiftRewardLayer>(DyPersent->CK, std::vector<Reward>{{RW_PROP, PROP_GOLD_ID, 40000},
                                                                       {RW_PROP, 50026, 1},
                                                                       {RW_MATERIALS, 800141, 3 * 86400},
                                                                       {RW_ICON, 6001, -1},
                                                                       {RW_PROP, 50011, 2},
                                                                       {RW_PROP, 50016, 4},
                                                                       {RW_PROP, 3, 20}});
     }},
    {"GiftRewardLayer/few",
     [] {
         overGifts<GiftRewardLayer>(DyPersent->CK,
                                    std::vector<Reward>{{RW_PROP, PROP_GOLD_ID, 40000}, {RW_PROP, 50026, 1}});
     }},
    {"AccountSettingLayer",
     [] {
         MyApp->enterScene("MainScene");
         ScreenLayer::open<AccountSettingLayer>([](const PlatformLogin&) {}, [] {});
     }},
    {"PosterKoreaLayer", Screens::onlyWhere(&Edition::greetsWithPoster,
                                            [] {
                                                MyApp->enterScene("MainScene");
                                                Ways::noticePoster();
                                            })},
};

}  // namespace
