#pragma once

#include <cstdint>
#include <fstream>
#include <functional>
#include <memory>
#include <string>

// Takes HTTP requests from this machine's network, one a connection. Only a whole one costs a thread, so whoever keeps
// silent, sends drop by drop or doesn't read holds up nobody else.
class HttpListener {
public:
    // The file follows the bytes piece by piece: many may fetch a large one at once.
    struct Reply {
        std::string bytes;
        std::ifstream file{};
        std::uint64_t rest = 0;  // of the file, from where it stands
    };
    // From the whole request to the whole reply; called on several threads.
    using Answer = std::function<Reply(const std::string& request)>;
    // Port 0 is any free one. Throws when the port is taken.
    HttpListener(std::uint16_t port, Answer answer);
    ~HttpListener();

    int port() const;

private:
    struct Network;
    std::unique_ptr<Network> network;
};
