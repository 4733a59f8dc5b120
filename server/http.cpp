#include "server/http.h"

#include <httplib.h>

#include <charconv>
#include <nlohmann/json.hpp>

#include "engine/Log.h"
#include "server/files.h"
#include "server/http_listener.h"
#include "server/payments.h"
#include "server/recruitment.h"
#include "server/report.h"
#include "server/transfer.h"
#include "server/world.h"

using httplib::Request;
using httplib::Response;
using nlohmann::json;

namespace {

constexpr std::size_t maxLogLine = 2000;

void answerWith(Response& response, const json& value) { response.set_content(value.dump(), "application/json"); }

// One server runs, under several names, so that the list shows every state a server can have.
json serverList(const std::string& host, int port) {
    const auto server = [&](const char* name, int state, int recommended) {
        return json{{"name", name}, {"ip", host}, {"port", port}, {"state", state}, {"tj", recommended}};
    };
    return {{"server",
             {{"1", server("꼬리마을", 1, 1)},
              {"2", server("긴꼬리마을", 2, 0)},
              {"3", server("솜꼬리마을", 3, 0)},
              {"4", server("겨울꼬리마을", 4, 0)}}},
            {"notice",
             "어서 오세요, 사장님! 오늘도 직원들이 앞치마를 두르고 기다리고 있어요.\n\n[오늘의 선물]\n출석 달력에 "
             "도장을 찍고 우편함도 열어 보세요.\n\n[주방 소식]\n시장에 싱싱한 재료가 들어왔어요. 새 요리를 연구해 요리 "
             "대회에 도전해 보세요!"}};
}

// The manifest the client ships with: the same version, so there is nothing to update.
std::string shippedManifest(const std::filesystem::path& root) {
    return readFile(root / "res" / "project.manifest").value_or(R"({"version":"1.0.0","assets":{}})");
}

// A fault in somebody's game, as one line of plain text.
void printReport(const Request& request, Response&) {
    std::string line = "player " + request.get_param_value("player_id") + ": " + request.get_param_value("log");
    line.resize(std::min(line.size(), maxLogLine));
    for (char& byte : line) {
        if (static_cast<unsigned char>(byte) < ' ') byte = ' ';
    }
    report(line);
}

// The price that the client names is not read: the game has its own table.
Order orderOf(const Request& request) {
    const auto number = [&](const char* key) {
        const std::string text = request.get_param_value(key);
        int value = 0;
        const char* end = text.data() + text.size();
        return std::from_chars(text.data(), end, value).ptr == end ? value : 0;
    };
    return {.server_id = number("server_id"),
            .user_id = request.get_param_value("user_id"),
            .order_id = request.get_param_value("order_id"),
            .product_id = number("product_id")};
}

json pay(World& game, const Order& order) {
    const auto receipt = bookOrder(game, order);
    if (!receipt) return {};
    return {{"ret", receipt->booked ? 0 : 1}, {"msg", game.say(receipt->message)}};
}

json move(World& game, const std::string& inherit_code, const std::string& machine_info) {
    const auto moved = moveRestaurant(game, inherit_code, machine_info);
    if (!moved) return {};
    if (moved->user_id.empty()) return {{"ret", 1}};
    return {{"ret", 0}, {"server_id", moved->server_id}, {"user_id", moved->user_id}, {"replaces", moved->replaces}};
}

// One switch for all restaurants of an account.
json push(World& game, const std::string& user_id, std::optional<bool> wanted) {
    const std::vector<int> players = game.players.ofUser(user_id);
    if (players.empty()) return {{"Message", "no such user"}};
    const auto set = [&](Transaction& transaction) {
        for (const int player_id : players) transaction.visit(player_id).player.set_pushes_off(!*wanted);
    };
    if (wanted && !game.happen(set)) return {};
    const bool isOff = std::ranges::any_of(players, [&](int id) { return game.players.load(id).pushes_off(); });
    return {{"PushAllowed", isOff ? "false" : "true"}, {"PushKey", "local"}, {"Country", "KR"}, {"Language", "ko"}};
}

// The file that the answer in hand ends with. The library would read it into memory whole, and gives a handler no other
// way to hand it on. But one thread works off a request from beginning to end, so it waits here for Routes::answer.
thread_local HttpListener::Reply attached;

// Attaches a file of updates, or the rest of it for who has fetched a part. False if there is none of that name.
bool attachUpdate(const std::filesystem::path& folder, const Request& request, Response& response) {
    constexpr std::string_view place = "/update/";
    if (!request.path.starts_with(place) || request.method == "POST") return false;
    const std::string name = request.path.substr(place.size());
    std::error_code ignored;
    if (name.find('/') != name.npos || !std::filesystem::is_regular_file(folder / name, ignored)) return false;
    std::ifstream file(folder / name, std::ios::binary | std::ios::ate);
    if (!file) return false;

    const std::int64_t size = file.tellg();
    std::int64_t from = 0, end = size;
    if (!request.ranges.empty()) {
        const auto [first, last] = request.ranges.front();  // -1 where it names none
        from = first < 0 ? std::max<std::int64_t>(size - last, 0) : first;
        if (first >= 0 && last >= 0) end = std::min<std::int64_t>(last, size - 1) + 1;
        if (from >= end) {
            response.status = 416;
            return true;
        }
        response.set_header("Content-Range", engine::formatted("bytes {}-{}/{}", from, end - 1, size));
    }
    response.set_header("Content-Length", std::to_string(end - from));
    file.seekg(from);
    if (request.method == "GET") attached = {.file = std::move(file), .rest = std::uint64_t(end - from)};
    return true;
}

// A server that takes its requests from memory.
struct Routes : httplib::Server {
    HttpListener::Reply answer(const std::string& request) {
        httplib::detail::BufferStream stream;  // the answer is written behind the request
        stream.write(request.data(), request.size());
        bool closed = false;
        attached = {};
        process_request(stream, true, closed, nullptr);
        attached.bytes = stream.get_buffer().substr(request.size());
        return std::move(attached);
    }
};

}  // namespace

struct HttpServices::Running {
    Routes server;
    std::optional<HttpListener> listener;  // the last to come and the first to go
};

HttpServices::HttpServices(World& game, const Settings& settings) : running(std::make_unique<Running>()) {
    auto& server = running->server;
    server.set_exception_handler([](const Request& request, Response& response, const std::exception_ptr& thrown) {
        response.status = 500;
        try {
            std::rethrow_exception(thrown);
        } catch (const std::exception& error) {
            report(request.path + ": " + error.what());
        }
    });
    // The first update may come while it runs.
    if (!settings.update.empty()) std::filesystem::create_directories(settings.update);
    server.set_pre_routing_handler([folder = settings.update](const Request& request, Response& response) {
        using enum httplib::Server::HandlerResponse;
        // A game asks for the rest of a file, never for several parts of it: a short line could name thousands.
        if (request.ranges.size() > 1) {
            response.status = 416;
            return Handled;
        }
        // Files go before the answers below.
        return !folder.empty() && attachUpdate(folder, request, response) ? Handled : Unhandled;
    });
    server.Get(R"(/activity/ClientActivity(\d{1,9})\.json)", [&game](const Request& request, Response& response) {
        const auto file = game.activities.datedFile(std::stoi(request.matches[1]));
        if (!file) return void(response.status = 404);
        response.set_content(game.settings.language.inJson(*file), "application/json");
    });

    const auto manifest = [text = shippedManifest(game.settings.root)](const Request&, Response& response) {
        response.set_content(text, "application/json");
    };
    server.Get("/update/project.manifest", manifest);
    server.Get("/update/version.manifest", manifest);
    const std::string list = serverList(settings.game_host, settings.game_port).dump();
    server.Get("/update/server_list.json",
               [list = game.settings.language.inJson(list)](const Request&, Response& response) {
                   response.set_content(list, "application/json");
               });
    server.Post("/log", httplib::Server::Handler(printReport));
    server.Get("/install_log", [](const Request&, Response&) {});
    server.Get("/staff", [&game](const Request&, Response& response) {
        const auto favoured = favouredPets(game.activities.runningAt(game.now()));
        response.set_content(chancesPage(game.tables, favoured), "text/html; charset=utf-8");
    });

    // Who gets no answer may ask again.
    const auto ask = [inGame = settings.inGame](Response& response, std::function<json()> question) {
        const auto answer = std::make_shared<json>();  // a game that is late may write it yet
        if (inGame([=] { *answer = question(); }) && !answer->is_null()) return answerWith(response, *answer);
        response.status = 503;
    };
    server.Get("/device_check", [&game, ask](const Request& request, Response& response) {
        if (!request.has_param("inherit_code")) return answerWith(response, {{"ret", 0}});
        ask(response, [&game, code = request.get_param_value("inherit_code"),
                       device = request.get_param_value("machine_info")] { return move(game, code, device); });
    });
    server.Get("/push", [&game, ask](const Request& request, Response& response) {
        std::optional<bool> wanted;
        if (request.get_param_value("method") == "PUT") wanted = request.get_param_value("PushAllowed") == "true";
        ask(response, [=, &game, user = request.get_param_value("RegUserID")] { return push(game, user, wanted); });
    });
    server.Get("/pay", [&game, ask](const Request& request, Response& response) {
        ask(response, [&game, order = orderOf(request)] { return pay(game, order); });
    });
    const std::string html = "<!doctype html><meta charset=utf-8><title>" + game.say("꼬리마을") + "</title><p>" +
                             game.say("준비 중이에요.");
    for (const char* page : {"/FAQ/List", "/support", "/terms", "/notice"}) {
        server.Get(page, [html](const Request&, Response& response) {
            response.set_content(html, "text/html; charset=utf-8");
        });
    }

    if (settings.listens)
        running->listener.emplace(settings.port,
                                  [&server](const std::string& request) { return server.answer(request); });
}

HttpServices::~HttpServices() = default;

int HttpServices::port() const { return running->listener ? running->listener->port() : 0; }

HttpServices::Answer HttpServices::answer(const std::string& target, const std::optional<std::string>& form) {
    const std::string content =
        form ? "Content-Type: application/x-www-form-urlencoded\r\nContent-Length: " + std::to_string(form->size()) +
                   "\r\n\r\n" + *form
             : "\r\n";
    HttpListener::Reply reply = running->server.answer((form ? "POST " : "GET ") + target + " HTTP/1.1\r\n" + content);
    std::string body = reply.bytes.substr(reply.bytes.find("\r\n\r\n") + 4) + std::string(reply.rest, '\0');
    reply.file.read(body.data() + body.size() - reply.rest, std::int64_t(reply.rest));
    return {std::stoi(reply.bytes.substr(reply.bytes.find(' '))), std::move(body)};
}
