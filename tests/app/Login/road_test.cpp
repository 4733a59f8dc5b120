// The way from the first start to the main screen, as a player goes it.
#include "Editions.h"
#include "Played.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/MailData.h"
#include "app/net/ErrorText.h"
#include "app/net/NetEngine.h"
#include "app/texts/LoginTexts.h"
#include "engine/net/Http.h"
#include "engine/scene/Loop.h"
#include "engine/ui/TextField.h"
#include "error_message.pb.h"
#include "login.pb.h"
#include "server/world.h"

using namespace engine;

namespace {

struct EditionRoad : Played, testing::WithParamInterface<Country> {
    EditionRoad() : Played({.edition = GetParam(), .tutorial = true}) {}
};

TEST_P(EditionRoad, FromAnEmptyFolderToTheMainScreenAndBackWithOneTap) {
    EXPECT_FALSE(CTTileData->Prop_info.empty());
    EXPECT_THAT(server.world().players.ofUser(RoleData->server_id, RoleData->user_id),
                testing::ElementsAre(RoleData->player_info.player_id))
        << "purchases name the account from the first session on";
    startClient();
    tap("Image_start");
    waitFor("MainScene");
    EXPECT_EQ(RoleData->player_info.name, restaurantName);
}
TEST_P(EditionRoad, ADesktopSaysWhereAccountsAreChangedOrTakesACode) {
    startClient();
    waitFor("Image_start");
    tap("Button_changeAccount");
    if (edition().transfersByCode)
        waitFor("TextField_accountInput");
    else
        EXPECT_EQ(toasts.back(), Language->loginui.no_other_account);
}
TEST_P(EditionRoad, NobodyCanSignAsTheGamesLettersDo) {
    const auto refusalOf = [&](std::string name) {
        wire::CCheckName check;
        check.set_name(name);
        return Player(server).ask<wire::SCheckName>(check).ret();
    };
    std::string sender = MailData->mail_list.at(0).sender;
    EXPECT_EQ(refusalOf(sender), wire::NAME_TAKEN) << sender;
    std::erase(sender, ' ');
    EXPECT_EQ(refusalOf(sender), wire::NAME_TAKEN) << sender;
}
INSTANTIATE_TEST_SUITE_P(Edition, EditionRoad, testing::ValuesIn(eachEdition()));

struct RoadTest : Played {
    RoadTest() : Played({.entered = false}) {}
    Target rowOf(const char* server) { return within(rowWith("ScrollView_select_server", server), "Image_bg"); }
};

TEST_F(RoadTest, EveryFailureLeavesAWayOn) {
    server.stop();
    agreeToTerms();
    waitFor("Button_YES");  // says that there is no connection
    tap("Button_YES");
    waitFor("Button_YES");
    server.restart();  // the client finds it again without a tap

    // The list is there, the server is gone.
    waitFor("Image_start");
    server.stop();
    tap("Image_start");
    tap("Button_OK");  // says that the server does not answer
    EXPECT_TRUE(playUntil([&] { return canTap("Image_start"); }));
}

TEST_F(RoadTest, AServerThatDoesNotAnswerIsLookedUpAnew) {
    agreeToTerms();
    waitFor("Image_start");
    server.stop();
    const auto services = std::exchange(engine::http.standIn, [](const std::string&, const auto&) {
        return engine::HttpReply{.status = 200, .body = R"({"server": {"1": {"name": "꼬리마을", "state": 4}}})"};
    });
    tap("Image_start");
    tap("Button_OK");  // says that the server does not answer
    pass(1);
    tap("Image_start");
    tap("Button_OK");
    EXPECT_EQ(dialogs.back(), Language->updater.msg_server_stop);

    server.restart();
    engine::http.standIn = services;
    tap("Image_start");
    waitFor("TextField_name");  // the maintenance is over
}

TEST_F(RoadTest, AGameOfAnotherEditionIsToldSoAndMakesNoPlayer) {
    setenv("QV_COUNTRY", "China", 1);  // the server's edition; the client keeps its own
    agreeToTerms();
    tap("Image_start");
    tap("Button_OK");
    EXPECT_EQ(dialogs.back(), error_message_string(wire::OTHER_EDITION));
    EXPECT_FALSE(shows("TextField_name"));
}

TEST_F(RoadTest, ARefusedNameMayBeChanged) {
    join("옆집");
    agreeToTerms();
    tap("Image_start");
    // The client itself refuses characters that no name may have. The rest is up to the server.
    for (const char* name : {"", "★", "옆집"}) {
        SCOPED_TRACE(name);
        nameRestaurant(name);
        tap("Button_OK");
    }
    nameRestaurant("아주아주긴이름의가게");
    waitFor("MainScene");
    EXPECT_EQ(RoleData->player_info.name, "아주아주긴이름의");
}

TEST_F(RoadTest, TheSecondOfTwoQuickTapsOnTheTitleConfirmsNoName) {
    network.delay = {};
    agreeToTerms();
    tap("Image_start");
    const auto confirm = middleOf(waitFor("Button_exchange"));
    tap("Button_guanbi");
    waitFor("Image_start");
    pass(1);
    tapAt(confirm);
    ASSERT_TRUE(playUntil([this] { return shows("Button_exchange"); }));
    holdAt(confirm, frame);
    settle();
    EXPECT_THAT(dialogs, testing::IsEmpty());
    pass(1);
    tapAt(confirm);
    settle();
    EXPECT_EQ(dialogs.size(), 1u) << "a tap that means it";
}

TEST_F(RoadTest, TheWindowForTheNameTakesKeysAtOnceAndNoTapThatWasMeantForTheTerms) {
    network.delay = {};
    tap("Node_1/CheckBox_yes");
    tap("Node_2/CheckBox_yes");
    pass(1);
    tapQuickly("Button_YES2", 8);
    EXPECT_THAT(dialogs, testing::IsEmpty());

    tap("Button_guanbi");
    tap("Image_start");
    const Vec2 confirm = middleOf(waitFor("Button_exchange"));
    tapAt(confirm);
    EXPECT_THAT(sent<wire::CCheckName>(), testing::IsEmpty());
    TextReceiver& keys = *Loop::current()->keyboard.receiver();
    keys.typed(restaurantName), keys.pressed(Key::enter);
    waitFor("MainScene");
}

struct RoadByKeys : Played, testing::WithParamInterface<Country> {
    RoadByKeys() : Played({.edition = GetParam(), .entered = false}) {}
};

TEST_P(RoadByKeys, WhoseNameIsRefusedReadsWhyAndTypesOn) {
    join("옆집");
    agreeToTerms();
    tap("Image_start");
    waitFor("TextField_name");
    if (edition().consent == Edition::Consent::withTheName) tap("Image_chosen");
    Keyboard& keys = Loop::current()->keyboard;
    for (const char* refused : {"옆집", " "}) {  // the space is added to the first name
        keys.typed(refused);
        for (int presses = 0; presses < 2; ++presses) keys.pressed(Key::enter);
        waitFor("Button_OK");
        pass(1);
        keys.pressed(Key::enter);
        waitUntilGone("Button_OK");
    }
    EXPECT_EQ(dialogs.size(), 2u);
    keys.pressed(Key::erase), keys.typed("2"), keys.pressed(Key::enter);
    waitFor("MainScene");
    EXPECT_EQ(RoleData->player_info.name, "옆집2");
}
INSTANTIATE_TEST_SUITE_P(Edition, RoadByKeys, testing::ValuesIn(eachEdition()));

struct RoadInChina : Played {
    RoadInChina() : Played({.edition = Country::China, .entered = false}) {}
};

TEST_F(RoadInChina, OneTypesTheNameAfterAClickAnywhereInItsBoxAlsoOnTheDice) {
    agreeToTerms();
    tap("Image_start");
    waitFor("TextField_name");
    const auto& field = find<TextField>("TextField_name");
    const auto press = [](Key key) {
        if (TextReceiver* keys = Loop::current()->keyboard.receiver()) keys->pressed(key);
    };
    const Node& sign = find("Image_name_bg");
    const Rect box = sign.toWorld().apply(sign.area());
    for (const Vec2 edge : {Vec2{box.x + 5, box.y + 5}, {box.right() - 5, box.top() - 5}, {600, box.top() - 5}}) {
        tapAt(edge);
        ASSERT_TRUE(field.isTyping());
    }
    Loop::current()->keyboard.receiver()->composing("mao");
    tap("Image_name_bg_0");
    const std::string rolled = field.text();
    EXPECT_THAT(rolled, testing::Not(testing::AnyOf("", testing::HasSubstr("mao"))));
    press(Key::erase);
    EXPECT_LT(field.text().size(), rolled.size());
}

TEST_F(RoadTest, AGoodNameTakesItsTime) {
    agreeToTerms();
    tap("Image_start");
    waitFor("TextField_name");
    pass(5 * minute);
    nameRestaurant(restaurantName);
    waitFor("MainScene");
}

TEST_F(RoadTest, TheServerTappedLastComesFirstAndAClosedOneRefuses) {
    enter();
    startClient();
    waitFor("Image_start");
    tap("Button_change");
    EXPECT_EQ(findAll("ScrollView_select_server/Image_nearby").size(), 1u) << "where the restaurant is";
    tap(rowOf("겨울꼬리마을"));
    tap("Image_start");
    EXPECT_EQ(dialogs.back(), Language->updater.msg_server_stop);
    tap("Button_OK");

    tap("Button_change");
    tap(rowOf("긴꼬리마을"));
    tap("Image_start");
    waitFor("TextField_name");
    for (const char* next : {"Image_start", "Button_change"}) {
        startClient();
        waitFor("Image_start");
        tap("Button_YES");  // the notice that a crowded server shows first
        tap(next);
    }
    tap(*find("ScrollView_select_server/Image_nearby").parent());
    tap("Image_start");
    waitFor("MainScene");
    EXPECT_EQ(RoleData->player_info.name, restaurantName);
}

TEST_F(RoadTest, ASecondLoginSendsTheFirstBackToTheStart) {
    for (const bool asleep : {false, true}) {
        SCOPED_TRACE(asleep ? "which learns of it when it wakes" : "at once");
        enter();
        Player elsewhere(server);
        wire::CLogin login = sent<wire::CLogin>().back();
        login.set_user_id(RoleData->user_id);
        network.reachable = !asleep;
        pass(1);
        EXPECT_EQ(elsewhere.ask<wire::SLogin>(login).player_info().name(), restaurantName);
        network.reachable = true;
        tap("Button_OK");
        EXPECT_THAT(dialogs, testing::ElementsAre(error_message_string(wire::LOGGED_IN_ELSEWHERE)));
        dialogs.clear();
        waitFor("Image_start");
        EXPECT_FALSE(RoleData->has_login);
    }
}

}  // namespace
