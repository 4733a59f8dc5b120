#include <algorithm>
#include <optional>
#include <tuple>

#include "adorn.pb.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/GuestData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/LoginEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/events/StaffEvents.h"
#include "app/models/MessageHandlers.h"
#include "app/public/Announcements.h"
#include "app/public/QvSound.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/ErrMessage.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/texts/MainScreenTexts.h"
#include "app/texts/RestaurantTexts.h"
#include "engine/audio/Audio.h"
#include "engine/scene/Loop.h"
#include "error_message.pb.h"
#include "rules/formulas/Customers.h"
#include "scene.pb.h"

namespace {

constexpr int wallLines = 2;         // the server counts both wall lines into the size of the room
constexpr int largestRoom = 23;      // that fits on the map
constexpr double untilNextTry = 15;  // seconds until the restaurant tries to open again

void gainExp(std::int64_t exp) {
    const std::int64_t before = std::exchange(RoleData->player_info.ct_exp, exp);
    QvEventCenter->DispichEvent(QvEvent::updataExpTx, {.add_res_exp = exp - before});
}

// Reports the restaurant's new level to the platform. Some levels also have a report with a number of their own.
void reportLevel(int level) {
    const auto& player = RoleData->player_info;
    SDKCenter->setEventInfo({{"restrantLevel", std::to_string(level)}, {"playerLevel", std::to_string(player.level)}},
                            104);
    const int report = level == 2 ? 3 : level == 9 ? 4 : level == 14 ? 5 : 0;
    if (report) SDKCenter->onSDKEvent({{"username", player.name}, {"userid", RoleData->user_id}}, report);
}

std::tuple<int, int> roomOf(const auto& msg) {
    const auto inside = [](int size) { return std::clamp(size - wallLines, 1, largestRoom); };
    return {inside(msg.width()), inside(msg.height())};
}

// The size of the player's own room, wherever that is kept now.
std::tuple<int&, int&> ownRoom() {
    if (FriendData->isVisiting()) return {FriendData->Own_Tile_M, FriendData->Own_Tile_N};
    return {CTTileData->Tile_M, CTTileData->Tile_N};
}

// Tells the player why a chapter begins: he has chosen it, or the feast in which he was cooking has ended.
void sayWhatBegins(int chapter_id) {
    const ChapterRow* chapter = ConfigData->st_chapter.find(chapter_id);
    const bool isChosen = NetEngine->answeredRequest<wire::CSetChapter>() || !chapter;
    const auto& words = Language->chapter;
    MoveMessage->show(isChosen ? words.open_is_ok : words.feast_is_over(chapter->chapter_name));
}

// If the server has refused to open the restaurant, tries again later: there is no button for that.
void tryOpeningAgain() {
    const auto* refused = NetEngine->answeredRequest<wire::CSetBusiness>();
    if (!refused || !refused->business()) return;
    engine::Loop::current()->scheduler.after(untilNextTry, [] {
        Announcements->add(Announcements->reopening, [] {
            if (!RoleData->player_info.business) QvEventCenter->DispichEvent(QvEvent::OpenBusiness);
        });
    });
}

void fetchRoom() {
    engine::audio.playEffect(QvSound->sounds.sound_level_up);
    QvEventCenter->DispichEvent(QvEvent::CloseBusiness, false);
    NetEngine->sendMessage(wire::CGetMainSceneInfo());
    PetManagerData->refreshTab(ManageTab::customers);
}

// ---- the guests ----

void sayWhatFailed(const wire::CustomerReply& reply) {
    const auto& text = Language->mainui;
    if (!RoleData->player_info.business) return;  // the guests left when the restaurant closed
    if (reply.ret() != wire::NOT_FIND_NPC_ID) return Alert->show(text.customer_state_code_fail(reply.ret()));
    if (reply.state() == customers::gone) return;
    Alert->show(text.customer_state_change_fail + std::to_string(reply.ret()) + "  id:" + std::to_string(reply.id()));
}

void onCustomers(const wire::SUpdateCustomer& msg) {
    bool listChanged = PetManagerData->UpdataTip == ManageTab::customers;
    for (const wire::CustomerReply& reply : msg.customer_datas()) {
        // NPC_STATE_ERROR: the guest had paid already, and only the reply was lost.
        const bool accepted = reply.ret() == wire::SUCCESS || reply.ret() == wire::NPC_STATE_ERROR;
        if (!accepted) sayWhatFailed(reply);
        if (reply.state() == customers::gone) {
            GuestData->forget(reply.id());
        } else if (accepted) {
            ++RoleData->player_info.sale_food_num;
            listChanged |= GuestData->addSale(reply.id(), reply.add_gold());
            QvEventCenter->DispichEvent(QvEvent::CustomerPaid, reply);
        } else {
            QvEventCenter->DispichEvent(QvEvent::PaymentRefused, reply.id());
        }
    }
    if (listChanged) QvEventCenter->DispichEvent(QvEvent::updatePetManageScrollView);
}

// Handles the messages about the restaurant as a whole: its level, size, rating, opening hours and guests.
struct MainSceneInfoCtrl : MessageHandlers {
    void init() override;
    void onBusiness(const wire::SSetBusiness& msg);
    void onMainSceneInfo(const wire::SGetMainSceneInfo& msg);
    void onChangeLevel(const wire::SSceneChangeLevel& msg);

    // The size to which the room has grown. The map keeps the old one until the new content is there, as what hangs on
    // the front walls moves out with them.
    std::optional<std::tuple<int, int>> comingRoom;
    int businessCode = 0;  // the server's latest answer to an opening or a closing
    Listening events;
};

const MessageHandlers::Offer offer(makes<MainSceneInfoCtrl>);

}  // namespace

void MainSceneInfoCtrl::init() {
    on<wire::SGetMainSceneInfo>([this](const auto& msg) { onMainSceneInfo(msg); });
    on<wire::SSceneChangeLevel>([this](const auto& msg) { onChangeLevel(msg); });
    on<wire::SSceneChangeExp>([](const auto& msg) { gainExp(msg.exp()); });
    on<wire::SSetBusiness>([this](const auto& msg) { onBusiness(msg); });
    on<wire::SNewCustomer>([](const wire::SNewCustomer& msg) {
        Define->vip_customer_inventory = msg.vip_customer_inventory();
        // The server forgets guests who set out before the restaurant closed or opened.
        if (!NetEngine->isAwaited<wire::SSetBusiness>()) GuestData->addGukeTeam(msg);
    });
    on<wire::SUpdateCustomer>(onCustomers);
    onSuccess<wire::SSetChapter>([](const wire::SSetChapter& msg) {
        sayWhatBegins(msg.chapter_id());
        RoleData->player_info.chapter_id = msg.chapter_id();
        RoleData->player_info.rating = msg.gjs();
        QvEventCenter->DispichEvent(QvEvent::UpdataChapterIcon);
    });
    on<wire::SChangeGjs>([](const auto& msg) { RoleData->player_info.rating = msg.gjs(); });
    on<wire::SChnageCustome>([](const auto& msg) {
        RoleData->player_info.Hot_num = msg.moods();
        QvEventCenter->DispichEvent(QvEvent::updatePersonHot);
    });
    events.on(QvEvent::RoomMayGrow, fetchRoom);
}

// Only the reply to the latest request counts. The player is told only once why the restaurant doesn't open, however
// often it is tried.
void MainSceneInfoCtrl::onBusiness(const wire::SSetBusiness& msg) {
    if (NetEngine->isAwaited<wire::SSetBusiness>()) return;
    const bool isNews = std::exchange(businessCode, msg.ret()) != msg.ret();
    if (msg.ret() != wire::SUCCESS) {
        QvEventCenter->DispichEvent(QvEvent::CloseBusiness, true);
        tryOpeningAgain();
        if (isNews) ErrMessage->show(msg.ret());
        return;
    }
    if (msg.has_gjs()) RoleData->player_info.rating = msg.gjs();
    RoleData->player_info.business = msg.business();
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
    ownRoom() = roomOf(msg);
    CTAdornData->forgetPlaced();
    CTAdornData->initAdornData(msg.cell_datas());

    QvEventCenter->DispichEvent(QvEvent::LoginSuccess);
    QvEventCenter->DispichEvent(QvEvent::updatePlayer);
    QvEventCenter->DispichEvent(QvEvent::UpdateChapterUI);
    QvEventCenter->DispichEvent(QvEvent::UpdataHomeButtonState);
    if (!comingRoom) return;
    if (roomOf(msg) >= *comingRoom) {
        comingRoom.reset();
        CTAdornData->roomWaits = false;
    }
    if (!FriendData->isVisiting()) QvEventCenter->DispichEvent(QvEvent::InitFurniture);  // else when the visit ends
    QvEventCenter->DispichEvent(QvEvent::ResLevelUp, player.ct_level);
}

void MainSceneInfoCtrl::onChangeLevel(const wire::SSceneChangeLevel& msg) {
    RoleData->player_info.ct_level = msg.level();
    gainExp(msg.exp());
    const auto room = roomOf(msg);
    if (comingRoom.value_or(ownRoom()) != room) {
        comingRoom = room;
        CTAdornData->roomWaits = true;
        if (FriendData->isVisiting()) CTAdornData->letRoomGrow();  // at once, as the map shows the friend's room
    }
    reportLevel(msg.level());
}
