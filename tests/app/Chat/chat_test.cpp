#include <gmock/gmock.h>

#include "Played.h"
#include "advert.pb.h"
#include "app/Chat/ChatContentNode.h"
#include "app/DataCenter/DyChat.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/RoleData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/ChatEvents.h"
#include "app/net/ErrorText.h"
#include "app/net/NetEngine.h"
#include "app/public/Requests.h"
#include "app/texts/ChatTexts.h"
#include "chat.pb.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Text.h"
#include "error_message.pb.h"
#include "friend.pb.h"
#include "server/chat.h"
#include "server/world.h"

using namespace testing;

namespace {

struct ChatTest : Played {
    ChatTest() : other(join("미아네")) {}

    void otherSays(const std::string& talk, int ad_id = 0) {
        server.happen(other.id, [&](Visit& visit) { shareWithWorld(visit, talk, ad_id); });
        pass(0.5);
    }
    void say(const std::string& talk) {
        type("TextField_1", talk);
        tap("Button_unlock");
        pass(0.5);
    }
    ChatContentNode& list() { return find<ChatContentNode>("ScrollView_6"); }

    Player& other;
};

TEST_F(ChatTest, LinesFlyAcrossTheWholeScreenInRowsAndInTheColourOfTheirSpeaker) {
    using engine::Color;
    constexpr Color white{255, 255, 255}, green{0xB8, 0xEE, 0x36}, blue{0x5B, 0xF5, 0xFF}, purple{0xF0, 0x79, 0xF8};
    const std::pair<int, Color> speakers[] = {{0, white}, {4, white},   {5, green}, {8, green}, {9, blue},
                                              {12, blue}, {13, purple}, {1, white}, {2, white}};
    const auto [width, height] = engine::Loop::current()->screenSize();
    const int rows = static_cast<int>(height / 100);
    DyChat->is_show_barrage = true;
    int row = 0;
    for (const auto& [vip_level, color] : speakers) {
        QvEventCenter->DispichEvent(QvEvent::addBarrage, {.vip_level = vip_level, .talk = "good\nmorning"});
        const auto& nodes = engine::Loop::current()->scene()->children();
        const auto newest =
            std::find_if(nodes.rbegin(), nodes.rend(), [](const auto& node) { return node->name() == "Text_barrage"; });
        const auto& line = dynamic_cast<const engine::Label&>(**newest);
        EXPECT_EQ(line.position(), (engine::Vec2{width, 100.0 * (row++ % rows + 1)}));
        EXPECT_EQ(line.style().color, color) << vip_level;
        EXPECT_EQ(line.text(), "good morning");
    }
    pass(9.9);
    EXPECT_EQ(findAll("Text_barrage").size(), std::size(speakers));
    pass(2.5);
    EXPECT_FALSE(shows("Text_barrage"));
}

TEST_F(ChatTest, TheClosedGroupSwallowsNothing) {
    tap("Button_chat");
    type("TextField_1", "hello");
    toasts.clear();
    tap("Image_jituan2");
    tap("Button_unlock");
    EXPECT_THAT(toasts, Each(Language->not_open));
    EXPECT_EQ(text("TextField_1"), "hello");
    tap("Image_danmu");
    EXPECT_TRUE(DyChat->is_show_barrage) << "not from there";
    tap("Image_shijie2");
    tap("Image_danmu");
    EXPECT_FALSE(DyChat->is_show_barrage) << "the words tick the box beside them";
}

TEST_F(ChatTest, TheWorldHearsOneLineInTenSecondsFromTheThirdLevelOn) {
    tap("Button_chat");
    say("hello");
    EXPECT_EQ(toasts.back(), Language->chatui.chat_talk_level);
    EXPECT_EQ(text("TextField_1"), "hello");

    server.edit(playerId(), [](save::Player& player) { player.mutable_restaurant()->set_level(3); });
    RoleData->player_info.ct_level = 3;
    say("hello");
    EXPECT_TRUE(engine::Loop::current()->keyboard.receiver()) << "the next line can be typed";
    EXPECT_EQ(text("FileNode_me/Text_wenzi"), "hello");
    EXPECT_EQ(text("Text_barrage"), "hello");
    say("again");
    EXPECT_THAT(toasts.back(), AnyOf(Language->chatui.chat_time(9), Language->chatui.chat_time(8)));
    tap("Image_danmu_kuang");
    EXPECT_FALSE(shows("Text_barrage"));

    tap("Node_window/Button_guanbi");
    tap("Button_chat");
    say("again");
    EXPECT_TRUE(shows("FileNode_system")) << "opening the window anew does not fool the server";
    pass(10);
    say("later");
    std::vector<std::string> heard;
    for (const auto& line : other.received<wire::SSendToWorld>()) heard.push_back(line.chat_message().talk());
    EXPECT_THAT(heard, ElementsAre("hello", "later"));

    pass(10);
    network.refuses = [] { return true; };  // as with a full disk
    say("lost");
    EXPECT_THAT(dialogs, ElementsAre(error_message_string(wire::SERVER_ERROR)));
    toasts.clear();
    pass(1);
    engine::Loop::current()->keyboard.pressed(engine::Key::enter);
    waitUntilGone("Button_OK");
    EXPECT_THAT(toasts, IsEmpty()) << "the key was for the notice, and not for the next line";
}

TEST_F(ChatTest, WhatOthersWriteStaysInItsBubble) {
    tap("Button_chat");
    for (const std::string& talk : {std::string(120, 'W'), std::string(60, '\n') + "\x07\u202e끝",
                                    std::string("<c=255，0，0>%s%n</c><c="), std::string("🐶👨‍👩‍👧")}) {
        otherSays(talk);
        const engine::Rect letters = findAll("Text_wenzi").back()->boundingBox();
        const engine::Rect bubble = findAll("Image_wenzi_di").back()->boundingBox();
        EXPECT_TRUE(bubble.contains({letters.x, letters.y}) && bubble.contains({letters.right(), letters.top()}))
            << talk;
        EXPECT_LT(bubble.height, 200) << talk;
    }
    EXPECT_TRUE(showsText("<c=255，0，0>%s%n"));
}

TEST_F(ChatTest, TheListFollowsOnlyAReaderAtItsEnd) {
    for (int i = 1; i <= 55; ++i) DyChat->addChat({.player_id = other.id, .talk = "line " + std::to_string(i)});
    tap("Button_chat");
    EXPECT_EQ(list().lineCount(), 40);
    otherSays("newest", 7);
    EXPECT_EQ(texts("Text_wenzi").back(), "newest");
    tap("Button_1");
    settle();
    EXPECT_EQ(sent<wire::CAssistAD>().at(0).player_id(), other.id);
    if (shows("Button_OK")) tap("Button_OK");

    drag("ScrollView_6", {0, -200});
    pass(1);
    const auto reading = texts("Text_wenzi");
    otherSays("unseen");
    EXPECT_EQ(texts("Text_wenzi"), reading);
}

TEST_F(ChatTest, TheOldestLinesMakeRoomAndAnOpenListGoesOn) {
    constexpr auto most = DyChatModule::Lines::most;
    for (std::size_t i = 0; i <= most; ++i) {
        const ChatMessage line{.player_id = other.id, .talk = std::to_string(i)};
        DyChat->addChat(line);
        DyChat->addChatFriend(line);
    }
    EXPECT_THAT(DyChat->friend_tab.at(other.id), SizeIs(most));
    EXPECT_EQ(DyChat->friend_tab.at(other.id).front().talk, "1");
    tap("Button_chat");
    otherSays("newest");
    EXPECT_THAT(DyChat->chatMessage, SizeIs(most));
    EXPECT_EQ(list().lineCount(), chats::worldHistory + 1);
    EXPECT_EQ(texts("Text_wenzi").back(), "newest");
}

TEST_F(ChatTest, ATalkIsForgottenForGood) {
    server.happen(other.id, [&](Visit& visit) { shareWithFriend(visit, playerId(), "hello", 0); });
    settle();
    ASSERT_TRUE(DyChat->friend_tab.contains(other.id));
    requests::removeFriendChat(other.id);
    settle();
    EXPECT_THAT(DyChat->friend_tab, IsEmpty());
    restartClient();
    EXPECT_THAT(DyChat->friend_tab, IsEmpty());
}

TEST_F(ChatTest, NothingOfABlockedPlayerIsSent) {
    otherSays("before");
    EXPECT_TRUE(shows("Image_hongdian"));
    wire::CAddBlackList block;
    block.add_black_datas()->set_player_id(other.id);
    NetEngine->sendMessage(block);
    settle();
    FriendData->black_list.clear();  // so that only the server stands in the way
    server.happen(other.id, [](Visit& visit) { announce(visit, chats::shout, "the slogan of her advert"); });
    otherSays("after");
    EXPECT_THAT(DyChat->chatMessage, SizeIs(1));
    restartClient();
    EXPECT_THAT(DyChat->chatMessage, IsEmpty());
}

TEST_F(ChatTest, AnnouncementsPassInOneRun) {
    for (const auto type : {chats::shout, chats::recruitmentNotice}) {
        server.happen(other.id, [=](Visit& visit) { announce(visit, type, type == chats::shout ? "abc" : "def"); });
        pass(1);
    }
    EXPECT_EQ(text("Text_announcement_M"), "    abc    def");
    EXPECT_THAT(DyChat->chatMessage, SizeIs(1));
    for (const char* screen : {"Button_mail", "Button_friend"}) {
        tap(screen);
        pass(10);
        tap("Button_guanbi");
        waitUntilGone("Button_guanbi");
        EXPECT_TRUE(shows("FileNode_announcement")) << "it waited behind what opened with " << screen;
    }
    waitUntilGone("FileNode_announcement", 6);
    EXPECT_THAT(DyChat->SystemChatData, IsEmpty());
}

}  // namespace
