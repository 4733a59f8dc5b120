// What the server does with bytes that no client of ours sends.
#include <gmock/gmock.h>
#include <httplib.h>
#include <sys/resource.h>

#include <deque>
#include <random>

#include "Player.h"
#include "advert.pb.h"
#include "chat.pb.h"
#include "error_message.pb.h"
#include "friend.pb.h"
#include "league.pb.h"
#include "mail.pb.h"
#include "server/LocalServer.h"
#include "server/adverts_save.pb.h"
#include "server/friends_save.pb.h"
#include "server/world.h"

using namespace testing;

namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

class Noise {
public:
    std::uint32_t operator()(std::uint32_t below) {
        return std::uniform_int_distribution<std::uint32_t>(0, below - 1)(dice);
    }

    // Fills in a request with values that are a little off.
    void fill(Message& message, int depth = 0) {
        const auto& access = *message.GetReflection();
        for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
            const auto* field = message.GetDescriptor()->field(i);
            for (int times = field->is_repeated() ? (*this)(4) : (*this)(2); times > 0; --times) {
                const std::int64_t numbers[] = {0, 1, 2, 5, 6001, 20002, 1010101, -1, INT32_MAX, INT32_MIN};
                const auto number = numbers[(*this)(std::size(numbers))];
                const std::string text((*this)(40), 'x');
                const bool list = field->is_repeated();
                switch (field->cpp_type()) {
                    case FieldDescriptor::CPPTYPE_INT32:
                        list ? access.AddInt32(&message, field, number) : access.SetInt32(&message, field, number);
                        break;
                    case FieldDescriptor::CPPTYPE_INT64:
                        list ? access.AddInt64(&message, field, number) : access.SetInt64(&message, field, number);
                        break;
                    case FieldDescriptor::CPPTYPE_STRING:
                        list ? access.AddString(&message, field, text) : access.SetString(&message, field, text);
                        break;
                    case FieldDescriptor::CPPTYPE_BOOL:
                        access.SetBool(&message, field, true);
                        break;
                    case FieldDescriptor::CPPTYPE_MESSAGE:
                        if (depth < 3)
                            fill(*(list ? access.AddMessage(&message, field) : access.MutableMessage(&message, field)),
                                 depth + 1);
                        break;
                    default:
                        break;
                }
            }
        }
    }

private:
    std::mt19937 dice{20240607};
};

std::vector<int> allRequests() {
    std::vector<int> numbers;
    const auto& ids = *wire::game_cmd::Id_descriptor();
    for (int i = 0; i < ids.value_count(); ++i) {
        if (ids.value(i)->name().starts_with('C')) numbers.push_back(ids.value(i)->number());
    }
    return numbers;
}

TEST(HostileTest, NoiseEndsConnectionsButNeverTheServer) {
    LocalServer server;
    Player bystander(server.port);
    ASSERT_EQ(bystander.login("bystander", "구경꾼").ret(), wire::SUCCESS);

    Noise noise;
    const auto requests = allRequests();
    for (int visit = 0; visit < 150; ++visit) {
        Player player(server.port);
        if (visit % 4) player.login("user", "말썽꾼");
        for (int i = 0; i < 20; ++i) {
            const int number = requests[noise(requests.size())];
            const auto request = wire::newMessage(number);
            noise.fill(*request);
            auto bytes = net::encode({std::uint16_t(number), 0, request->SerializeAsString()});
            for (int flips = visit % 3 ? 0 : noise(4); flips > 0; --flips)
                bytes[noise(bytes.size())] ^= char(1 << noise(8));
            player.sendBytes(bytes);
        }
        player.finish();
    }
    wire::CHeartBeat beat;
    EXPECT_EQ(bystander.ask<wire::SHeartBeat>(beat).received(), 1u);
    EXPECT_EQ(server.stop(), 0);
}

TEST(HostileTest, WhatNoClientSendsEndsItsConnection) {
    LocalServer server;
    const std::pair<const char*, std::string> cases[] = {
        {"a request before the login", net::encode({wire::game_cmd::CGetAllProp, 0, ""})},
        {"a server's message", net::encode({wire::game_cmd::SLogin, 0, ""})},
        {"an unknown message", net::encode({60000, 0, ""})},
        {"a broken body", net::encode({wire::game_cmd::CLogin, 0, "\x0a\x7f"})},
        {"text that is no text", net::encode({wire::game_cmd::CCheckName, 0, "\x0a\x01\xff"})},
        {"a huge length", std::string("\x7f\xff\xff\xff\0\0\0\0\0\0", 10)},
    };
    for (const auto& [what, bytes] : cases) {
        Player player(server.port);
        player.sendBytes(bytes);
        EXPECT_TRUE(player.isDisconnected()) << what;
    }
}

TEST(HostileTest, AConnectionHasOneSessionAtMost) {
    LocalServer server;
    wire::CReconnect back;
    {
        Player first(server.port);
        const auto login = first.login("user", "단골");
        back.set_player_id(login.player_info().player_id());
        back.set_session(login.session());
    }
    Player second(server.port);
    EXPECT_EQ(second.login("new").ret(), wire::CREATE_PLAYER);
    EXPECT_EQ(second.ask<wire::SReconnect>(back).ret(), wire::SUCCESS);
    wire::CCreatePlayer creation;
    creation.set_name("두얼굴");
    second.send(creation);
    EXPECT_TRUE(second.isDisconnected());
    EXPECT_EQ(Player(server.port).login("user").ret(), wire::SUCCESS);
    EXPECT_EQ(server.stop(), 0);
}

TEST(HostileTest, SilentConnectionsKeepNobodyOut) {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    const rlimit few{600, files.rlim_max};
    setrlimit(RLIMIT_NOFILE, &few);  // also for the server, which inherits the limit
    LocalServer server;
    setrlimit(RLIMIT_NOFILE, &files);
    Player bystander(server.port);
    ASSERT_EQ(bystander.login("bystander", "구경꾼").ret(), wire::SUCCESS);
    std::deque<Player> silent;
    for (int count = 0; count < 700; ++count) silent.emplace_back(count % 2 ? server.port : server.http_port);
    EXPECT_EQ(Player(server.port).login("user", "새손님").ret(), wire::SUCCESS);
    EXPECT_EQ(bystander.ask<wire::SHeartBeat>(wire::CHeartBeat()).received(), 1u);
    EXPECT_EQ(httplib::Client("127.0.0.1", server.http_port).Get("/device_check")->status, 200);
}

TEST(HostileTest, ClientsTakeTurns) {
    LocalServer server;
    Player greedy(server.port), modest(server.port);
    greedy.login("greedy", "욕심쟁이");
    modest.login("modest", "겸손이");
    wire::CAddFriend request;
    request.add_player_id(greedy.id);
    server.hold(true);
    for (int count = 0; count < 1000; ++count) greedy.send(wire::CGetSelfDan());
    modest.send(request);
    server.hold(false);
    int served = 0;
    while (greedy.receive().number != wire::game_cmd::SNewVerifyFriend) ++served;
    EXPECT_LT(served, 100);
}

// What accounts that cost nothing can do to a player, or for him.
class ThrowawayAccounts : public Test {
protected:
    ThrowawayAccounts() { player.login("player", "사장님"); }

    std::unique_ptr<Player> another() {
        auto account = std::make_unique<Player>(server);
        const std::string name = "하루" + std::to_string(++accounts);
        account->login(name, name);
        return account;
    }
    void befriend(Player& other) {
        server.happen(player.id, [&](Visit& visit) {
            visit.saved<save::Friends>().add_friends(other.id);
            visit.other(other.id).saved<save::Friends>().add_friends(player.id);
        });
    }

    SteppedServer server;
    Player player{server};
    int accounts = 0;
};

TEST_F(ThrowawayAccounts, ALoudFriendDoesNotDrownTheOthers) {
    const auto quiet = another(), loud = another();
    for (const auto& speaker : {quiet.get(), loud.get()}) befriend(*speaker);
    wire::CSendToPlayer line;
    line.set_chat_player_id(player.id);
    line.mutable_chat_message()->set_talk("안녕?");
    quiet->send(line);
    for (int count = 0; count < 100; ++count) loud->send(line);
    EXPECT_THAT(player.received<wire::SSendToPlayer>(), SizeIs(AllOf(Gt(5u), Lt(20u))));
    for (int count = 0; count < 400; ++count) {
        server.advance(1);
        loud->send(line);
    }
    EXPECT_THAT(player.received<wire::SSendToPlayer>(), SizeIs(400));

    player.send(wire::CGetAllFriendMessage());
    const auto kept = player.received<wire::SSendToPlayer>();
    EXPECT_EQ(kept.size(), 300u);
    EXPECT_EQ(kept.front().chat_message().player_id(), quiet->id);
}

TEST_F(ThrowawayAccounts, ThereIsAlwaysRoomForOneMoreRequest) {
    server.happen(player.id, [id = another()->id](Visit& visit) {
        for (int count = 0; count < 200; ++count) visit.saved<save::Friends>().add_askers(id);
    });
    wire::CAddFriend request;
    request.add_player_id(player.id);
    EXPECT_EQ(another()->ask<wire::SAddFriend>(request).ret(), wire::SUCCESS);
}

TEST_F(ThrowawayAccounts, ARequestTakenBackIsNotMadeAgainWithoutAPause) {
    const auto pest = another();
    wire::CAddFriend request;
    request.add_player_id(player.id);
    wire::CAddBlackList block;
    block.add_black_datas()->set_player_id(player.id);
    wire::CDelBlackList unblock;
    unblock.add_black_datas()->set_player_id(player.id);
    for (int count = 0; count < 60; ++count) {
        pest->send(request);
        pest->send(block);
        pest->send(unblock);
    }
    EXPECT_THAT(player.received<wire::SNewVerifyFriend>(), SizeIs(AllOf(Gt(10u), Lt(50u))));
    server.advance(60);
    EXPECT_EQ(pest->ask<wire::SAddFriend>(request).ret(), wire::SUCCESS);
}

TEST_F(ThrowawayAccounts, MakeNobodyRich) {
    const auto gold = server.record(player.id).info().gold();
    int rewarded = 0;
    for (int count = 0; count < 40; ++count) {
        wire::CAssistAD like;
        like.set_player_id(another()->id);
        like.set_ad_id(1);
        server.happen(like.player_id(), [&](Visit& visit) {
            auto& advert = *visit.saved<save::Adverts>().add_adverts()->mutable_data();
            advert.set_config_id(1);
            advert.set_begin_time(int(server.now()));
        });
        const auto reply = player.ask<wire::SAssistAD>(like);
        EXPECT_EQ(reply.ret(), wire::SUCCESS);
        rewarded += reply.has_get_reward();
    }
    EXPECT_EQ(rewarded, 30);
    EXPECT_EQ(server.record(player.id).info().gold(), gold + 30 * 1000);

    const auto greedy = another();
    befriend(*greedy);
    int given = 0;
    for (const auto& material : server.world().tables.st_menu_material) {
        if (material.quality <= 1) continue;
        server.happen(player.id, [&](Visit& visit) {
            auto& owned = *visit.player.add_materials();
            owned.set_material_id(material.config_id);
            owned.set_num(-1);
            visit.other(greedy->id).saved<save::Host>().add_wishes(material.config_id);
        });
        wire::CGiveMaterial gift;
        gift.set_friend_id(greedy->id);
        gift.set_material_id(material.config_id);
        given += player.ask<wire::SGiveMaterial>(gift).ret() == wire::SUCCESS;
    }
    ASSERT_GT(given, 50);
    EXPECT_EQ(server.record(player.id).info().gold(), gold + 30 * 1000);
    const auto mails = player.ask<wire::SMailList>(wire::CMailList()).mail_list();
    EXPECT_EQ(std::ranges::count(mails, "재료 고마워요!", &wire::MailInfo::title), 50);
}

}  // namespace
