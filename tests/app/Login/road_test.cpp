// The way from the first start to the main screen, as a player goes it.
#include "Played.h"
#include "app/DataCenter/CTTileData.h"
#include "app/net/NetEngine.h"
#include "engine/files/Settings.h"

namespace {

struct EditionRoad : Played, testing::WithParamInterface<Country> {
    EditionRoad() : Played({.edition = GetParam(), .tutorial = true}) {}
};

TEST_P(EditionRoad, FromAnEmptyFolderToTheMainScreenAndBackWithOneTap) {
    EXPECT_FALSE(CTTileData->Prop_info.empty());
    startClient();
    tap("Image_start");
    waitFor("MainScene");
    EXPECT_EQ(RoleData->player_info.name, restaurantName);
}
INSTANTIATE_TEST_SUITE_P(Edition, EditionRoad, testing::Values(Country::Korea, Country::Japan, Country::China));

struct RoadTest : Played {
    RoadTest() : Played({.entered = false}) {}
};

TEST_F(RoadTest, EveryFailureLeavesAWayOn) {
    server.stop();
    agreeToTerms();
    waitFor("Button_OK");  // says that there is no connection
    server.restart();
    tap("Button_OK");

    // The list is there, the server is gone.
    waitFor("Image_start");
    server.stop();
    tap("Image_start");
    tap("Button_OK");  // says that the server does not answer
    EXPECT_TRUE(playUntil([&] { return canTap("Image_start"); }));
}

TEST_F(RoadTest, ARefusedNameMayBeChanged) {
    join("옆집");
    agreeToTerms();
    tap("Image_start");
    // Letters that a name has no use for are refused at once, the rest is for the server to say.
    for (const char* name : {"", "★", "옆집"}) {
        SCOPED_TRACE(name);
        nameRestaurant(name);
        tap("Button_OK");
    }
    nameRestaurant("아주아주긴이름의가게");
    waitFor("MainScene");
    EXPECT_EQ(RoleData->player_info.name, "아주아주긴이름의");
}

TEST_F(RoadTest, AServerInMaintenanceIsNotEntered) {
    agreeToTerms();
    tap("Button_change");
    tap("ScrollView_select_server/Image_bg");  // the highest number stands first
    EXPECT_FALSE(shows("ScrollView_select_server"));
    tap("Image_start");
    tap("Button_OK");
    EXPECT_EQ(engine::settings.getInteger("last_server"), 4);
    EXPECT_FALSE(NetEngine->isNetConnected());
    EXPECT_TRUE(shows("Image_start"));
}

TEST_F(RoadTest, ASecondLoginSendsTheFirstBackToTheStart) {
    enter();
    Player elsewhere(server);
    wire::CLogin login = sent<wire::CLogin>().back();
    login.set_user_id(RoleData->user_id);
    EXPECT_EQ(elsewhere.ask<wire::SLogin>(login).player_info().name(), restaurantName);
    tap("Button_OK");
    waitFor("Image_start");
    EXPECT_FALSE(RoleData->has_login);
}

}  // namespace
