#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

class World;

// What the client asks for over HTTP: updates, the list of servers, the files of activities, and places for its
// reports.
//
//   /update/    project.manifest, version.manifest, server_list.json and update packages
//   /activity/  ClientActivity<id>.json
//   /pay        a test purchase, which charges nothing
//   /device_check  whether an account still belongs to this device; also moves a restaurant to another device
//   /push       whether a player wants notifications while he is away
//   /log  /install_log  reports by clients; there are also pages for the browser
class HttpServices {
public:
    struct Settings {
        std::filesystem::path update;         // folder whose files replace the built-in answers; empty for none
        std::string game_host = "127.0.0.1";  // with game_port, the address in the list of servers
        int game_port = 0;
        std::uint16_t port = 0;  // 0 = any free one
        bool listens = true;     // false: only answer() leads to the services
        // Runs something on the game's own thread. False if it may not have run, because the game is stopping or late.
        std::function<bool(std::function<void()>)> inGame{};
    };
    HttpServices(World& game, const Settings& settings);
    ~HttpServices();

    int port() const;

    struct Answer {
        int status = 0;
        std::string body;
    };
    // Answers a GET of `target`, a path with its query, or a POST of `form` to it, without using the network.
    Answer answer(const std::string& target, const std::optional<std::string>& form);

private:
    struct Running;
    std::unique_ptr<Running> running;
};
