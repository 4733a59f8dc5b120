// Whatever a player does, he finds his restaurant again. Tests each key that server/players.h describes, in each
// edition that has it, with and without a restart of client and server in between.
#include <cstdlib>
#include <fstream>

#include "Editions.h"
#include "FullDisk.h"
#include "Shopping.h"
#include "app/DataCenter/DyHeadIcon.h"
#include "app/net/NetEngine.h"
#include "app/texts/KoreaTexts.h"
#include "app/texts/LoginTexts.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/net/Http.h"
#include "engine/scene/Loop.h"
#include "login.pb.h"
#include "server/payments.h"
#include "server/world.h"

using namespace engine;

namespace {

enum class Between { nothing, restart };

class Identity : public Shopping, public testing::WithParamInterface<std::tuple<Country, Between>> {
protected:
    Identity() : Shopping({.edition = std::get<Country>(GetParam())}) {}

    void between() {
        if (!restarts()) return;
        endClient();
        server.restart();
        startClient();
    }

    // Enters the game from the launch scene, and returns whose restaurant opens. A new restaurant gets the name of the
    // device.
    std::string whoEnters() {
        enter(atHand);
        return RoleData->player_info.name;
    }

    // Puts the current device aside and takes up another one. It is new if the test hasn't used it yet.
    void takeUp(const std::string& device) {
        endClient();
        for (const char* file : {"settings.json", "settings.json.last"}) {
            const std::string path = files.writablePath() + file;
            devices[atHand][file] = files.readIfThere(path);
            files.remove(path);
            if (const auto kept = devices[device][file]) files.write(path, *kept);
        }
        atHand = device;
        startClient();
    }

    // While this exists, the settings can't be saved.
    struct FullDisk {
        FullDisk() { files.write(place + "/taken", ""); }
        ~FullDisk() { files.removeFolder(place); }
        const std::string place = files.writablePath() + "settings.json.new";
    };

    void confirm() {
        tap("Button_OK");
        waitUntilGone("Button_OK");
    }

    void choose(const char* otherServer) {
        tap("Button_change");
        tap(within(rowWith("ScrollView_select_server", translated(otherServer)), "Image_bg"));
    }

    // The oldest server is the last in the list.
    void goHome() {
        waitFor("Image_start");
        pass(2);
        if (shows("Text_content")) tap("Button_YES");  // the news of the day
        tap("Button_change");
        pass(0.5);
        tap(within(*rowsOf("ScrollView_select_server").back(), "Image_bg"));
    }

    // ---- transfers ----
    std::string transferCode() {
        NetEngine->sendMessage(wire::CGetInheritCode());
        settle();
        const std::string told = dialogs.back();
        confirm();
        return told.substr(told.size() - 12);
    }
    void typeCode(const std::string& code) {
        waitFor("Image_start");
        tap("Button_uniqueskill");
        type("TextField_accountInput", code);
        tap("Button_sure");
        pass(1);
    }

    bool restarts() const { return std::get<Between>(GetParam()) == Between::restart; }
    Country edition() const { return std::get<Country>(GetParam()); }

private:
    std::map<std::string, std::map<std::string, std::optional<std::string>>> devices;
    std::string atHand = restaurantName;
};

struct Transfer : Identity {};
struct Binding : Identity {};

TEST_P(Identity, SurvivesALookAtAnotherServer) {
    for (const bool knownByTheDeviceAlone : {false, true}) {
        SCOPED_TRACE(knownByTheDeviceAlone ? "known by the device alone" : "known by an id");
        startClient();
        if (knownByTheDeviceAlone) settings.remove("user_id");
        waitFor("Image_start");
        choose("긴꼬리마을");
        tap("Image_start");
        waitFor("TextField_name");
        tap("Button_guanbi");
        between();
        goHome();
        EXPECT_EQ(whoEnters(), restaurantName);
    }
}

TEST_P(Identity, SurvivesAChangeOfTheEdition) {
    for (const Edition& other : editions) {
        SCOPED_TRACE(other.name);
        setenv("QV_COUNTRY", other.name.data(), 1);
        if (restarts()) server.restart();
        startClient();
        for (const char* terms : {"AgreeKey1", "AgreeKey2", "AgreeTerms"}) settings.set(terms, true);
        EXPECT_EQ(whoEnters(), restaurantName);
    }
    setenv("QV_COUNTRY", editionOf(edition()).name.data(), 1);
}

TEST_P(Identity, BeginsWhileTheDiskIsFull) {
    takeUp("새가게");
    {
        const FullDisk disk;
        agreeToTerms();
        confirm();
        EXPECT_EQ(dialogs.back(), Language->loginui.key_not_kept);
        EXPECT_EQ(whoEnters(), "새가게");
    }
    pass(10);
    between();
    if (!restarts()) startClient();
    EXPECT_EQ(whoEnters(), "새가게");
}

TEST_P(Transfer, MovesByACode) {
    takeUp("옛기기");
    whoEnters();
    const std::string code = transferCode(), bought = RoleData->user_id;
    const int server_id = RoleData->server_id;

    // The transfer fails at first, so each device keeps its own restaurant.
    takeUp("새기기");
    {
        const FullDisk disk;
        confirm();
        typeCode(code);
        confirm();
        EXPECT_EQ(dialogs.back(), Language->loginui.inherit_no_room);
    }
    tap("Button_cancel");
    waitUntilGone("Button_cancel");
    EXPECT_EQ(whoEnters(), "새기기");
    startClient();
    waitFor("Image_start");
    const auto line = std::exchange(http.standIn, [this](const auto& url, const auto& form) {
        server.answer(url, form);
        return HttpReply{.statusText = "cut"};
    });
    typeCode(code);
    http.standIn = line;
    confirm();
    EXPECT_EQ(dialogs.back(), Language->loginui.inherit_error_server);
    tap("Button_cancel");
    waitUntilGone("Button_cancel");
    between();
    EXPECT_EQ(whoEnters(), "새기기");
    const std::string boughtHere = RoleData->user_id;
    const Order repeated{server_id, boughtHere, "repeated by the store", 1};
    EXPECT_TRUE(bookOrder(server.world(), repeated)->booked);
    takeUp("옛기기");
    EXPECT_EQ(whoEnters(), "옛기기");

    takeUp("셋째기기");
    std::optional<::FullDisk> full(std::in_place, 20'000);  // stops only the server: the client's files are smaller
    typeCode(code);
    confirm();
    EXPECT_EQ(dialogs.back(), Language->loginui.inherit_error_server) << "and not that the code is wrong";
    full.reset();

    // The code is accepted however the keyboard writes it.
    takeUp("새기기");
    typeCode("Ｃｏｄｅ　");
    confirm();
    EXPECT_EQ(dialogs.back(), Language->loginui.inherit_fail);
    std::string capitals = " ";
    for (const char letter : code) capitals += static_cast<char>(std::toupper(letter));
    type("TextField_accountInput", capitals);
    Loop::current()->keyboard.pressed(Key::enter);
    tap("Button_YES");
    EXPECT_EQ(dialogs.back(), Language->loginui.inherit_instead("새기기"));
    waitFor("Button_OK");
    EXPECT_EQ(dialogs.back(), Language->loginui.inherit_success);
    endClient();
    takeUp("옛기기");
    EXPECT_EQ(whoEnters(), "옛기기") << "until the new device has come in";
    takeUp("새기기");
    between();
    EXPECT_EQ(whoEnters(), "옛기기");
    const auto before = owned(PROP_PINK_DIAMOND_ID);
    EXPECT_TRUE(bookOrder(server.world(), repeated)->booked);
    settle();
    EXPECT_EQ(owned(PROP_PINK_DIAMOND_ID), before) << "the restaurant that gave way has had it";
    for (const std::string& buyer : {bought, boughtHere}) {
        const auto diamonds = owned(PROP_PINK_DIAMOND_ID);
        EXPECT_TRUE(bookOrder(server.world(), {server_id, buyer, "from " + buyer, 1})->booked);
        settle();
        EXPECT_EQ(owned(PROP_PINK_DIAMOND_ID), diamonds + 150) << "ordered before, it finds the player here";
    }

    takeUp("옛기기");
    waitFor("Image_start");
    tap("Image_start");
    confirm();
    EXPECT_EQ(dialogs.back(), Language->loginui.inherit_moved_away);
    EXPECT_TRUE(shows("TextField_name"));
    startClient();
    typeCode(code);
    confirm();
    EXPECT_EQ(dialogs.back(), Language->loginui.inherit_fail) << "the code has done its work";
}

TEST_P(Transfer, TakesACodeFromAnotherServer) {
    const auto waitForStart = [this] {
        waitFor("Image_start");
        if (!shows("Button_YES")) return;  // the notice, which a crowded server shows first
        tap("Button_YES");
        waitUntilGone("Button_YES");
    };
    takeUp("먼가게");
    waitForStart();
    choose("긴꼬리마을");
    whoEnters();
    const std::string code = transferCode();
    takeUp("내가게");
    whoEnters();
    startClient();
    typeCode(code);
    confirm();
    EXPECT_EQ(dialogs.back(), Language->loginui.inherit_success) << "nothing gives way";
    waitForStart();
    between();
    waitForStart();
    EXPECT_EQ(whoEnters(), "먼가게");
    startClient();
    waitForStart();
    choose("솜꼬리마을");
    tap("Image_start");
    waitFor("TextField_name");
    tap("Button_guanbi");
    tap("Button_change");
    tap(within(*rowsOf("ScrollView_select_server").back(), "Image_bg"));
    EXPECT_EQ(whoEnters(), "내가게");
    startClient();
    waitForStart();
    choose("긴꼬리마을");
    EXPECT_EQ(whoEnters(), "먼가게");
}

// Once the player has logged in at the store, the phone reports that account, even if the binding has failed.
TEST_P(Binding, StaysWithTheStoresAccount) {
    const auto startPhone = [this] {
        startClient();
        usePhone();
    };
    const auto bindTo = [this](const std::string& user) {
        tap("Button_set");
        tap("Button_setaccount");
        tap("Button_google");
        network.holdsRequests = user == "mong";  // the connection drops
        storeLogsIn(PlatformLogin::korea_google, user);
    };
    server.happen(join("나비네").id, [](Visit& visit) {
        visit.game.players.open({1, PlatformLogin::korea_google, "nabi", ""}, visit.player_id);
    });
    takeUp("폰가게");
    usePhone();
    EXPECT_EQ(whoEnters(), "폰가게");
    const std::string guest = settings.getText("user_id");

    tap("Button_set");
    tap("Button_setaccount");
    {
        const FullDisk disk;
        tap("Button_google");
        EXPECT_EQ(dialogs.back(), Language->KOREAUI.bind_no_room) << "who is killed now would wake up elsewhere";
        confirm();
    }
    startPhone();
    EXPECT_EQ(whoEnters(), "폰가게");
    bindTo("nabi");
    tap("Button_NO");  // keeps the present restaurant
    EXPECT_EQ(dialogs.back(), Language->KOREAUI.bound_elsewhere);
    EXPECT_EQ(settings.getText("user_id"), guest);
    between();
    startPhone();
    network.requests.clear();
    EXPECT_EQ(whoEnters(), "폰가게");
    EXPECT_TRUE(sent<wire::CGuestBind>().empty()) << "it has been said once";
    bindTo("nabi");
    tap("Button_YES");
    ASSERT_TRUE(playUntil([] { return !SDKCenter->bridge; }));
    usePhone();
    EXPECT_EQ(whoEnters(), "나비네");

    storeAccount = {};  // logged out at the store
    startPhone();
    EXPECT_EQ(whoEnters(), "폰가게");
    bindTo("mong");
    pass(2);
    if (restarts()) {
        server.restart();
        startPhone();
    }
    network.holdsRequests = false;
    if (restarts()) {
        EXPECT_EQ(whoEnters(), "폰가게") << "as the guest, who asks again";
    }
    ASSERT_TRUE(playUntil([] { return settings.getText("user_id").empty(); }));
    EXPECT_EQ(DyHeadIcon->isTourists(SDKCenter->login), GOOGLE_TYPE);
    storeLogsIn(PlatformLogin::korea_google, "mong");
    storeAccount["accessToken"] = "another key";
    startPhone();
    EXPECT_EQ(whoEnters(), "폰가게") << "with a new token";
    EXPECT_EQ(sent<wire::CLogin>().back().user_id(), "mong");
}

const auto eitherWay = testing::Values(Between::nothing, Between::restart);
INSTANTIATE_TEST_SUITE_P(Edition, Identity, testing::Combine(testing::ValuesIn(eachEdition()), eitherWay));
INSTANTIATE_TEST_SUITE_P(Edition, Transfer,
                         testing::Combine(testing::ValuesIn(editionsWhere(&Edition::transfersByCode)), eitherWay));
INSTANTIATE_TEST_SUITE_P(Edition, Binding,
                         testing::Combine(testing::ValuesIn(editionsWhere(&Edition::bindsAccounts)), eitherWay));

}  // namespace
