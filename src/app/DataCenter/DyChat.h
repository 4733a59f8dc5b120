#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "app/Shared.h"
#include "rules/formulas/Friends.h"

struct ChatMessage {
    int player_id = 0;
    std::string player_name;
    int level = 0, icon = 0, vip_level = 0;
    int guild_id = 0;
    std::string guild_name;
    int type = chats::playerLine;
    std::string talk;
    int ad_id = 0;  // of an advert that can be liked

    // These two are set only in lines between friends.
    int recive_player_id = 0;
    std::int64_t time = 0;

    bool isOwn() const;
};

// The chat lines, in the order of arrival. The player's own lines come back from the server like all others.
class DyChatModule {
public:
    // The latest lines of one channel.
    struct Lines : std::vector<ChatMessage> {
        using vector::vector;

        static constexpr std::size_t most = 300;
        std::size_t forgotten = 0;  // older lines that were dropped

        void add(const ChatMessage& line);
    };

    Lines chatMessage, chatGuild;
    std::map<int, Lines> friend_tab;  // by friend, both directions
    static constexpr std::size_t longestTicker = 10;
    std::vector<ChatMessage> SystemChatData;  // waiting for the ticker

    int chatTime = 0;  // seconds until the player may speak to the world again
    bool is_show_barrage = false;
    std::int64_t mute_time = 0;
    int mute_other_times = 0;
    bool is_show_FriendChat = false;
    int Chat_friend_id = 0;

    void addChat(const ChatMessage& msg) { chatMessage.add(msg); }
    void addChatGuild(const ChatMessage& msg) { chatGuild.add(msg); }
    void addChatFriend(const ChatMessage& msg);
    void removeChatMessage(int player_id);
    void removeFriendChat(int friend_id);
    // Removes the lines of blacklisted players from the world chat.
    void checkBlackChat();

    // Whether the friend has written since the player last looked. The device remembers the time of the last line seen.
    bool CheckRedPoint(int friend_id) const;
    bool CheckAllRedPoint() const;
    void SetFriendRedPoint(int friend_id);
};
inline Shared<DyChatModule> DyChat;
