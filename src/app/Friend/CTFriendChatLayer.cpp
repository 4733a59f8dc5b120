#include "app/Friend/CTFriendChatLayer.h"

#include "app/Chat/ChatContentNode.h"
#include "app/DataCenter/FriendData.h"
#include "app/Ways.h"
#include "app/events/ChatEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/text/UTF8String.h"
#include "app/texts/ChatTexts.h"
#include "chat.pb.h"

namespace {

constexpr int longestSent = 140;
constexpr double shade = 102;

const Offer offer(Ways::friendChat, opens<CTFriendChatLayer>);

}  // namespace

CTFriendChatLayer::CTFriendChatLayer(int friend_id) : ScreenLayer(shade), friend_id(friend_id) {
    loadCentered("FriendUI/Node_chat1");
    closesOn("Button_guanbi", backKey, atOnce);
    uimap["ScrollView_6"].parent()->addChild(engine::make<ChatFriendContent>(uimap.scroll("ScrollView_6"), friend_id));
    uimap["ScrollView_6"].removeFromParent();
    inputer.emplace(uimap["TextField_1"]);
    inputer->onSend(uimap["Button_unlock"], [this] { sendContentMessage(); });

    whenEntered([friend_id] {
        DyChat->is_show_FriendChat = true;
        FriendData->OnChatFriendID = DyChat->Chat_friend_id = friend_id;
        DyChat->SetFriendRedPoint(friend_id);
        QvEventCenter->DispichEvent(QvEvent::CheckRedPointChat);
        QvEventCenter->DispichEvent(QvEvent::updateHomeFriendRedPoint);
    });
    whenLeft([] {
        DyChat->is_show_FriendChat = false;
        FriendData->OnChatFriendID.reset();
    });
}

// A text that cannot be sent stays in the field.
void CTFriendChatLayer::sendContentMessage() {
    if (UTF8String::len(inputer->getContentText()) > longestSent) return MoveMessage->show(Language->CTChat.to_lang);
    if (!FriendData->getFriendData(friend_id)) return MoveMessage->show(Language->chatui.not_friends);
    wire::CSendToPlayer request;
    inputer->takeLine(*request.mutable_chat_message());
    request.set_chat_player_id(friend_id);
    NetEngine->sendMessage(request, false);
}
