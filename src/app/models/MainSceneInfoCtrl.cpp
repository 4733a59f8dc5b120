#include "app/models/MainSceneInfoCtrl.h"

#include "app/CTXunLu/CTSearchCenter.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Language.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/public/ErrMessage.h"
#include "app/public/MoveMessage.h"
#include "error_message.pb.h"
#include "scene.pb.h"

namespace {

constexpr int WALLS = 2;  // the server counts both wall lines into the size of the room
constexpr int CUSTOMER_TAB = 3;

void gainExp(std::int64_t exp) {
    const std::int64_t before = std::exchange(RoleData->player_info.ct_exp, exp);
    QvEventCenter->DispichEvent(QvEvent::updataExpTx, {.add_res_exp = exp - before});
}

// Levels of which the platform wants to know, and the number of the report.
void reportLevel(int level) {
    const auto& player = RoleData->player_info;
    SDKCenter->setEventInfo({{"restrantLevel", std::to_string(level)}, {"playerLevel", std::to_string(player.level)}},
                            104);
    const int report = level == 2 ? 3 : level == 9 ? 4 : level == 14 ? 5 : 0;
    if (report) SDKCenter->onSDKEvent({{"username", player.name}, {"userid", RoleData->user_id}}, report);
}

}  // namespace

void MainSceneInfoCtrl::init() {
    on<wire::SGetMainSceneInfo>([this](const auto& msg) { onMainSceneInfo(msg); });
    on<wire::SSceneChangeLevel>([this](const auto& msg) { onChangeLevel(msg); });
    on<wire::SSceneChangeExp>([](const auto& msg) { gainExp(msg.exp()); });
    on<wire::SSetBusiness>([](const wire::SSetBusiness& msg) {
        if (msg.ret() != wire::SUCCESS) return ErrMessage->show(msg.ret());
        if (msg.has_gjs()) RoleData->player_info.rating = msg.gjs();
        RoleData->player_info.business = msg.business();
    });
    on<wire::SSetChapter>([](const wire::SSetChapter& msg) {
        if (msg.ret() != wire::SUCCESS) return ErrMessage->show(msg.ret());
        MoveMessage->show(Language->chapter.open_is_ok);
        RoleData->player_info.chapter_id = msg.chapter_id();
        RoleData->player_info.rating = msg.gjs();
        QvEventCenter->DispichEvent(QvEvent::UpdataChapterIcon);
    });
    on<wire::SChangeGjs>([](const auto& msg) { RoleData->player_info.rating = msg.gjs(); });
    on<wire::SChnageCustome>([](const auto& msg) {
        RoleData->player_info.Hot_num = msg.moods();
        QvEventCenter->DispichEvent(QvEvent::updatePersonHot);
    });
}

void MainSceneInfoCtrl::onMainSceneInfo(const wire::SGetMainSceneInfo& msg) {
    CTAdornData->Theme_ID = msg.theme_id();
    auto& player = RoleData->player_info;
    player.ct_level = msg.level();
    player.ct_exp = msg.exp();
    player.chapter_id = msg.chapter_id();
    player.rating = msg.gjs();
    player.summon_num = msg.summon_num();
    player.sale_food_num = msg.sale_food_num();
    player.make_food_num = msg.make_food_num();
    CTTileData->Tile_M = msg.width() - WALLS;
    CTTileData->Tile_N = msg.height() - WALLS;
    CTAdornData->forgetPlaced();
    CTAdornData->initAdornData(msg.cell_datas());

    QvEventCenter->DispichEvent(QvEvent::LoginSuccess);
    QvEventCenter->DispichEvent(QvEvent::updatePlayer);
    QvEventCenter->DispichEvent(QvEvent::UpdateChapterUI);
    QvEventCenter->DispichEvent(QvEvent::UpdataHomeButtonState);
    if (std::exchange(resized, false)) QvEventCenter->DispichEvent(QvEvent::InitFurniture);
}

void MainSceneInfoCtrl::onChangeLevel(const wire::SSceneChangeLevel& msg) {
    RoleData->player_info.ct_level = msg.level();
    gainExp(msg.exp());
    const int m = msg.width() - WALLS, n = msg.height() - WALLS;
    if (m != CTTileData->Tile_M || n != CTTileData->Tile_N) {
        CTSearchCenter->CloseSearchPath();
        resized = true;
        CTTileData->Tile_M = m;
        CTTileData->Tile_N = n;
        NetEngine->sendMessage(wire::CGetMainSceneInfo());
        if (PetManagerData->UpdataTip == CUSTOMER_TAB) QvEventCenter->DispichEvent(QvEvent::updatePetManageScrollView);
    }
    reportLevel(msg.level());
}
