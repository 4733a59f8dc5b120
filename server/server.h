#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

// The game server: the game on one port of this machine, its HTTP services on another.
class Server {
public:
    struct Settings {
        std::filesystem::path data = "data";  // folder of the players
        std::filesystem::path root = ".";     // of the project, with the static tables
        std::filesystem::path update;         // hot-update files; may be empty
        std::uint16_t port = 0;               // 0 = any free one
        std::uint16_t http_port = 0;
        std::string public_host;  // where players elsewhere reach the game; empty = they are all on this machine
        std::uint16_t public_port = 0;
        int pace = 1;          // how many times as often as usual guests come
        int clock_offset = 0;  // seconds added to the server's clock
        int parent = 0;        // the process that the server ends with; 0 = none
    };
    explicit Server(const Settings& settings);
    ~Server();

    int port() const;
    int httpPort() const;
    // Serves until stop(), SIGTERM or SIGINT, or the end of the parent process.
    void run();
    void stop();  // from any thread

private:
    struct Network;
    std::unique_ptr<Network> network;
};
