#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/text/Catalogue.h"
#include "server/payments.h"
#include "server/transfer.h"

// What the client asks for over HTTP: updates, the list of servers, the files of activities, and places for its
// reports.
//
//   /update/    project.manifest, version.manifest, server_list.json and update packages
//   /activity/  ClientActivity<id>.json
//   /pay        a test purchase, which charges nothing
//   /device_check  whether an account is still this device's, and the way of a restaurant to another device
//   /log  /install_log  /push  and pages for the browser
class HttpServices {
public:
    struct Settings {
        std::filesystem::path root;           // of the project
        std::function<std::int64_t()> clock;  // Unix seconds
        std::filesystem::path update;  // a folder whose files take the place of the built-in answers; may be empty
        std::string game_host = "127.0.0.1";  // it and its port are what the list of servers names
        int game_port = 0;
        std::uint16_t port = 0;                   // 0 = any free one
        std::filesystem::path data = ":memory:";  // file of what the services remember
        bool listens = true;                      // false: only answer() leads to the services
        // Takes an order to the game. Nothing when it is not known what became of it.
        std::function<std::optional<Receipt>(const Order&)> book{};
        engine::Catalogue language = {};
        int zone = 9;  // hours ahead of UTC
        // Brings the restaurant that the code belongs to to the device.
        std::function<std::optional<Moved>(const std::string& inherit_code, const std::string& machine_info)> move{};
    };
    explicit HttpServices(const Settings& settings);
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
