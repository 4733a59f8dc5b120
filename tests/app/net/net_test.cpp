#include <random>

#include "ClientTest.h"
#include "app/Define.h"
#include "app/events/LoginEvents.h"
#include "engine/files/Settings.h"
#include "mail.pb.h"
#include "player.pb.h"
#include "reward.pb.h"
#include "scene.pb.h"

using testing::ElementsAre;
using Wait = NetEngineModule::Wait;

namespace {

wire::SPropChange gold(int amount) {
    wire::SPropChange change;
    change.mutable_prop_data()->set_prop_id(PROP_GOLD_ID);
    change.mutable_prop_data()->set_num(amount);
    return change;
}

struct NetTest : ClientTest {
    NetTest() {
        NetEngine->onWait = [this](Wait wait) { waits.push_back(wait); };
    }
    std::vector<Wait> waits;
};

// The connection is cut at the k-th request, once before the server has it and once when only its answer is lost.
// Either way, by the end of the login every request was handled once, in order, and every answer has arrived.
TEST_F(NetTest, LoginSurvivesACutAtEveryStep) {
    logIn();
    pass(1);
    server.handled.clear();
    ModelsManager->requestInit();
    pass(1);
    const auto whole = server.handled;
    ASSERT_EQ(whole.size(), 40u);

    for (const bool answerLost : {false, true}) {
        for (std::size_t step = 0; step < whole.size(); ++step) {
            SCOPED_TRACE(testing::Message() << "request " << step << (answerLost ? ", answer lost" : ", lost"));
            server.handled.clear();
            bool cut = false;
            (answerLost ? server.afterHandling : server.beforeHandling) = [&](const net::Frame& frame) {
                if (!cut && frame.sequence && frame.number == whole[step].number) {
                    cut = true;
                    server.cut();
                }
            };
            ModelsManager->requestInit();
            pass(3);
            ASSERT_TRUE(cut);
            server.beforeHandling = server.afterHandling = nullptr;
            ASSERT_EQ(server.handled.size(), whole.size());
            for (std::size_t i = 0; i < whole.size(); ++i) EXPECT_EQ(server.handled[i].number, whole[i].number);
            EXPECT_TRUE(NetEngine->checkWaitingCount());
            EXPECT_TRUE(NetEngine->isNetConnected());
            EXPECT_EQ(waits.back(), Wait::none);
        }
    }
    EXPECT_TRUE(dialogs.empty());
}

TEST_F(NetTest, RequestsOfALostConnectionWaitForTheNextOne) {
    logIn();
    server.reachable = false;
    pass(1);
    EXPECT_TRUE(NetEngine->is_reconnecting);
    NetEngine->sendMessage(wire::CMailList());
    server.push(gold(70));
    pass(5);
    EXPECT_TRUE(sent<wire::CMailList>().empty());
    EXPECT_FALSE(NetEngine->checkWaitingCount());

    server.reachable = true;
    pass(10);
    EXPECT_EQ(sent<wire::CMailList>().size(), 1u);
    EXPECT_TRUE(NetEngine->checkWaitingCount());
    EXPECT_EQ(RoleData->player_info.gold, 70) << "what the server said meanwhile is not lost";
}

// The session survives a long loss of the connection, with and without a request in the middle of it.
TEST_F(NetTest, ABackNetworkIsWorthMoreThanANewLogin) {
    logIn();
    server.reachable = false;
    pass(45);
    EXPECT_EQ(waits.back(), Wait::offline);
    for (const double away : {1., 45.}) {
        NetEngine->sendMessage(wire::CMailList());
        pass(away);
        EXPECT_EQ(waits.back(), away > 1 ? Wait::stuck : Wait::reply);
    }
    server.reachable = true;
    NetEngine->reconnect();
    pass(1);
    EXPECT_EQ(waits.back(), Wait::none);
    EXPECT_EQ(sent<wire::CMailList>().size(), 2u);
    EXPECT_TRUE(NetEngine->isNetConnected());
}

TEST_F(NetTest, ALoginOrBindingThatNobodyAskedForChangesNothing) {
    logIn();
    RoleData->user_id = "guest-1";
    engine::settings.set("user_id", RoleData->user_id);
    watch(QvEvent::CreatePlayer);
    wire::SLogin stray;
    stray.set_user_id("guest-2");
    for (const auto ret : {wire::CREATE_PLAYER, wire::SUCCESS}) {
        stray.set_ret(ret);
        receive(stray);
    }
    receive(wire::SGuestBind());
    EXPECT_EQ(RoleData->user_id, "guest-1");
    EXPECT_EQ(engine::settings.getText("user_id"), "guest-1");
    engine::settings = engine::Settings();
    EXPECT_TRUE(events.empty());
    EXPECT_EQ(RoleData->player_info.player_id, 7);
    EXPECT_TRUE(NetEngine->isNetConnected());
}

// Whatever goes wrong, the player gets a way out.
TEST_F(NetTest, AServerThatStaysAwayMeansANewLogin) {
    logIn();
    pass(1);
    for (const auto fail : {+[](ScriptedServer& server) { server.reachable = false; },  // stops
                            +[](ScriptedServer& server) { server.silent = true; }}) {   // stalls
        server.reachable = true;
        server.silent = false;
        logIn();
        pass(1);
        fail(server);
        NetEngine->sendMessage(wire::CMailList());
        pass(60);
        EXPECT_EQ(waits.back(), Wait::stuck);
        pass(600);
        EXPECT_EQ(waits.back(), Wait::lost);
    }
}

TEST_F(NetTest, ASessionThatTheServerForgotStartsTheGameAnew) {
    logIn();
    server.resumeCode = wire::SERVER_ERROR;  // for now, as with a failing disk
    server.cut();
    pass(60);
    server.resumeCode = wire::SUCCESS;
    pass(10);
    ASSERT_TRUE(NetEngine->isNetConnected());
    ASSERT_TRUE(dialogs.empty());
    server.resumeCode = wire::SESSION_EXPIRED;
    server.cut();
    pass(10);
    ASSERT_EQ(dialogs.size(), 1u);
    EXPECT_EQ(restarts, 0);
    dialogs[0].callback(true);
    step();
    EXPECT_EQ(restarts, 1);
}

TEST_F(NetTest, AFailedLoginCanBeTriedAgain) {
    Define->login_OK = false;
    server.silent = true;
    NetEngine->connect("server", 8400);
    pass(40);
    EXPECT_TRUE(Define->login_OK);
    EXPECT_EQ(dialogs.size(), 1u);
    EXPECT_TRUE(NetEngine->checkWaitingCount());
}

TEST_F(NetTest, KickedOffOnceAndForAll) {
    logIn();
    wire::SKickOff kick;
    kick.set_reason(wire::LOGGED_IN_ELSEWHERE);
    server.push(kick);
    pass(1);
    server.cut();
    pass(60);
    ASSERT_EQ(dialogs.size(), 1u);
    EXPECT_EQ(server.connections, 1) << "a player who was thrown out must not push back in";
    dialogs[0].callback(true);
    step();
    EXPECT_EQ(restarts, 1);
}

// Real messages with broken bytes, and numbers of any kind, in and outside of a session.
TEST_F(NetTest, NoMessageBreaksTheClient) {
    std::mt19937 random(20240229);
    const auto pick = [&](int count) { return static_cast<int>(random() % count); };
    const auto* numbers = wire::game_cmd::Id_descriptor();
    wire::SGetMainSceneInfo seed;
    seed.set_width(8);
    seed.add_cell_datas()->set_id(5);
    for (int round = 0; round < 3000; ++round) {
        if (!NetEngine->isNetConnected()) logIn();
        net::Frame frame;
        frame.number =
            static_cast<std::uint16_t>(pick(8) ? numbers->value(pick(numbers->value_count()))->number() : random());
        frame.sequence = pick(4) ? 0 : pick(60);
        frame.body = seed.SerializeAsString();
        for (int i = pick(6); i > 0; --i) frame.body[pick(frame.body.size())] = static_cast<char>(random());
        frame.body.resize(pick(frame.body.size() + 1));
        server.pushRaw(frame);
        step();
        dialogs.clear();
    }
    pass(40);
    server.cut();
    logIn();
    EXPECT_TRUE(NetEngine->isNetConnected());
}

TEST(FrameReader, CutsAnyPiecesAndRefusesWhatIsTooLong) {
    std::string stream;
    for (std::uint32_t i = 0; i < 50; ++i) stream += net::encode({7, i, std::string(i * 7, 'x')});
    for (const std::size_t piece : {1, 3, 10, 11, 999}) {
        net::FrameReader reader(1000);
        std::uint32_t next = 0;
        for (std::size_t at = 0; at < stream.size(); at += piece) {
            reader.add(std::string_view(stream).substr(at, piece));
            while (const auto frame = reader.next()) {
                EXPECT_EQ(frame->sequence, next);
                EXPECT_EQ(frame->body.size(), next++ * 7);
            }
        }
        EXPECT_EQ(next, 50u);
    }
    net::FrameReader reader(1000);
    reader.add(net::encode({7, 1, std::string(1001, 'x')}).substr(0, net::frameHead));
    EXPECT_FALSE(reader.next());
    EXPECT_TRUE(reader.broken());
}

}  // namespace
