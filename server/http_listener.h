#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

// Takes HTTP requests from this machine's network, one a connection. Only a whole one costs a thread, so whoever keeps
// silent, sends drop by drop or doesn't read holds up nobody else.
class HttpListener {
public:
    // From the whole request to the whole reply; called on several threads.
    using Answer = std::function<std::string(const std::string& request)>;
    // Port 0 is any free one. Throws when the port is taken.
    HttpListener(std::uint16_t port, Answer answer);
    ~HttpListener();

    int port() const;

private:
    struct Network;
    std::unique_ptr<Network> network;
};
