#pragma once

#include "app/QvEventCenter/QvEvent.h"

struct ChatMessage;

namespace QvEvent {

inline constexpr Event<ChatMessage> addBarrage{"Chat.addBarrage"};
inline constexpr Event<> addTalk{"Chat.addTalk"};
inline constexpr Event<> addTalkGuild{"Chat.addTalkGuild"};
inline constexpr Event<> addFriendTalk{"Chat.addFriendTalk"};
inline constexpr Event<> removeContent{"Chat.removeContent"};
inline constexpr Event<bool> addChatRedPoint{"Chat.addChatRedPoint"};  // true = hide it
inline constexpr Event<> CheckRedPointChat{"Chat.CheckRedPointChat"};
inline constexpr Event<> UpdataSystemCell{"Chat.UpdataSystemCell"};

}  // namespace QvEvent
