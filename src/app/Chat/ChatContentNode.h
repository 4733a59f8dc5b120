#pragma once

#include <functional>
#include <vector>

#include "app/DataCenter/DyChat.h"
#include "app/LayoutMap.h"
#include "engine/ui/ScrollView.h"

// Shows the lines of a chat as speech bubbles: the player's on the right, all others on the left. The list follows the
// newest line unless the reader has scrolled up. Only the bubbles in sight exist.
class ChatContentNode : public engine::ScrollView {
public:
    static constexpr double usualWidth = 360;  // of the text

    // The chat takes over the place and the size of `placeholder`. Add it to the placeholder's parent.
    explicit ChatContentNode(const engine::ScrollView& placeholder, double contentW = usualWidth);

    // Adds the lines that the store has received since the last call.
    void addMessage();
    void resetChatMessage();
    bool checkScrollBottom() const;
    int lineCount() const { return static_cast<int>(lines.size()); }

protected:
    virtual const DyChatModule::Lines& store() const = 0;
    virtual std::size_t firstEntry() const { return 0; }
    virtual bool isDrawn(const ChatMessage&) const { return true; }
    enum Side { other, own, system };
    virtual Side sideOf(const ChatMessage& line) const { return line.isOwn() ? own : other; }
    // Override this if a bubble does more than show its line. `entry` counts the lines that the store had before this
    // one.
    virtual void bind(const LayoutMap& /*bubble*/, const ChatMessage&, std::size_t /*entry*/) {}

private:
    struct Line {
        ChatMessage data;
        std::size_t entry;
        double textHeight;
    };
    engine::Ref<engine::Node> getRichText(const std::string& talk) const;
    void fill(const LayoutMap& cell, const Line& line);
    void dialogText(const LayoutMap& bubble, const Line& line, Side side) const;

    const double contentW;
    std::vector<Line> lines;
    std::size_t chatNum = 0;  // entries of the store that have been looked at
};

// The latest lines of the world's chat. A tap on a speaker's head offers him friendship.
class ChatWorldContent : public ChatContentNode {
public:
    explicit ChatWorldContent(const engine::ScrollView& placeholder);

private:
    const DyChatModule::Lines& store() const override { return DyChat->chatMessage; }
    std::size_t firstEntry() const override;
    bool isDrawn(const ChatMessage& line) const override;
    Side sideOf(const ChatMessage& line) const override;
    void bind(const LayoutMap& bubble, const ChatMessage& line, std::size_t entry) override;
};

class ChatFriendContent : public ChatContentNode {
public:
    ChatFriendContent(const engine::ScrollView& placeholder, int friend_id);

private:
    const DyChatModule::Lines& store() const override;

    const int id;
};

class GuildChatContent : public ChatContentNode {
public:
    explicit GuildChatContent(const engine::ScrollView& placeholder);

private:
    const DyChatModule::Lines& store() const override { return DyChat->chatGuild; }
    bool isDrawn(const ChatMessage& line) const override { return line.type == chats::playerLine; }
};
