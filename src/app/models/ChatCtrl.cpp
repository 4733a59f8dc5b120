#include <optional>

#include "app/DataCenter/DyChat.h"
#include "app/DataCenter/FriendData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/ChatEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/models/MessageHandlers.h"
#include "chat.pb.h"
#include "engine/Strings.h"

namespace {

constexpr std::size_t longestShown = 300;  // characters; more than any player can send

// Makes other players' text a single run of letters, which can't begin a new line or turn the writing direction.
std::string plain(std::string_view text) {
    std::string letters;
    for (text = engine::utf8::part(text, 0, longestShown); !text.empty();) {
        const char32_t letter = engine::utf8::next(text);
        const bool steers =
            letter < 0x20 || (letter >= 0x7f && letter < 0xa0) || (letter >= 0x2028 && letter <= 0x202e);
        engine::utf8::append(letters, steers ? U' ' : letter);
    }
    return letters;
}

// Nothing for a line of a blacklisted player, or for the empty reply to a line that the server couldn't deliver.
std::optional<ChatMessage> checkBlackChat(const auto& msg) {
    if (!msg.has_chat_message()) {
        ErrMessage->show(wire::SERVER_ERROR);
        return std::nullopt;
    }
    const wire::ChatMessage& from = msg.chat_message();
    if (FriendData->isBlacklisted(from.player_id())) return std::nullopt;
    return ChatMessage{.player_id = from.player_id(),
                       .player_name = plain(from.player_name()),
                       .level = from.level(),
                       .icon = from.icon(),
                       .vip_level = from.vip_level(),
                       .guild_id = from.guild_id(),
                       .guild_name = plain(from.guild_name()),
                       .type = from.type(),
                       .talk = plain(from.talk()),
                       .ad_id = from.ad_id(),
                       .recive_player_id = from.recive_player_id(),
                       .time = from.time()};
}

void onWorldLine(const wire::SSendToWorld& msg) {
    const auto line = checkBlackChat(msg);
    if (!line) return;
    if (line->type == chats::playerLine) {
        QvEventCenter->DispichEvent(QvEvent::addBarrage, *line);
        if (line->isOwn()) DyChat->chatTime = chats::worldPause;
    }
    const bool announces = line->type == chats::shout || line->type == chats::recruitmentNotice;
    if (announces && DyChat->SystemChatData.size() < DyChatModule::longestTicker) {
        DyChat->SystemChatData.push_back(*line);
        QvEventCenter->DispichEvent(QvEvent::UpdataSystemCell);
    }
    if (line->type == chats::recruitmentNotice) return;
    DyChat->addChat(*line);
    QvEventCenter->DispichEvent(QvEvent::addTalk);
    QvEventCenter->DispichEvent(QvEvent::addChatRedPoint, false);
}

void onFriendLine(const wire::SSendToPlayer& msg) {
    const auto line = checkBlackChat(msg);
    if (!line) return;
    // A player who writes has read the lines above. One who shares an advert has not.
    const bool leavesUnread = line->ad_id && DyChat->CheckRedPoint(line->recive_player_id);
    DyChat->addChatFriend(*line);
    if (line->isOwn()) {
        if (!leavesUnread) DyChat->SetFriendRedPoint(line->recive_player_id);
    } else {
        if (DyChat->is_show_FriendChat && DyChat->Chat_friend_id == line->player_id)
            DyChat->SetFriendRedPoint(line->player_id);
        QvEventCenter->DispichEvent(QvEvent::CheckRedPointChat);
        QvEventCenter->DispichEvent(QvEvent::updateHomeFriendRedPoint);
    }
    QvEventCenter->DispichEvent(QvEvent::addFriendTalk);
}

void onGuildLine(const wire::SSendToGuild& msg) {
    const auto line = checkBlackChat(msg);
    if (!line) return;
    DyChat->addChatGuild(*line);
    QvEventCenter->DispichEvent(QvEvent::addTalkGuild);
}

// Handles the messages about chat lines and bans.
struct ChatCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<ChatCtrl>);

}  // namespace

void ChatCtrl::init() {
    on<wire::SChatData>([](const wire::SChatData& msg) {
        DyChat->mute_time = msg.mute_time();
        DyChat->mute_other_times = msg.mute_other_times();
    });
    on<wire::SSendToWorld>(onWorldLine);
    on<wire::SSendToPlayer>(onFriendLine);
    on<wire::SSendToGuild>(onGuildLine);
    on<wire::SMuteNotify>([](const wire::SMuteNotify& msg) { DyChat->mute_time = msg.mute_time(); });
    on<wire::SRemoveChat>([](const wire::SRemoveChat& msg) {
        DyChat->removeChatMessage(msg.player_id());
        QvEventCenter->DispichEvent(QvEvent::removeContent);
    });
    on<wire::SRemoveFriendChat>([](const auto&) {
        if (const auto* request = NetEngine->answeredRequest<wire::CRemoveFriendChat>())
            DyChat->removeFriendChat(request->player_id());
    });
}
