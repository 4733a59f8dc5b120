// Logging in, what the server tells a player then, and what it keeps.
#include <gmock/gmock.h>

#include <bit>

#include "EarlierProgram.h"
#include "Player.h"
#include "app/Login/DeviceCode.h"
#include "engine/files/Settings.h"
#include "error_message.pb.h"
#include "menu.pb.h"
#include "mission.pb.h"
#include "pet.pb.h"
#include "player.pb.h"
#include "rules/GuestKey.h"
#include "rules/Ids.h"
#include "scene.pb.h"
#include "server/LocalServer.h"
#include "server/transfer.h"
#include "server/world.h"

using namespace testing;

namespace {

using Messages = std::vector<std::unique_ptr<google::protobuf::Message>>;

std::vector<std::string> names(const Messages& messages) {
    std::vector<std::string> names;
    for (const auto& message : messages) names.push_back(message->GetDescriptor()->name());
    return names;
}

template <class Message>
const Message& only(const Messages& messages) {
    for (const auto& message : messages) {
        if (const auto* found = dynamic_cast<const Message*>(message.get())) return *found;
    }
    throw std::runtime_error("no " + Message::descriptor()->name());
}

// Sends everything that a client asks for right after its login, all at once. Returns the replies.
Messages ask(Player& player) {
    const auto send = [&player](const char* name, const char* field = nullptr, int value = 0) {
        wire::game_cmd::Id number{};
        wire::game_cmd::Id_Parse(name, &number);
        const auto request = wire::newMessage(number);
        if (field) {
            request->GetReflection()->SetInt32(request.get(), request->GetDescriptor()->FindFieldByName(field), value);
        }
        player.send(*request);
    };
    for (const char* name : {"CFirstPack",
                             "CGetLoginWorldMessage",
                             "CGetLoginGuildMessage",
                             "CGetAllFriendMessage",
                             "CChatData",
                             "CPayData",
                             "CMailList",
                             "CActiveList",
                             "CGetShopOddsInfo",
                             "CGetDealerItemInfo",
                             "CGetSiginInfo",
                             "CGetSignInfo2",
                             "CGetMallInfo",
                             "CGetADInfo",
                             "CGetAllHeads",
                             "CGetFriendInfo",
                             "CGetRecommendFriends",
                             "CGetThemeLeagueInfo",
                             "CGetResidentPayInfo",
                             "CGetUUIDPayInfo"}) {
        send(name);
    }
    for (int mission_class = 1; mission_class <= 7; ++mission_class)
        send("CGetMission", "mission_class", mission_class);
    for (int shop_id = 1; shop_id <= 5; ++shop_id) send("CGetShopData", "shop_id", shop_id);
    for (const char* name : {"CGetAllAdorn", "CGetAllMenu", "CGetAllProp", "CGetAllPets", "CGetTeam", "CGetAllMainMenu",
                             "CSetBusiness", "CGetMainSceneInfo", "CGetSelfDan"}) {
        send(name);
    }

    Messages replies;
    do {
        const auto frame = player.receive();
        replies.push_back(wire::newMessage(frame.number));
        replies.back()->ParseFromString(frame.body);
    } while (replies.back()->GetDescriptor()->name() != "SGetSelfDan");
    return replies;
}

class LoginTest : public Test {
protected:
    void store(const std::string& statement, const Database::Row& values = {}) {
        auto& database = server.world().database;
        database.transaction([&] { database.run(statement, values); });
    }

    SteppedServer server;
};

TEST_F(LoginTest, ANewPlayerBeginsWithARestaurantThatCanOpen) {
    Player player(server);
    const auto login = player.login("user", "멍멍이");
    ASSERT_EQ(login.ret(), wire::SUCCESS);
    EXPECT_EQ(login.table_md5(), server.world().tables.digest);
    EXPECT_EQ(login.player_info().name(), "멍멍이");
    EXPECT_EQ(login.player_info().gold(), server.world().tables.constant("player_init_gold_coin"));
    EXPECT_EQ(login.player_info().blue_diamond(), 188);

    const auto replies = ask(player);
    EXPECT_THAT(names(replies),
                ElementsAre("SFirstPack", "SChatData", "SPayData", "SMailList", "SActiveList", "SGetShopOddsInfo",
                            "SGetDealerItemInfo", "SGetSiginInfo", "SGetSignInfo2", "SGetMallInfo", "SGetADInfo",
                            "SGetAllHeads", "SGetFriendInfo", "SGetRecommendFriends", "SGetThemeLeagueInfo",
                            "SGetResidentPayInfo", "SGetUUIDPayInfo", "SGetMission", "SGetMission", "SGetMission",
                            "SGetMission", "SGetMission", "SGetMission", "SGetMission", "SGetShopData", "SGetShopData",
                            "SGetShopData", "SGetShopData", "SGetShopData", "SGetAllAdorn", "SGetAllMenu",
                            "SGetAllProp", "SGetAllPets", "SGetTeam", "SGetAllMainMenu", "SSetBusiness",
                            "SGetMainSceneInfo", "SChnageCustome", "SGetSelfDan"));

    // The tutorial claims the first of the main missions.
    const auto& missions = only<wire::SGetMission>(replies);
    ASSERT_EQ(missions.mission_datas_size(), 1);
    EXPECT_EQ(missions.mission_datas(0).mission_id(), 10001);
    EXPECT_TRUE(missions.mission_datas(0).is_finsh() && !missions.mission_datas(0).is_get());

    const auto& recipes = only<wire::SGetAllMenu>(replies);
    ASSERT_EQ(recipes.menu_datas_size(), 2);
    EXPECT_EQ(recipes.menu_datas(0).menu_id(), 20002);
    EXPECT_EQ(recipes.menu_datas(0).food_datas(0).score(), 552);
    std::set<int> materials;
    for (const auto& material : recipes.material_datas()) materials.insert(material.material_id());
    EXPECT_THAT(materials, IsSupersetOf({800031, 800201, 850011, 850021, 850041, 850071}));

    const auto& team = only<wire::SGetTeam>(replies);
    ASSERT_EQ(team.pet_jobs_size(), 10);
    for (int slot = 0; slot < 10; ++slot) {
        EXPECT_EQ(team.pet_jobs(slot).job(), slot < 3 ? slot + 1 : 0);
        EXPECT_EQ(team.pet_jobs(slot).has_job(), slot < 3);
    }
    for (const auto& pet : only<wire::SGetAllPets>(replies).pet_datas()) {
        EXPECT_EQ(pet.own_id(), login.player_info().player_id());
    }

    const auto& scene = only<wire::SGetMainSceneInfo>(replies);
    EXPECT_EQ(scene.width(), 8);
    std::map<int, int> pieces;
    for (const auto& piece : scene.cell_datas()) {
        ++pieces[piece.config_id()];
        EXPECT_TRUE(piece.has_m() && piece.has_n() && piece.state() == 1);
    }
    EXPECT_THAT(pieces, ElementsAre(Pair(1010101, 36), Pair(1010201, 4), Pair(1010301, 1), Pair(1010401, 1),
                                    Pair(1010501, 12), Pair(1010601, 4), Pair(1010703, 1), Pair(1010801, 1)));
}

TEST_F(LoginTest, APlayerFindsEverythingAgain) {
    int player_id = 0;
    std::int64_t gold = 0;
    {
        Player player(server);
        player_id = player.login("user", "냥이").player_info().player_id();
        wire::CSetGuide guide;
        guide.set_guide(1000);
        player.send(guide);
        gold = player.next<wire::SPropChange>().prop_data().num();
        player.next<wire::SSetGuide>();
        guide.set_guide(7);  // an earlier step that arrives late
        player.ask<wire::SSetGuide>(guide);
    }
    server.restart();

    Player player(server);
    const auto login = player.login("user");
    EXPECT_EQ(login.player_info().player_id(), player_id);
    EXPECT_EQ(login.player_info().guide(), 1000);
    EXPECT_EQ(login.player_info().gold(), gold);
    EXPECT_EQ(only<wire::SGetMainSceneInfo>(ask(player)).cell_datas_size(), 60);

    // Another platform's user of the same name is somebody else.
    wire::CLogin other;
    other.set_user_id("user");
    other.set_server_id(1);
    other.set_platform(89);
    other.set_token("a token");
    EXPECT_EQ(Player(server).ask<wire::SLogin>(other).ret(), wire::CREATE_PLAYER);
}

TEST_F(LoginTest, AGuestIsKnownByItsDevice) {
    wire::CLogin guest;
    guest.set_machine_info("phone");
    wire::CCreatePlayer creation;
    creation.set_name("손님");
    int player_id = 0;
    {
        Player player(server);
        EXPECT_THAT(player.ask<wire::SLogin>(guest).user_id(), SizeIs(Gt(20u)));
        player_id = player.ask<wire::SLogin>(creation).player_info().player_id();
        EXPECT_EQ(player.ask<wire::SLogin>(creation).ret(), wire::PLAYER_EXISTS);
    }
    EXPECT_EQ(Player(server).ask<wire::SLogin>(guest).player_info().player_id(), player_id);
    guest.set_machine_info("tablet");
    EXPECT_EQ(Player(server).ask<wire::SLogin>(guest).ret(), wire::CREATE_PLAYER);
}

// A guest who has visited another server goes on under the id from there, and must still find his restaurants at home.
TEST_F(LoginTest, RestaurantsAreFoundAfterAVisitToAnotherServer) {
    const auto logIn = [&](Player& player, const std::string& device, int server_id, const std::string& user_id,
                           const std::string& newName = "") {
        wire::CLogin login;
        login.set_machine_info(device);
        login.set_server_id(server_id);
        login.set_user_id(user_id);
        login.set_token("a token");
        const auto reply = player.ask<wire::SLogin>(login);
        if (newName.empty()) return reply;
        wire::CCreatePlayer creation;
        creation.set_name(newName);
        return player.ask<wire::SLogin>(creation);
    };
    const auto visit = [&](const std::string& device, int server_id, const std::string& user_id) {
        Player player(server);
        return logIn(player, device, server_id, user_id);
    };
    Player old(server), fresh(server), second(server), early(server);
    logIn(old, "old", 1, "", "Old");
    logIn(fresh, "new", 1, "", "New");
    logIn(second, "new", 2, "", "Second");
    logIn(early, "early", 1, "", "Early");

    const auto moved =
        moveRestaurant(server.world(), old.ask<wire::SGetInheritCode>(wire::CGetInheritCode()).inherit_code(), "new");
    ASSERT_TRUE(moved);
    EXPECT_EQ(visit("new", 1, visit("new", 2, moved->user_id).user_id()).player_info().name(), "Old");

    store("UPDATE accounts SET machine_info = ? WHERE machine_info = 'early'", {std::string(GuestKey::common)});
    const std::string heir = std::string(GuestKey::heirMark) + "early";
    EXPECT_EQ(visit(heir, 1, visit(heir, 3, "").user_id()).player_info().name(), "Early");

    wire::CGuestBind bind;
    bind.set_user_id("store");
    bind.set_token("a token");
    Player owner(server);
    logIn(owner, "new", 1, "");
    EXPECT_EQ(owner.ask<wire::SGuestBind>(bind).ret(), wire::SUCCESS);
    bind.set_token("the next start's token");
    EXPECT_EQ(owner.ask<wire::SGuestBind>(bind).ret(), wire::SUCCESS) << "asked again, since the answer was lost";
    EXPECT_EQ(visit("new", 1, "store").player_info().name(), "Old");
    EXPECT_EQ(visit("new", 2, "store").player_info().name(), "Second") << "the guest's other restaurant";
}

// If a redeemed code didn't end, somebody could redeem it and wait until the owner has forgotten it.
TEST_F(LoginTest, ACodeThatWasRedeemedEndsWithItsDay) {
    const auto logIn = [this](const std::string& device, const std::string& user_id = "") {
        wire::CLogin login;
        login.set_machine_info(device);
        login.set_user_id(user_id);
        auto player = std::make_unique<Player>(server);
        const auto reply = player->ask<wire::SLogin>(login);
        return std::pair(std::move(player), reply.ret());
    };
    const auto codeOf = [](Player& owner) {
        return owner.ask<wire::SGetInheritCode>(wire::CGetInheritCode()).inherit_code();
    };
    auto [owner, ret] = logIn("old");
    wire::CCreatePlayer creation;
    creation.set_name("보리");
    EXPECT_EQ(owner->ask<wire::SLogin>(creation).ret(), wire::SUCCESS);
    for (const bool asksAgain : {false, true}) {
        const auto redeemed = moveRestaurant(server.world(), codeOf(*owner), "new");
        server.advance(secondsADay);
        if (asksAgain) codeOf(*owner);
        EXPECT_EQ(logIn("new", redeemed->user_id).second, wire::CREATE_PLAYER);
        std::tie(owner, ret) = logIn("old");
        EXPECT_EQ(ret, wire::SUCCESS);
    }
    EXPECT_EQ(moveRestaurant(server.world(), codeOf(*owner), std::string(GuestKey::common))->user_id, "");
    const auto redeemed = moveRestaurant(server.world(), codeOf(*owner), "new");
    EXPECT_EQ(logIn("new", redeemed->user_id).second, wire::SUCCESS);
    EXPECT_EQ(logIn("old").second, wire::CREATE_PLAYER);
}

TEST_F(LoginTest, TheKeyCommonToEarlyBuildsOpensNothingAndIsHandedOnOnce) {
    const auto logIn = [&](const std::string& key, const std::string& newName = "") {
        Player player(server);
        wire::CLogin guest;
        guest.set_machine_info(key);
        const auto reply = player.ask<wire::SLogin>(guest);
        wire::CCreatePlayer creation;
        creation.set_name(newName);
        return newName.empty() ? reply : player.ask<wire::SLogin>(creation);
    };
    const std::string common(GuestKey::common);
    const auto installation = [](const std::string& kept) {
        engine::settings = engine::Settings();
        engine::settings.set("machine_info", kept);
        const std::string code = deviceCode();
        EXPECT_EQ(deviceCode(), code);
        engine::settings = engine::Settings();
        return code;
    };
    const int early = logIn("early", "Early").player_info().player_id();
    store("UPDATE accounts SET machine_info = ? WHERE player_id = ?", {common, early});
    server.restart();

    EXPECT_EQ(logIn(common).ret(), wire::BAD_REQUEST);
    const std::string first = installation(""), second = installation("");
    logIn(first, "Bori");
    logIn(second, "Nuri");
    EXPECT_EQ(logIn(first).player_info().name(), "Bori") << "two fresh installations are two players";
    EXPECT_EQ(logIn(second).player_info().name(), "Nuri");

    const std::string heir = installation(common);
    EXPECT_EQ(logIn(heir).player_info().name(), "Early");
    EXPECT_EQ(logIn(installation(common)).ret(), wire::CREATE_PLAYER);
    EXPECT_EQ(logIn(heir).player_info().name(), "Early");

    // Two guests with the common key, whom only their ids tell apart.
    for (const std::string& device : {first, second})
        store("UPDATE accounts SET machine_info = ? WHERE machine_info = ?", {common, device});
    const auto updated = [&](const std::string& name) {
        wire::CLogin guest;
        guest.set_machine_info(installation(common));
        guest.set_user_id(std::get<std::string>(
            server.world()
                .database.run("SELECT user_id FROM accounts JOIN players ON id = player_id WHERE name = ?", {name})
                .at(0)[0]));
        EXPECT_EQ(Player(server).ask<wire::SLogin>(guest).player_info().name(), name);
        return guest.machine_info();
    };
    const std::string nuri = updated("Nuri");
    EXPECT_EQ(logIn(nuri).player_info().name(), "Nuri");
    const std::string bori = updated("Bori");
    EXPECT_EQ(logIn(bori).player_info().name(), "Bori");
}

TEST_F(LoginTest, AStoreAccountBelongsToTheTokenAndTheDeviceThatItCameWith) {
    const auto enter = [&](Player& player, const char* user_id, const char* token, const char* device = "",
                           int server_id = 1) {
        wire::CLogin login;
        login.set_machine_info(device);
        login.set_server_id(server_id);
        login.set_user_id(user_id);
        login.set_token(token);
        return player.ask<wire::SLogin>(login);
    };
    Player owner(server), tokenless(server), thief(server), guest(server), otherDevice(server);
    const auto create = [](Player& player, const char* name) {
        wire::CCreatePlayer creation;
        creation.set_name(name);
        return player.ask<wire::SLogin>(creation).ret();
    };
    const auto proofs = [this] { return server.world().database.run("SELECT 1 FROM proofs").size(); };
    EXPECT_EQ(enter(owner, "owner", "the owner's secret").ret(), wire::CREATE_PLAYER);
    EXPECT_EQ(enter(thief, "owner", "a guess", "", 2).ret(), wire::CREATE_PLAYER);
    EXPECT_EQ(proofs(), 0u) << "anybody can make up accounts";
    EXPECT_EQ(create(owner, "임자"), wire::SUCCESS);
    EXPECT_EQ(create(thief, "도둑"), wire::LOGIN_FAILED) << "it has found its owner meanwhile";
    EXPECT_EQ(enter(thief, "owner", "a guess").ret(), wire::LOGIN_FAILED);
    EXPECT_EQ(enter(thief, "tokenless", "").ret(), wire::LOGIN_FAILED);
    EXPECT_EQ(enter(tokenless, "tokenless", "", "the phone's secret").ret(), wire::CREATE_PLAYER);
    EXPECT_EQ(create(tokenless, "맨손"), wire::SUCCESS);
    EXPECT_EQ(enter(thief, "tokenless", "", "another phone").ret(), wire::LOGIN_FAILED);
    wire::CCreatePlayer creation;
    creation.set_name("도둑");
    thief.send(creation);
    EXPECT_TRUE(thief.isDisconnected());

    Player(server).login("taken", "이웃");
    const int player_id = guest.login("", "손님").player_info().player_id();
    const std::tuple<const char*, const char*, int> bindings[] = {
        {"owner", "a guess", wire::LOGIN_FAILED},
        {"new", "", wire::LOGIN_FAILED},
        {"guest-1", "any", wire::BAD_REQUEST},
        {"taken", "a token", wire::PLAYER_EXISTS},
        {"new", "the guest's secret", wire::SUCCESS},
        {"new", "the guest's secret", wire::SUCCESS},  // sent again, as after a lost answer
        {"second", "any", wire::PLAYER_EXISTS}};
    for (const auto& [user_id, token, code] : bindings) {
        wire::CGuestBind bind;
        bind.set_user_id(user_id);
        bind.set_token(token);
        EXPECT_EQ(guest.ask<wire::SGuestBind>(bind).ret(), code) << user_id << ", " << token;
    }
    EXPECT_EQ(enter(otherDevice, "new", "a guess").ret(), wire::LOGIN_FAILED);
    EXPECT_EQ(enter(otherDevice, "new", "the guest's secret", "the tablet's secret").player_info().player_id(),
              player_id);
    struct Try {
        const char *user_id, *token, *device;
        bool proven;
    };
    const auto tryAll = [&](const std::vector<Try>& tries) {
        for (const auto& [user_id, token, device, proven] : tries) {
            Player player(server);
            EXPECT_EQ(enter(player, user_id, token, device).ret() != wire::LOGIN_FAILED, proven)
                << user_id << ", " << token;
        }
    };
    server.restart();
    tryAll({{"new", "a new token", "the tablet's secret", true},
            {"new", "a new token", "", true},
            {"new", "a guess", "another phone", false}});
    // Stores the proofs as an earlier server did, with one digest for each account.
    keepAsBefore(
        server.world().settings.data, server.world().database,
        {"CREATE TABLE tokens (platform INTEGER, user_id TEXT, digest BLOB, PRIMARY KEY (platform, user_id))",
         "INSERT INTO tokens SELECT platform, user_id, token FROM proofs WHERE user_id = 'owner'", "DROP TABLE proofs",
         "ALTER TABLE accounts DROP COLUMN way", "ALTER TABLE calendar DROP COLUMN noted", "PRAGMA user_version = 3"});
    server.restart();
    tryAll({{"owner", "a guess", "the phone's secret", false},
            {"owner", "the owner's secret", "the phone's secret", true},
            {"owner", "a new token", "the phone's secret", true}});

    for (const auto& file : std::filesystem::directory_iterator(server.world().settings.data)) {
        std::ostringstream content;
        content << std::ifstream(file.path()).rdbuf();
        EXPECT_EQ(content.str().find("'s secret"), std::string::npos) << file;
    }
}

TEST_F(LoginTest, SixtyOpenARestaurantAtOnceAndThenOneAMinute) {
    const auto join = [this](int number) {
        const std::string name = std::to_string(number);
        return Player(server).login(name, name).ret();
    };
    int number = 0;
    while (number < 60) ASSERT_EQ(join(number++), wire::SUCCESS);
    for (const int wait : {0, 60, 60}) {
        server.advance(wait);
        if (wait) EXPECT_EQ(join(number++), wire::SUCCESS);
        EXPECT_EQ(join(number), wire::TOO_MANY_NEW);
        EXPECT_EQ(join(0), wire::SUCCESS) << "who has a restaurant never waits";
    }
    for (const std::int64_t wrong : {-1'000'000, 0}) {
        server.ahead = wrong;
        EXPECT_EQ(join(number++), wire::SUCCESS) << "the clock was set";
    }
}

TEST_F(LoginTest, NamesAreCheckedBeforeAndAtTheCreation) {
    Player owner(server);
    owner.login("owner", "단골집");
    Player player(server);
    player.login("user");
    const std::pair<const char*, int> cases[] = {
        {"", wire::NAME_MISSING},           {"  ", wire::NAME_REFUSED},
        {"a\nb", wire::NAME_REFUSED},       {"아홉글자짜리이름이", wire::NAME_TOO_LONG},
        {"단골집 ", wire::NAME_REFUSED},    {"단골\u200b집", wire::NAME_REFUSED},
        {"\u3164", wire::NAME_REFUSED},     {"단골집", wire::NAME_TAKEN},
        {"여덟글자짜리이름", wire::SUCCESS}};
    for (const auto& [name, code] : cases) {
        wire::CCheckName check;
        check.set_name(name);
        EXPECT_EQ(player.ask<wire::SCheckName>(check).ret(), code) << name;
        wire::CCreatePlayer creation;
        creation.set_name(name);
        EXPECT_EQ(player.ask<wire::SLogin>(creation).ret(), code) << name;
    }
}

TEST_F(LoginTest, ASecondLoginEndsTheFirst) {
    Player first(server), second(server);
    first.login("user", "멍멍이");
    EXPECT_EQ(second.login("user").ret(), wire::SUCCESS);
    EXPECT_EQ(first.next<wire::SKickOff>().reason(), 14);
    EXPECT_TRUE(first.isDisconnected());
    EXPECT_EQ(names(ask(second)).back(), "SGetSelfDan");
}

// The client repeats requests that got no answer. Nothing may happen twice, and no answer may be lost.
TEST_F(LoginTest, ASessionGoesOnAfterALostConnectionAndARestartOfTheServer) {
    const ServedEdition withHelp("Japan");
    wire::CGetHelpReward help;
    help.set_help_id(4);
    const auto request =
        net::encode({std::uint16_t(wire::numberOf(*help.GetDescriptor())), 1, help.SerializeAsString()});
    for (const bool restarts : {false, true}) {
        SCOPED_TRACE(restarts ? "restart" : "lost connection");
        wire::CReconnect back;
        {
            Player player(server);
            const auto login = player.login(restarts ? "second" : "first", restarts ? "야옹이" : "멍멍이");
            back.set_player_id(login.player_info().player_id());
            back.set_session(login.session());
            player.sendBytes(request);
            player.receive();  // the new total, sequence 1; the reply after it gets lost
        }
        if (restarts) server.restart();
        back.set_received(1);
        Player player(server);
        EXPECT_EQ(player.ask<wire::SReconnect>(back).received(), 1u);
        player.sendBytes(request);
        const auto missed = player.receive();
        EXPECT_EQ(missed.number, wire::game_cmd::SGetHelpReward);
        EXPECT_EQ(missed.sequence, 2u);
        player.sendBytes(net::encode({wire::game_cmd::CFirstPack, 2, ""}));
        EXPECT_EQ(player.receive().number, wire::game_cmd::SFirstPack);  // nothing came of the repeated request

        const std::string secret = back.session();
        back.set_session("guessed");
        EXPECT_EQ(Player(server).ask<wire::SReconnect>(back).ret(), wire::SESSION_EXPIRED);

        // After a power cut, the server may have lost a message that the client has received. Another message then has
        // its number.
        player.finish();
        server.restart();
        server.give(back.player_id(), PROP_GOLD_ID, 1);
        back.set_session(secret);
        back.set_received(4);
        EXPECT_EQ(Player(server).ask<wire::SReconnect>(back).ret(), wire::SESSION_EXPIRED);
        back.set_received(3);
        EXPECT_EQ(Player(server).ask<wire::SReconnect>(back).ret(), wire::SUCCESS);

        // The new server has other prices than the client shows.
        store("UPDATE sessions SET tables = 'older'");
        server.restart();
        EXPECT_EQ(Player(server).ask<wire::SReconnect>(back).ret(), wire::SESSION_EXPIRED);
    }
}

// Each help screen pays ten diamonds once. The server dies in the middle of it, again and again.
TEST(ServerProgram, NothingIsHalfStoredWhenItDies) {
    const ServedEdition withHelp("Japan");
    LocalServer server;
    for (int round = 1; round <= 6; ++round) {
        const std::string user = "user" + std::to_string(round);
        unsigned answered = 0;
        {
            Player player(server.port);
            player.login(user, user);
            wire::CGetHelpReward request;
            for (int screen = 0; screen < 12; ++screen) {
                request.set_help_id(1 << screen);
                player.send(request);
            }
            for (int reply = 0; reply < 2 * round - 1; ++reply) {
                answered |= unsigned(player.next<wire::SGetHelpReward>().help_id());
            }
            server.kill();
        }
        server.start();
        const auto info = Player(server.port).login(user).player_info();
        const auto rewarded = unsigned(info.help_reward());
        EXPECT_EQ(info.blue_diamond(), 188 + 10 * std::popcount(rewarded));
        EXPECT_EQ(rewarded & answered, answered);
    }
}

}  // namespace
