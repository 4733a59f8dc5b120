#include <fcntl.h>
#include <gmock/gmock.h>
#include <httplib.h>

#include <deque>
#include <fstream>
#include <future>
#include <nlohmann/json.hpp>

#include "Player.h"
#include "server/LocalServer.h"
#include "server/files.h"
#include "server/http_listener.h"

using namespace testing;
using nlohmann::json;

namespace {

TEST(HttpTest, LeadsAClientToTheGame) {
    LocalServer server;
    httplib::Client client("127.0.0.1", server.http_port);
    const auto get = [&client](const std::string& path) {
        const auto reply = client.Get(path.c_str());
        return reply && reply->status == 200 ? json::parse(reply->body) : json();
    };
    const auto list = get("/update/server_list.json");
    EXPECT_EQ(list["server"]["1"]["port"], server.port);
    EXPECT_TRUE(list["notice"].is_string());
    EXPECT_TRUE(get("/update/project.manifest")["assets"].empty());
    EXPECT_EQ(get("/device_check?user_id=1&machine_info=2")["ret"], 0);

    get("/push?Platform=1&RegUserID=7%2z&method=PUT&PushAllowed=false");
    EXPECT_TRUE(get("/push?Platform=1&RegUserID=%37%252z&method=GET").contains("Message"))
        << "nothing is kept of strangers";
    ASSERT_EQ(Player(server.port).login("7%2z", "칠성이네").ret(), 0);
    EXPECT_EQ(get("/push?Platform=1&RegUserID=%37%252z&method=GET")["PushAllowed"], "true");
    get("/push?Platform=1&RegUserID=7%2z&method=PUT&PushAllowed=false");
    EXPECT_EQ(get("/push?Platform=1&RegUserID=%37%252z&method=GET")["PushAllowed"], "false");

    // Values come as they are, not encoded.
    EXPECT_EQ(client.Post("/log", "server_id=1&log=a%zz&=\n&", "application/x-www-form-urlencoded")->status, 200);
    EXPECT_EQ(server.stop(), 0);

    server.start();
    const auto later = httplib::Client("127.0.0.1", server.http_port).Get("/push?RegUserID=%37%252z&method=GET");
    EXPECT_EQ(json::parse(later->body)["PushAllowed"], "false");
}

TEST(HttpTest, LeadsAClientElsewhereToWhereItReachesTheGame) {
    LocalServer server({"--public", "game.example:8444"});
    const auto reply = httplib::Client("127.0.0.1", server.http_port).Get("/update/server_list.json");
    const json list = json::parse(reply->body);
    for (const auto& entry : list["server"]) {
        EXPECT_EQ(entry["ip"], "game.example");
        EXPECT_EQ(entry["port"], 8444);
    }
}

TEST(HttpTest, ServesUpdatesAndNothingElse) {
    LocalServer server({"--update", PROJECT_ROOT "/res/data"});
    httplib::Client client("127.0.0.1", server.http_port);
    const std::string table = readFile(PROJECT_ROOT "/res/data/st_menu.json").value(),
                      size = std::to_string(table.size());
    const auto ask = [&](const std::string& range) { return client.Get("/update/st_menu.json", {{"Range", range}}); };
    std::string thousands = "bytes=0-";
    for (int count = 0; count < 2600; ++count) thousands += ",0-";
    const struct {
        std::string range;
        int status;
        std::string body;
    } parts[] = {
        {"bytes=0-0", 206, "["},
        {"bytes=100-", 206, table.substr(100)},  // as the game resumes a download
        {"bytes=-9", 206, table.substr(table.size() - 9)},
        {"bytes=5-" + size, 206, table.substr(5)},
        {"bytes=" + size + "-", 416, ""},
        {"bytes=5-2", 416, ""},
        {thousands, 416, ""},
        {"bytes=0-%2C0-", 416, ""},
    };
    for (const auto& [range, status, body] : parts) {
        const auto part = ask(range);
        EXPECT_EQ(part->status, status) << range;
        EXPECT_TRUE(part->body == body) << range;
    }
    EXPECT_TRUE(client.Get("/update/st_menu.json")->body == table);
    EXPECT_EQ(client.Head("/update/st_menu.json")->get_header_value("Content-Length"), size);
    for (const char* path : {"/update/../../CMakeLists.txt", "/update/%2e%2e/%2e%2e/CMakeLists.txt", "/players.save"}) {
        EXPECT_EQ(client.Get(path)->status, 404) << path;
    }
    EXPECT_EQ(json::parse(client.Get("/update/server_list.json")->body)["server"]["1"]["port"], server.port);
}

TEST(HttpTest, TakesRequestsWholeUnpackedAndOfModestSize) {
    LocalServer server;
    httplib::Client client("127.0.0.1", server.http_port);
    const std::string megabyte(1 << 20, 'x');
    const auto post = [&](const httplib::Headers& headers, const std::string& body) {
        const auto reply = client.Post("/log", headers, body, "text/plain");
        return reply ? reply->status : 0;
    };
    EXPECT_EQ(post({}, megabyte), 200);
    EXPECT_EQ(post({{"Content-Length", std::to_string(megabyte.size() + 1)}}, "x"), 413);
    EXPECT_EQ(post({{"Content-Encoding", "gzip"}}, "packed"), 415);
    httplib::Headers talk;
    for (int line = 0; line < 100; ++line) talk.emplace("X-" + std::to_string(line), std::string(400, 'x'));
    EXPECT_EQ(client.Get("/log", talk)->status, 431);
    EXPECT_EQ(client.Put("/log", "x", "text/plain")->status, 405) << "nobody takes it";

    // None of these clients ever finishes its request.
    std::deque<Player> slow;
    for (int count = 0; count < 20; ++count)
        slow.emplace_back(server.http_port).sendBytes("GET /device_check HTTP/1.1\r\nX: ");
    EXPECT_EQ(client.Get("/device_check")->status, 200);
}

// This happens with "./play | head", where the reader of the output ends first.
TEST(HttpTest, GoesOnWhenNobodyReadsItsLinesAnyMore) {
    const int own = dup(STDERR_FILENO);
    int unread[2];
    ASSERT_EQ(pipe2(unread, O_CLOEXEC), 0);
    dup2(unread[1], STDERR_FILENO);
    LocalServer server;
    dup2(own, STDERR_FILENO);
    for (const int file : {own, unread[0], unread[1]}) close(file);
    EXPECT_TRUE(httplib::Client("127.0.0.1", server.http_port).Get("/log?log=fault"));
    EXPECT_EQ(server.stop(), 0);
}

// Requests come in faster than they can be answered, so the oldest connections are closed.
TEST(HttpTest, AnswersNobodyWhoHadToMakeRoom) {
    constexpr int most = 256, threads = 4, all = 400;
    std::promise<void> begin;
    std::atomic<int> answered = 0;
    {
        HttpListener listener(0, [&, begun = begin.get_future().share()](const HttpListener::Request&) {
            begun.wait();
            ++answered;
            return HttpListener::Reply();
        });
        std::deque<Player> crowd;
        for (int count = 0; count < all; ++count)
            crowd.emplace_back(listener.port()).sendBytes("GET /staff HTTP/1.1\r\n\r\n");
        for (int count = 0; count < all - most; ++count) EXPECT_TRUE(crowd[std::size_t(count)].isDisconnected());
        begin.set_value();
        for (Player& last : crowd) EXPECT_TRUE(last.isDisconnected()) << "answered, and hung up on";
    }
    EXPECT_LE(answered, most + threads);
}

TEST(HttpTest, WhoHasJustComeStaysBeforeWhoNeverSaysAll) {
    std::atomic<int> answered = 0;
    HttpListener listener(0, [&](const HttpListener::Request&) { return ++answered, HttpListener::Reply(); });
    const auto ask = [](Player& player) {
        player.sendBytes("GET /staff HTTP/1.1\r\n\r\n");
        EXPECT_TRUE(player.isDisconnected());
    };
    std::deque<Player> slow;
    const auto crowd = [&](int size) {
        while (size-- > 0)
            slow.emplace_back(listener.port()).sendBytes("POST /log HTTP/1.1\r\nContent-Length: 9\r\n\r\n");
        ask(slow.emplace_back(listener.port()));  // once this one is answered, the server has heard all the others
    };
    crowd(300);
    Player guest(listener.port());
    crowd(100);
    ask(guest);
    EXPECT_EQ(answered, 3);
}

}  // namespace
