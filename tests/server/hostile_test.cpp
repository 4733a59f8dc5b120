// What the server does with bytes that no client of ours sends.
#include <gmock/gmock.h>
#include <httplib.h>
#include <sys/resource.h>

#include <deque>
#include <random>

#include "Player.h"
#include "error_message.pb.h"
#include "friend.pb.h"
#include "league.pb.h"
#include "server/LocalServer.h"

using namespace testing;

namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

class Noise {
public:
    std::uint32_t operator()(std::uint32_t below) {
        return std::uniform_int_distribution<std::uint32_t>(0, below - 1)(dice);
    }

    // A request with values that are a little off.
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
    setrlimit(RLIMIT_NOFILE, &few);  // the server's, too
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

}  // namespace
