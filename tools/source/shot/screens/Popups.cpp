#include "../Business.h"
#include "../Screens.h"
#include "Sample.h"
#include "app/Define.h"
#include "app/PayUI/ImageAlert.h"
#include "app/ScreenLayer.h"
#include "app/net/NetEngine.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/WaitingLayer.h"
#include "app/public/items/CellHelper.h"
#include "app/public/items/RewardTip.h"
#include "app/public/items/TipNodeHelper.h"
#include "app/texts/FurnitureTexts.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Widget.h"

namespace {

using Param = TipNodeHelperModule::Param;

// A row of cells, with the tip of the first one.
void showCells(std::initializer_list<Param> items) {
    engine::Node& scene = *engine::Loop::current()->scene();
    const auto shade = engine::make<engine::Panel>();
    shade->setSize(scene.size());
    shade->setBackground({20, 13, 46}, ScreenLayer::darkened);
    shade->setFrosted(true);
    scene.addChild(shade);
    engine::Ref<engine::Node> first;
    double x = 300;
    for (const Param& item : items) {
        const LayoutMap cell = CellHelper::createOneCell();
        CellHelper::setCell(cell, item.tipType, item.item_id, *item.nums, true);
        cell.root->setPosition(x += 100, scene.size().height / 3);
        scene.addChild(cell.root);
        if (!first) first = cell.root;
    }
    TipNodeHelper->createCell(*first, *items.begin());
}

// Shows a reward. It comes late enough to be at rest when the picture is taken.
void reward(int kind, int item_id, std::int64_t number) {
    employSampleStaff(2, 2);
    enterSampleRestaurant();
    engine::Loop::current()->scene()->after(0.5, [=] { RewardTip->addToShow(kind, item_id, number); });
}

Screens::Open overRestaurant(void (*open)()) {
    return [open] {
        enterSampleRestaurant();
        open();
    };
}

const Screens popups{
    {"Alert", overRestaurant([] { Alert->show(said("골드 300개로 레스토랑을 넓힐까요?"), AlertModule::TYPE_YES_NO); })},
    {"Alert/OK", overRestaurant([] { Alert->show(said("재료가 모자라요.")); })},
    {"Alert/long", overRestaurant([] {
         Alert->show(
             said("다른 기기에서 로그인해서 연결이 끊어졌어요. 본인이 아니라면 비밀번호를 바꿔 주세요. "
                  "로그인 화면으로 돌아가면 마지막으로 저장된 식당에서 다시 시작할 수 있어요. "
                  "문제가 계속되면 고객 센터로 연락해 주세요. (코드 10042)"));
     })},
    {"MoveMessage", overRestaurant([] { MoveMessage->show(Language->not_enough_gold); })},
    {"MoveMessage/long", overRestaurant([] {
         MoveMessage->show(Language->adorn.adorn_place_fail);  // the longest message
     })},
    {"ImageAlert/gold", overRestaurant([] { ImageAlert::show(ImageAlert::Type_Gold, [](bool) {}); })},
    {"ImageAlert/diamond", overRestaurant([] { ImageAlert::show(ImageAlert::Type_Diamond, [](bool) {}); })},
    {"RewardTip", [] { reward(RW_PROP, PROP_GOLD_ID, 3000); }},
    {"RewardTip/long", [] { reward(RW_ADORN, 1010501, 12); }},
    {"ItemIcon/many", overRestaurant([] {
         showCells({{RW_MENU, 20019, 99999},
                    {RW_PROP, PROP_GOLD_ID, 123456789},
                    {RW_MATERIALS, 800141, 3 * 86400},
                    {RW_MATERIALS, 800141, -1},
                    {RW_ICON, 6001, -1},
                    {RW_HERO, 6004, 1}});
     })},
    {"WaitingLayer", overRestaurant([] { WaitingLayer->show(WaitingLayerModule::TYPE_CONNECT_ING); })},
    {"WaitingLayer/slow", overRestaurant([] { WaitingLayer->show(WaitingLayerModule::TYPE_SLOW); })},
    {"WaitingLayer/reconnect", overRestaurant([] { WaitingLayer->show(WaitingLayerModule::TYPE_RECONNECT_RELOGIN); })},
    {"WaitingLayer/offline", overRestaurant([] { NetEngine->onWait(NetEngineModule::Wait::offline); })},
    {"WaitingLayer/relogin", overRestaurant([] { WaitingLayer->show(WaitingLayerModule::TYPE_RELOGIN); })},
};

}  // namespace
