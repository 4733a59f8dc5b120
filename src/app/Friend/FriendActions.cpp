#include "app/Friend/FriendActions.h"

#include "app/IconPath.h"
#include "app/LayoutMap.h"
#include "app/net/NetEngine.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/text/TextFit.h"
#include "app/texts/FriendTexts.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "friend.pb.h"

using Ids = FriendDataModule::Ids;

namespace {

template <class Request>
void sendAboutBlacklist(const Ids& ids) {
    Request request;
    for (const int id : ids) request.add_black_datas()->set_player_id(id);
    NetEngine->sendMessage(request);
}

template <class Request>
void sendAboutPoints(const Ids& ids) {
    Request request;
    request.mutable_friend_ids()->Add(ids.begin(), ids.end());
    NetEngine->sendMessage(request);
}

void sendParting(const Ids& ids) {
    wire::CDelFriends request;
    request.mutable_player_ids()->Add(ids.begin(), ids.end());
    NetEngine->sendMessage(request);
}

}  // namespace

// ---- friendship ----

bool checkRoomForFriends() {
    if (FriendData->checkFriendNumMax()) MoveMessage->show(Language->friend_.friend_max_num);
    return !FriendData->checkFriendNumMax();
}

void askFriendship(const Ids& ids) {
    wire::CAddFriend request;
    request.mutable_player_id()->Add(ids.begin(), ids.end());
    NetEngine->sendMessage(request);
}

void answerRequests(const Ids& ids, friendship::Answer answer) {
    wire::CVerifyFriends request;
    for (const int id : ids) {
        auto& entry = *request.add_verify_datas();
        entry.set_player_id(id);
        entry.set_state(answer);
    }
    NetEngine->sendMessage(request);
}

void partFrom(Ids ids, std::function<void()> decided) {
    ask(Language->friend_.is_remove_friend, [=] {
        choose(Language->friend_.is_add_black, "UI/friendUI/word/HY_zhishanchu.png", [=](bool blacklist) {
            blacklist ? sendAboutBlacklist<wire::CAddBlackList>(ids) : sendParting(ids);
            if (decided) decided();
        });
    });
}

void forgive(const Ids& ids) { sendAboutBlacklist<wire::CDelBlackList>(ids); }

void forgiveIfSure(Ids ids) {
    ask(Language->friend_.is_not_remove_black, [=] { forgive(ids); });
}

// ---- points ----

void givePoints(Ids ids) {
    const int room = friendship::pointsADay - FriendData->My_Seed_Num;
    if (room <= 0) return MoveMessage->show(Language->friend_.seed_max_point);
    if (ids.empty()) return MoveMessage->show(Language->friend_.not_seed_friend);
    if (std::ssize(ids) > room) ids.resize(room);
    sendAboutPoints<wire::CSendFriendPoint>(ids);
}

void claimPoints(const Ids& ids) { sendAboutPoints<wire::CGiveFriendPoint>(ids); }

void showFriendPoint(engine::Button& button, const FriendInfo& who) {
    button.loadNormal(who.hasPointWaiting() ? "UI/friendUI/HY_frigoldsendget.png" : "UI/friendUI/HY_frigoldsend.png");
    const bool usable = who.hasPointWaiting() || !who.is_send_friend_point;
    button.setBright(usable);
    button.setTouchEnabled(usable);
}

void exchangePoint(int friend_id) {
    const FriendInfo* who = FriendData->getFriendData(friend_id);
    if (!who) return;
    who->hasPointWaiting() ? claimPoints({friend_id}) : givePoints({friend_id});
}

// ---- how a player looks ----

constexpr double levelWidth = 40;  // on the badge

void showPlayer(const LayoutMap& card, const FriendInfo& who, double nameWidth) {
    card.image("Image_head").load(IconPath->PetHeadIcon(who.icon));
    card.image("Image_lvl").load(IconPath->PlayerCTRankLevel(who.dan));
    card.text("Text_lvl_M").setText(who.level ? std::to_string(who.level) : "");
    fitWidth(card.text("Text_lvl_M"), levelWidth);
    card.text("Text_name_M").setText(who.name);
    fitWidth(card.text("Text_name_M"), nameWidth);
}
