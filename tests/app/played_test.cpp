// The driver and the played fixture themselves: tests that rely on them are only as sharp as they are.
#include "Played.h"

#include "app/Define.h"
#include "app/ScreenLayer.h"
#include "app/net/NetEngine.h"
#include "app/public/ServerTime.h"
#include "engine/scene/Loop.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "player.pb.h"
#include "server/save.pb.h"

using namespace engine;
using testing::HasSubstr;
using testing::SizeIs;
using testing::ThrowsMessage;

namespace {

struct DriverTest : testing::Test, Driver {
    DriverTest() {
        loop.enterScene(make<Node>());
        auto list = make<ScrollView>();
        list->setName("List");
        list->setSize({300, 300});
        list->setInnerSize({300, 3000});
        loop.scene()->addChild(list);
        for (int number = 0; number < 30; ++number) {
            auto row = make<Node>();
            row->setPosition(150, 2950 - 100 * number);
            auto label = make<Label>(formatted("row {}.", number));
            label->setName("Text");
            onTap(*label, [this, number] { tapped.push_back(number); });
            row->addChild(label);
            list->addChild(row);
        }
        list->jumpTo(ScrollView::End::top);
    }

    Loop loop;
    std::vector<int> tapped;
};

TEST_F(DriverTest, ARowIsScrolledToAndANameMeansTheFirstInView) {
    tap("List/Text");
    tap(within(rowWith("List", "row 17."), "Text"));
    tap(*findAll("Text").back());
    EXPECT_EQ(tapped, (std::vector{0, 17, 29}));
    EXPECT_THAT(rowsOf("List"), SizeIs(3));
    drag("List", {0, -200});
    pass(2);
    EXPECT_EQ(text("Text"), "row 25.");
}

TEST_F(DriverTest, WhatAPlayerCouldNotTapEndsTheTest) {
    EXPECT_THAT([&] { tap("Txet"); }, ThrowsMessage<std::runtime_error>(HasSubstr("Txet is not shown")));
    EXPECT_THAT([&] { rowWith("List", "row 30."); }, ThrowsMessage<std::runtime_error>(HasSubstr("has no row")));
    const auto popup = make<ScreenLayer>();
    popup->setName("Popup");
    loop.scene()->addChild(popup);
    EXPECT_THAT([&] { tap("Text"); }, ThrowsMessage<std::runtime_error>(HasSubstr("is covered by Popup")));
    EXPECT_THAT(tapped, SizeIs(0));
}

TEST_F(Played, ClientAndServerShareThePlayerAndTheClock) {
    EXPECT_TRUE(RoleData->player_info.hasFinishedGuide());
    const auto diamonds = record().info().pink_diamond();
    give(PROP_PINK_DIAMOND_ID, 70);
    EXPECT_EQ(RoleData->player_info.pink_diamond, diamonds + 70);
    deviceAhead = -8 * 3600;
    EXPECT_NEAR(ServerTime->getTime(), server.now(), 1) << "whoever sets his device's clock shifts nothing";
    deviceAhead = 0;

    jumpTo({.year = 2028, .month = 2, .day = 29, .hour = 23});
    settle();
    EXPECT_NEAR(ServerTime->getTime(), server.now(), 1);  // the time was sent at the login, and took a moment to arrive
    EXPECT_EQ(ServerTime->formatDateTo_YYYY_MM_DD_HH_MM(ServerTime->getDate()), "2028.02.29-23:00");

    EXPECT_NE(RoleData->data_md5, "");
    EXPECT_EQ(RoleData->data_md5, RoleData->sdata_md5);

    server.restart();
    editRecord([](save::Player& player) { player.mutable_info()->set_level(12); });
    EXPECT_EQ(RoleData->player_info.level, 12);
    EXPECT_EQ(RoleData->player_info.pink_diamond, diamonds + 70);
    EXPECT_NE(join("옆집").id, playerId());
}

TEST_F(Played, AReplyThatIsLostWithTheConnectionComesOnce) {
    const auto diamonds = RoleData->player_info.blue_diamond;
    network.holdsReplies = true;
    setenv("QV_COUNTRY", "Japan", 1);  // in this edition the server pays for help that was read
    wire::CGetHelpReward help;
    help.set_help_id(1);
    NetEngine->sendMessage(help);
    pass(1);
    EXPECT_EQ(RoleData->player_info.blue_diamond, diamonds);
    EXPECT_EQ(record().info().blue_diamond(), diamonds + 10);

    cutConnection();
    network.holdsReplies = false;
    settle();
    EXPECT_EQ(RoleData->player_info.blue_diamond, diamonds + 10);
    EXPECT_THAT(sent<wire::CGetHelpReward>(), SizeIs(1));
    EXPECT_THAT(sent<wire::CReconnect>(), SizeIs(1));
}

TEST_F(Played, WhatAnOlderServerDoesNotKnowIsSaidToItOnce) {
    NetEngine->sendMessage(wire::SFirstPack());  // stands for a new request, which an older server doesn't know
    pass(minute);
    EXPECT_THAT(sent<wire::CReconnect>(), SizeIs(1));
    EXPECT_TRUE(NetEngine->isNetConnected());
}

}  // namespace
