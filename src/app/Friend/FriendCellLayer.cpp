#include "app/Friend/FriendCellLayer.h"

#include "app/Edition.h"
#include "app/Friend/CTFriendChatLayer.h"
#include "app/Friend/FriendActions.h"
#include "app/QVutil.h"
#include "app/Ways.h"
#include "app/events/FriendEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/texts/FriendTexts.h"
#include "friend.pb.h"

using namespace engine;
using enum FriendDataModule::Tab;

namespace {

constexpr double shade = 76;
constexpr double nameWidth = 300;

const Offer found(Ways::foundPlayer, [](const FriendInfo& who) { ScreenLayer::open<FriendCellLayer>(who, addTab); });

}  // namespace

FriendCellLayer::FriendCellLayer(const FriendInfo& who, FriendDataModule::Tab tab)
    : ScreenLayer(shade), player_id(who.player_id) {
    loadCentered(edition().layouts.friendCard);
    closesOn("Button_closeSign", backKey, tapAnywhere, atOnce);
    const LayoutMap card = QVutil->createMap(uimap["Image_bg2"]);
    showPlayer(card, who, nameWidth);
    if (tab == requestsTab) card.image("Image_tittle").load("UI/friendUI/word/HY_hyshenqing.png");
    uimap["Node_friendship"].setVisible(tab == friendsTab);
    uimap["Button_friendadd"].setVisible(tab == addTab);
    uimap["Node_friendapply"].setVisible(tab == requestsTab);
    uimap["Button_blackdel"].setVisible(tab == blacklistTab);
    bindFriendsButtons();
    bindStrangersButtons();

    on(QvEvent::updateFriendCellLayer, [this](int left) { left == player_id ? removeFromParent() : showPoint(); });
    on(QvEvent::removeFriendCellLayer, [this] { removeFromParent(); });
}

void FriendCellLayer::bindFriendsButtons() {
    onTap(uimap["Button_del"], [this] {
        partFrom({player_id}, [popup = Weak<Node>(this)] {
            if (popup) popup->removeFromParent();
        });
    });
    onTap(uimap["Button_chat"], [this] { addChild(make<CTFriendChatLayer>(player_id)); });
    onTap(uimap["Button_friendgold"], [this] { exchangePoint(player_id); });
    onTap(uimap["Button_visit"], [this] { askToVisit(); });
    showPoint();
}

void FriendCellLayer::bindStrangersButtons() {
    const auto closeAfter = [this](std::string_view button, bool needsRoom, auto request) {
        onTap(uimap[button], [=, this] {
            if (needsRoom && !checkRoomForFriends()) return;
            request(FriendDataModule::Ids{player_id});
            removeFromParent();
        });
    };
    closeAfter("Button_friendadd", true, askFriendship);
    closeAfter("Button_friendagree", true, [](const auto& ids) { answerRequests(ids, friendship::accepted); });
    closeAfter("Button_friendreject", false, [](const auto& ids) { answerRequests(ids, friendship::refused); });
    closeAfter("Button_blackdel", false, forgive);
}

void FriendCellLayer::showPoint() {
    if (const FriendInfo* who = FriendData->getFriendData(player_id))
        showFriendPoint(uimap.button("Button_friendgold"), *who);
}

void FriendCellLayer::askToVisit() {
    const FriendInfo* who = FriendData->getFriendData(player_id);
    if (!who) return MoveMessage->show(Language->friend_.not_find_friend);
    if (FriendData->On_FriendData && FriendData->On_FriendData->player_id == player_id)
        return MoveMessage->show(Language->friend_.is_on_friend_home);
    FriendData->askedFriend = *who;
    wire::CGetFriendScene request;
    request.set_friend_id(player_id);
    NetEngine->sendMessage(request);
}
