#include "app/Chat/ChatContentNode.h"

#include <algorithm>

#include "advert.pb.h"
#include "app/Chat/RichTextHelper.h"
#include "app/DataCenter/FriendData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/ScreenLayer.h"
#include "app/events/ChatEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/text/TextFit.h"
#include "app/texts/FriendTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "friend.pb.h"

using namespace engine;

namespace {

constexpr const char* sides[] = {"FileNode_player", "FileNode_me", "FileNode_system"};
constexpr double fontSize = 19;
constexpr Color ink{70, 23, 2};
constexpr double nameHeight = 18, nameWidth = 163, levelWidth = 34, iconFarmeH = 60;
constexpr double distance = 12;  // around the text of a bubble, and below the bubble
constexpr double tailWidth = 10, lowestBubble = 40, narrowestText = 26, textMargin = 9;
constexpr double originBelowTop = 45;
constexpr double followTime = 0.05;

TextStyle styleOf(double width, Color color = ink) {
    return {.font = std::string(DEFAULT_FONT), .size = fontSize, .color = color, .area = {width, 0}};
}

// The width of the longest line, with a little to spare, so that rounding doesn't break any line.
double widthOf(const std::string& talk, double widest) {
    const TextLayout text(talk, styleOf(widest));
    double width = 0;
    for (std::size_t i = 0; i < text.lines(); ++i)
        width = std::max(width, TextLayout(std::string(text.line(i)), styleOf(0)).size().width);
    return width + 1;
}
double bubbleHeight(double textHeight) { return std::max(textHeight + 2 * textMargin, lowestBubble); }
double lineHeight(double textHeight) { return std::max(nameHeight + bubbleHeight(textHeight), iconFarmeH) + distance; }

void showSpeaker(const LayoutMap& bubble, const ChatMessage& line) {
    bubble.text("Text_word_M").setText(std::to_string(line.level));
    fitWidth(bubble.text("Text_word_M"), levelWidth);
    bubble.text("Text_name").setText(line.player_name);
    fitWidth(bubble.text("Text_name"), nameWidth);
    bubble.image("Image_icon").load(IconPath->PetHeadIcon(line.icon));
}

void showLike(Node& button, const ChatMessage& line) {
    button.setVisible(line.ad_id > 0);
    onTap(button, [player_id = line.player_id, ad_id = line.ad_id] {
        wire::CAssistAD request;
        request.set_player_id(player_id);
        request.set_ad_id(ad_id);
        NetEngine->sendMessage(request);
    });
}

void offerFriendship(int player_id) {
    if (FriendData->getFriendData(player_id)) return MoveMessage->show(Language->friend_.is_friend_me);
    ask(Language->friend_.is_add_friend, [player_id] {
        wire::CAddFriend request;
        request.add_player_id(player_id);
        NetEngine->sendMessage(request);
    });
}

}  // namespace

ChatContentNode::ChatContentNode(const ScrollView& placeholder, double contentW) : contentW(contentW) {
    setName(placeholder.name());
    setAnchor(placeholder.anchor());
    setPosition(placeholder.position());
    setSize(placeholder.size());
    setClipping(true);
    whenEntered([this] { resetChatMessage(); });
}

// ---- the list ----

void ChatContentNode::resetChatMessage() {
    lines.clear();
    chatNum = store().forgotten + firstEntry();
    addMessage();
    jumpTo(End::bottom);
}

void ChatContentNode::addMessage() {
    const bool follows = checkScrollBottom();
    const auto& entries = store();
    if (follows) std::erase_if(lines, [&](const Line& line) { return line.entry < entries.forgotten; });
    for (chatNum = std::max(chatNum, entries.forgotten); chatNum < entries.forgotten + entries.size(); ++chatNum) {
        const ChatMessage& line = entries[chatNum - entries.forgotten];
        if (!isDrawn(line)) continue;
        const Size text = line.type == chats::warReport ? getRichText(line.talk)->size()
                                                        : TextLayout(line.talk, styleOf(contentW)).size();
        lines.push_back({line, chatNum, text.height});
    }
    CellList::of(*this).show(
        "ChatUI/Node_chatword", lineCount(), [this](const LayoutMap& cell, int index) { fill(cell, lines[index]); },
        {.across = 1, .lengthOf = [this](int index) { return lineHeight(lines[index].textHeight); }});
    if (follows) scrollTo(End::bottom, followTime);
}

bool ChatContentNode::checkScrollBottom() const { return innerPosition().y > -1; }

// ---- one line ----

// Shows a line in its cell. The cell has a bubble for each side, of which one is visible.
void ChatContentNode::fill(const LayoutMap& cell, const Line& line) {
    const Side side = sideOf(line.data);
    for (const char* name : sides) cell[name].setVisible(name == sides[side]);
    const LayoutMap bubble = QVutil->createMap(cell[sides[side]]);
    const double widened = (contentW - usualWidth) / 2;
    bubble.root->setPosition(side == own ? widened : -widened, lineHeight(line.textHeight) / 2 - originBelowTop);
    if (side == system) {
        bubble.text("Text_name").setText(Language->system_msg);
    } else {
        showSpeaker(bubble, line.data);
    }
    if (side == other) showLike(bubble["Button_1"], line.data);
    dialogText(bubble, line, side);
    bind(bubble, line.data, line.entry);
}

void ChatContentNode::dialogText(const LayoutMap& bubble, const Line& line, Side side) const {
    Node& shape = bubble["Image_wenzi_di"];
    const double height = bubbleHeight(line.textHeight), inset = tailWidth + distance;
    const bool rich = line.data.type == chats::warReport;
    const double width = rich ? contentW : std::clamp(widthOf(line.data.talk, contentW), narrowestText, contentW);
    shape.setSize({inset + width + distance, height});
    const Vec2 topLeft = shape.position() + Vec2{side == own ? -inset - width : inset, (line.textHeight - height) / 2};

    Label& plain = bubble.text("Text_wenzi");
    plain.setStyle(styleOf(width));
    plain.setText(rich ? "" : line.data.talk);
    plain.setPosition(topLeft);
    if (Node* before = bubble.root->child("Label_content")) before->removeFromParent();
    if (!rich) return;
    const auto text = getRichText(line.data.talk);
    text->setPosition(topLeft);
    bubble.root->addChild(text);
}

// Text without a colour tag is drawn in `ink`.
Ref<Node> ChatContentNode::getRichText(const std::string& talk) const {
    const auto text = make<RichText>();
    text->setName("Label_content");
    text->setAnchor({0, 1});
    text->setArea({contentW, 0});
    for (const auto& piece : RichTextHelper::getFormatTexts(talk)) {
        if (piece.txt != "\n")
            text->add(0, {piece.txt, styleOf(0, piece.color == Color{255, 255, 255} ? ink : piece.color)});
    }
    text->lay();
    return text;
}

// ---- the channels ----

ChatWorldContent::ChatWorldContent(const ScrollView& placeholder) : ChatContentNode(placeholder) {
    listenTo(*this, QvEvent::addTalk, [this] { addMessage(); });
    listenTo(*this, QvEvent::removeContent, [this] { resetChatMessage(); });
}

std::size_t ChatWorldContent::firstEntry() const {
    return store().size() - std::min<std::size_t>(store().size(), chats::worldHistory);
}

bool ChatWorldContent::isDrawn(const ChatMessage& line) const {
    return line.type == chats::playerLine || line.type == chats::shout;
}

ChatContentNode::Side ChatWorldContent::sideOf(const ChatMessage& line) const {
    return line.type == chats::shout ? system : ChatContentNode::sideOf(line);
}

void ChatWorldContent::bind(const LayoutMap& bubble, const ChatMessage& line, std::size_t) {
    if (sideOf(line) == other) onTap(bubble["Image_icon"], [id = line.player_id] { offerFriendship(id); });
}

ChatFriendContent::ChatFriendContent(const ScrollView& placeholder, int friend_id)
    : ChatContentNode(placeholder), id(friend_id) {
    listenTo(*this, QvEvent::addFriendTalk, [this] { addMessage(); });
    listenTo(*this, QvEvent::removeContent, [this] { resetChatMessage(); });
}

const DyChatModule::Lines& ChatFriendContent::store() const {
    static const DyChatModule::Lines none;
    const auto talk = DyChat->friend_tab.find(id);
    return talk == DyChat->friend_tab.end() ? none : talk->second;
}

GuildChatContent::GuildChatContent(const ScrollView& placeholder) : ChatContentNode(placeholder) {
    listenTo(*this, QvEvent::addTalkGuild, [this] { addMessage(); });
}
