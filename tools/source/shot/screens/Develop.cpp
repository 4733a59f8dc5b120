#include "../Screens.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/RoleData.h"
#include "app/IconPath.h"
#include "app/Menu/MaterialExistsShowLayer.h"
#include "app/Menu/MenuProduceLayer.h"
#include "app/Menu/MenuProduceSaveLayer.h"
#include "app/Menu/MenuProduceSetLayer.h"
#include "app/Menu/PopupKENode.h"
#include "app/Menu/ResultPopups.h"
#include "app/public/CTGuideManage.h"
#include "app/public/ServerTime.h"
#include "engine/scene/Loop.h"
#include "menu.pb.h"

namespace {

constexpr int toast = 20008;
constexpr double scoringTime = 3, revealTime = 8;
const DevelopmentSelection goodToast{toast, {{800273, 2}, {800072, 2}, {800203, 1}}, {{850012, 1}, {850031, 3}}};

// Stocks the plain quality of everything for ever, and some better ones for some hours.
void fillStock() {
    for (const MaterialRow& row : ConfigData->st_menu_material) {
        if (row.quality > 1 && (row.group_id + row.quality) % 3) continue;
        wire::MaterialData stock;
        stock.set_material_id(row.config_id);
        stock.set_num(row.quality == 1 ? MenuDataModule::forEver : row.config_id % 97 * 4000);
        stock.set_time(ServerTime->getTime());
        MenuData->addMaterialData(stock);
    }
}

engine::Ref<MenuProduceLayer> openKitchen() {
    fillStock();
    const auto kitchen = ScreenLayer::open<MenuProduceLayer>(toast);
    for (const int seasoning : {1, 3}) {
        kitchen->setGuideSelect(seasoning);
        kitchen->relishPicker()->setAmount(seasoning);
        kitchen->relishPicker()->confirm();
    }
    return kitchen;
}

// Pretends that the tutorial is running, so that no popup covers the result.
void showResult(double seconds) {
    RoleData->player_info.guide = CTGuideManageModule::OpenCT_Guide;
    ScreenLayer::open<MenuProduceSetLayer>(goodToast);
    engine::Loop::current()->advance(seconds);
}

void showSlots() {
    showResult(revealTime);
    ScreenLayer::open<MenuProduceSaveLayer>(DevelopmentSelection{20001, {}, {}});
}

const Screens develop{
    {"MenuProduceLayer", [] { openKitchen(); }},
    {"MenuProduceLayer/seasoning", [] { openKitchen()->setGuideSelect(1); }},
    {"MenuProduceLayer/quality",
     [] {
         openKitchen()->addChild(engine::make<QualityPicker>(
             recipes::Material{ConfigData->st_menu_material.find(800271), 2}, [](const recipes::Material&) {}));
     }},
    {"MenuProduceSetLayer", [] { showResult(revealTime); }},
    {"MenuProduceSetLayer/scores", [] { showResult(scoringTime); }},
    {"MenuProduceSaveLayer", showSlots},
    {"MenuLevelLayer",
     [] {
         showResult(revealTime);
         ScreenLayer::open<MenuLevelLayer>(DishPreview(goodToast));
     }},
    {"NewRecordLayer",
     [] {
         showResult(revealTime);
         ScreenLayer::open<NewRecordLayer>(toast, chapters::Offer{3, 140}, chapters::Offer{8, 680});
     }},
    {"MenuLvHelpLayer",
     [] {
         showResult(revealTime);
         ScreenLayer::open<MenuLvHelpLayer>();
     }},
    {"PopupKENode", Screens::onlyWhere(&Edition::asksNamesInPopup,
                                       [] {
                                           showSlots();
                                           ScreenLayer::open<PopupKENode>(nullptr, 10, IconPath->getMenuIcon(20001));
                                       })},
    {"MaterialExistsShowLayer",
     [] {
         openKitchen();
         ScreenLayer::open<MaterialExistsShowLayer>(MenuDataModule::MATERIAL);
     }},
};

}  // namespace
