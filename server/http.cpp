#include "server/http.h"

#include <charconv>
#include <cstdio>
#include <nlohmann/json.hpp>

#include "engine/Log.h"
#include "server/files.h"
#include "server/http_listener.h"
#include "server/payments.h"
#include "server/recruitment.h"
#include "server/report.h"
#include "server/transfer.h"
#include "server/world.h"

using nlohmann::json;
using Reply = HttpListener::Reply;
using Page = std::function<Reply(const std::string& asked)>;  // "&key=value&key=value", from the query and the form

namespace {

constexpr std::size_t maxLogLine = 2000;

Reply jsonPage(std::string text) { return {.fields = "Content-Type: application/json\r\n", .body = std::move(text)}; }
Reply htmlPage(std::string text) {
    return {.fields = "Content-Type: text/html; charset=utf-8\r\n", .body = std::move(text)};
}

// Decodes codes like "%2F", which is a slash. Anything else stays as it is.
std::string decoded(std::string_view text) {
    std::string plain;
    for (auto next = text.begin(); next != text.end(); ++next) {
        unsigned char code = 0;
        const bool isCode =
            *next == '%' && text.end() - next > 2 && std::from_chars(next + 1, next + 3, code, 16).ptr == next + 3;
        plain += isCode ? char(code) : *next;
        if (isCode) next += 2;
    }
    return plain;
}

std::string valueOf(const std::string& key, const std::string& asked) {
    const auto place = asked.find('&' + key + '=');
    if (place == asked.npos) return "";
    const auto begin = place + key.size() + 2;
    return decoded(asked.substr(begin, asked.find('&', begin) - begin));
}

// There is one server. It is listed under several names, to show every state that a server can have.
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

// Logs a fault that a client reports, as one line of plain text.
Reply printReport(const std::string& asked) {
    std::string line = "player " + valueOf("player_id", asked) + ": " + valueOf("log", asked);
    line.resize(std::min(line.size(), maxLogLine));
    for (char& byte : line) {
        if (static_cast<unsigned char>(byte) < ' ') byte = ' ';
    }
    report(line);
    return {};
}

// The price that the client names is not read: the game has its own table.
Order orderOf(const std::string& asked) {
    const auto number = [&](const char* key) {
        const std::string text = valueOf(key, asked);
        int value = 0;
        const char* end = text.data() + text.size();
        return std::from_chars(text.data(), end, value).ptr == end ? value : 0;
    };
    return {.server_id = number("server_id"),
            .user_id = valueOf("user_id", asked),
            .order_id = valueOf("order_id", asked),
            .product_id = number("product_id")};
}

json pay(World& game, const std::string& asked) {
    const auto receipt = bookOrder(game, orderOf(asked));
    if (!receipt) return {};
    return {{"ret", receipt->booked ? 0 : 1}, {"msg", game.say(receipt->message)}};
}

// Whether this device may go on with its account. If the device sends a transfer code, lets it take over the restaurant
// that the code belongs to.
json checkDevice(World& game, const std::string& asked) {
    if (asked.find("&inherit_code=") == asked.npos) return {{"ret", 0}};
    const auto moved = moveRestaurant(game, valueOf("inherit_code", asked), valueOf("machine_info", asked));
    if (!moved) return {};
    if (moved->user_id.empty()) return {{"ret", 1}};
    return {{"ret", 0}, {"server_id", moved->server_id}, {"user_id", moved->user_id}, {"replaces", moved->replaces}};
}

// Tells or sets whether a player wants notifications. There is one switch for all restaurants of an account.
json push(World& game, const std::string& asked) {
    const std::vector<int> players = game.players.ofUser(valueOf("RegUserID", asked));
    if (players.empty()) return {{"Message", "no such user"}};
    const auto set = [&](Transaction& transaction) {
        for (const int player_id : players)
            transaction.visit(player_id).player.set_pushes_off(valueOf("PushAllowed", asked) != "true");
    };
    if (valueOf("method", asked) == "PUT" && !game.happen(set)) return {};
    const bool isOff = std::ranges::any_of(players, [&](int id) { return game.players.load(id).pushes_off(); });
    return {{"PushAllowed", isOff ? "false" : "true"}, {"PushKey", "local"}, {"Country", "KR"}, {"Language", "ko"}};
}

// A file from the folder of updates, or the rest of it for a client that has already fetched a part. Nothing if there
// is no file of that name.
std::optional<Reply> updateFile(const std::filesystem::path& folder, const std::string& path,
                                const std::string& range) {
    constexpr std::string_view place = "/update/";
    if (folder.empty() || !path.starts_with(place)) return {};
    const std::string name = path.substr(place.size());
    std::error_code ignored;
    if (name.find('/') != name.npos || !std::filesystem::is_regular_file(folder / name, ignored)) return {};
    Reply reply{.file = std::ifstream(folder / name, std::ios::binary | std::ios::ate)};
    if (!reply.file) return {};

    const long long size = reply.file.tellg();
    long long from = 0, last = size - 1;
    if (!range.empty()) {
        int read = 0;
        std::sscanf(range.c_str(), "bytes=%lld%n-%n%lld%n", &from, &read, &read, &last, &read);
        if (from < 0) from = std::max(size + from, 0ll);  // "bytes=-9" are the last nine
        last = std::min(last, size - 1);
        // Clients ask for the rest of a file, never for several parts of it.
        if (read != std::ssize(range) || from > last) return Reply{.status = 416};
        reply.status = 206;
        reply.fields = engine::formatted("Content-Range: bytes {}-{}/{}\r\n", from, last, size);
    }
    reply.file.seekg(from);
    reply.rest = std::uint64_t(last + 1 - from);
    return reply;
}

std::optional<Reply> activityFile(const World& game, const std::string& path) {
    int id = 0, read = 0;
    std::sscanf(path.c_str(), "/activity/ClientActivity%d.json%n", &id, &read);
    const auto file = read ? game.activities.datedFile(id) : std::nullopt;
    return file ? std::optional(jsonPage(game.settings.language.inJson(*file))) : std::nullopt;
}

}  // namespace

struct HttpServices::Running {
    Reply answer(const HttpListener::Request& request) const {
        const auto end = std::min(request.target.find('?'), request.target.size());
        const std::string path = decoded(request.target.substr(0, end));
        std::string asked = request.target.substr(end) + '&' + request.body;
        asked.front() = '&';
        std::ranges::replace(asked, '+', ' ');  // a blank in a query or a form, but not in a path
        try {
            // Files take precedence over the built-in answers.
            if (auto file = updateFile(updates, path, request.range)) return std::move(*file);
            if (auto file = activityFile(game, path)) return std::move(*file);
            const auto page = pages.find(path);
            return page == pages.end() ? Reply{.status = 404} : page->second(asked);
        } catch (const std::exception& error) {
            report(path + ": " + error.what());
            return {.status = 500};
        }
    }

    World& game;
    const std::filesystem::path updates;
    std::map<std::string, Page> pages{};
    std::optional<HttpListener> listener{};  // created last and destroyed first, as it uses the others
};

HttpServices::HttpServices(World& game, const Settings& settings)
    : running(std::make_unique<Running>(game, settings.update)) {
    // The folder must exist before the first update, which may be published while the server runs.
    if (!settings.update.empty()) std::filesystem::create_directories(settings.update);
    auto& pages = running->pages;
    // The manifest the client ships with: the same version, so there is nothing to update.
    const std::string manifest =
        readFile(game.settings.root / "res" / "project.manifest").value_or(R"({"version":"1.0.0","assets":{}})");
    const std::string servers =
        game.settings.language.inJson(serverList(settings.game_host, settings.game_port).dump());
    const std::string soon = "<!doctype html><meta charset=utf-8><title>" + game.say("꼬리마을") + "</title><p>" +
                             game.say("준비 중이에요.");
    for (const char* path : {"/update/project.manifest", "/update/version.manifest"})
        pages[path] = [=](const std::string&) { return jsonPage(manifest); };
    pages["/update/server_list.json"] = [=](const std::string&) { return jsonPage(servers); };
    for (const char* path : {"/FAQ/List", "/support", "/terms", "/notice"})
        pages[path] = [=](const std::string&) { return htmlPage(soon); };
    pages["/staff"] = [&game](const std::string&) {
        return htmlPage(chancesPage(game.tables, favouredPets(game.activities.runningAt(game.now()))));
    };
    pages["/log"] = printReport;
    pages["/install_log"] = [](const std::string&) { return Reply(); };

    // Answers on the game's own thread. If that fails, the client gets a 503 and may ask again.
    const auto inGame = [&](json (*question)(World&, const std::string&)) {
        return [&game, inGame = settings.inGame, question](const std::string& asked) -> Reply {
            const auto answer = std::make_shared<json>();  // shared, as a game that is late may still write to it
            const auto work = [=, &game] { *answer = question(game, asked); };
            return inGame(work) && !answer->is_null() ? jsonPage(answer->dump()) : Reply{.status = 503};
        };
    };
    pages["/device_check"] = inGame(checkDevice);
    pages["/push"] = inGame(push);
    pages["/pay"] = inGame(pay);

    if (settings.listens)
        running->listener.emplace(settings.port,
                                  [&here = *running](const auto& request) { return here.answer(request); });
}

HttpServices::~HttpServices() = default;

int HttpServices::port() const { return running->listener ? running->listener->port() : 0; }

HttpServices::Answer HttpServices::answer(const std::string& target, const std::optional<std::string>& form) {
    Reply reply = running->answer({.target = target, .body = form.value_or("")});
    reply.body.resize(reply.body.size() + reply.rest);
    reply.file.read(reply.body.data(), std::int64_t(reply.rest));
    return {reply.status, std::move(reply.body)};
}
