#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>

// What the client asks for over HTTP: updates, the list of servers, the files of activities, and places for its
// reports.
//
//   /update/    project.manifest, version.manifest, server_list.json and update packages
//   /activity/  ClientActivity<id>.json
//   /log  /install_log  /device_check  /push  and pages for the browser
class HttpServices {
public:
    struct Settings {
        std::filesystem::path root;    // of the project
        std::filesystem::path update;  // a folder whose files take the place of the built-in answers; may be empty
        int game_port = 0;
        std::uint16_t port = 0;  // 0 = any free one
    };
    explicit HttpServices(const Settings& settings);
    ~HttpServices();

    int port() const;

private:
    struct Running;
    std::unique_ptr<Running> running;
};
