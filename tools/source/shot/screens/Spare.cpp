#include "Screens.h"
#include "SpareSamples.h"
#include "app/Bag/BagBoxGetLayer.h"
#include "app/Bag/BagSaleLayer.h"
#include "app/Spare/ChooseLayer.h"
#include "app/Spare/FirstPayUIlayer.h"
#include "app/Spare/GuildBattleChatLayer.h"
#include "app/Spare/LotteryCards.h"
#include "app/Spare/PetLayer.h"
#include "app/Spare/RewardAlert.h"
#include "app/Spare/TipUIHelper.h"
#include "app/public/dialogs/Alert.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {

// Stands in for the scene that a lottery or a bag would have, and holds their data.
struct Host : ScreenLayer {
    Host() : ScreenLayer(clear) { useSampleLayouts(); }

    void showCards() {
        loadCentered("CallUIall/CallUIView_cards");
        magic.initUi(uimap["Node_magic"], scene);
        material.initUi(uimap["Node_material"], scene);
    }

    DyCall call = sampleLottery();
    CallScene scene{call, [](const CallScene::Draw&) {}, [](int) {}};
    MagicNode magic;
    MaterialNode material;
};

const Reward gold{RW_PROP, PROP_GOLD_ID, 5000}, ticket{RW_PROP, ITEM_SUMMON_TICKET, 2}, note{RW_PROP, ITEM_PET_NOTE, 5};

void showTips() {
    TipUIHelper::Equipment pan{
        "무쇠 프라이팬", "묵직해서 믿음직해요.", "UI/icon/baoju/6001.png", {{{1, "공격"}, {}, {8, "치명타"}}}};
    pan.values.set(1, 12);
    pan.values.set(8, 5);
    const auto screen = ScreenLayer::open<ScreenLayer>();
    for (int i = 0; const auto& tip :
                    {TipUIHelper::createTextTip("손님이 더 오래 기다려 줘요. 줄이 길수록 좋아요.", "웨이터 전용"),
                     TipUIHelper::createItemTip(RW_PROP, ITEM_SUMMON_TICKET), TipUIHelper::createEquipTip(pan)}) {
        tip->setPosition(screen->size().width / 2 + (i++ - 1) * 360, screen->size().height / 2);
        screen->addChild(tip);
    }
}

void showSale() {
    wire::SaleBagItem item;
    item.set_item_id(ITEM_SUMMON_TICKET);
    item.set_item_type(std::string(Item_Type::ITEM));
    item.set_number(5);
    useSampleLayouts();
    ScreenLayer::open<BagSaleLayer>(item);
}

void showChoice() {
    DyCall& call = ScreenLayer::open<Host>()->call;
    ScreenLayer::open<ChooseLayer>(call, call.limit_active_data[2]);
}

void showBox() {
    const std::vector<BagBoxGetLayer::Choice> choices{{1, gold}, {2, ticket}, {3, note}, {4, gold}};
    ScreenLayer::open<BagBoxGetLayer>(ScreenLayer::open<Host>()->call.bag, choices);
}

const Screens spare{
    {"Spare/Tips", showTips},
    {"Spare/RichAlert",
     [] { Alert->showRich({"왕관", make<Image>("UI/HeroUI/yingxiongxingji.png"), "하나를 얻었어요!"}); }},
    {"Spare/RewardAlert",
     [] { ScreenLayer::open<RewardAlert>(std::vector{gold, ticket, note}, "개업 선물", "창고에 넣어 두었어요."); }},
    {"Spare/PetLayer", [] { ScreenLayer::open<PetLayer>(); }},
    {"Spare/BagSaleLayer", showSale},
    {"Spare/BagBoxGetLayer", showBox},
    {"Spare/ChooseLayer", showChoice},
    {"Spare/GuildBattleChatLayer",
     [] {
         useSampleLayouts();
         ScreenLayer::open<GuildBattleChatLayer>(sampleWar())->showIn();
     }},
    {"Spare/FirstPayUIlayer",
     [] {
         useSampleLayouts();
         ScreenLayer::open<FirstPayUIlayer>();
     }},
    {"Spare/LotteryCards", [] { ScreenLayer::open<Host>()->showCards(); }},
};

}  // namespace
