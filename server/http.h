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
//   /device_check  whether an account is still this device's, and the way of a restaurant to another device
//   /push       whether a player wants to be told things while he is away
//   /log  /install_log  and pages for the browser
class HttpServices {
public:
    struct Settings {
        std::filesystem::path update;  // a folder whose files take the place of the built-in answers; may be empty
        std::string game_host = "127.0.0.1";  // it and its port are what the list of servers names
        int game_port = 0;
        std::uint16_t port = 0;  // 0 = any free one
        bool listens = true;     // false: only answer() leads to the services
        // Lets something happen on the game's own thread. False when it may never have: the game is stopping, or late.
        std::function<bool(std::function<void()>)> inGame{};
    };
    HttpServices(World& game, const Settings& settings);
    ~HttpServices();

    int port() const;

    struct Answer {
        int status = 0;
        std::string body;
    };
    // To a GET of this path and query, or a POST of the form, without a network.
    Answer answer(const std::string& target, const std::optional<std::string>& form);

private:
    struct Running;
    std::unique_ptr<Running> running;
};
