#include "app/DataCenter/DyChat.h"

#include <algorithm>

#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/RoleData.h"
#include "engine/files/Settings.h"

using engine::settings;

namespace {

std::string seenKey(int friend_id) { return "friend_id" + std::to_string(friend_id); }

}  // namespace

bool ChatMessage::isOwn() const { return player_id == RoleData->player_info.player_id; }

void DyChatModule::Lines::add(const ChatMessage& line) {
    push_back(line);
    if (size() <= most) return;
    erase(begin());
    ++forgotten;
}

void DyChatModule::addChatFriend(const ChatMessage& msg) {
    friend_tab[msg.isOwn() ? msg.recive_player_id : msg.player_id].add(msg);
}

void DyChatModule::removeChatMessage(int player_id) {
    std::erase_if(chatMessage, [=](const ChatMessage& line) { return line.player_id == player_id; });
}

void DyChatModule::removeFriendChat(int friend_id) {
    friend_tab.erase(friend_id);
    settings.set(seenKey(friend_id), 0);
}

void DyChatModule::checkBlackChat() {
    for (const FriendInfo& player : FriendData->black_list) removeChatMessage(player.player_id);
}

bool DyChatModule::CheckRedPoint(int friend_id) const {
    const auto talk = friend_tab.find(friend_id);
    return talk != friend_tab.end() &&
           static_cast<double>(talk->second.back().time) > settings.getNumber(seenKey(friend_id));
}

bool DyChatModule::CheckAllRedPoint() const {
    return std::ranges::any_of(friend_tab, [this](const auto& talk) { return CheckRedPoint(talk.first); });
}

void DyChatModule::SetFriendRedPoint(int friend_id) {
    if (CheckRedPoint(friend_id))
        settings.set(seenKey(friend_id), static_cast<double>(friend_tab.at(friend_id).back().time));
}
