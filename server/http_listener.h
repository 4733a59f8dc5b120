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
    struct Request {
        std::string target;   // the path and the query
        std::string body{};   // of a POST
        std::string range{};  // the part of a file that is asked for, as "bytes=100-"
    };
    struct Reply {
        int status = 200;
        std::string fields{};  // of the head, a line each
        std::string body{};
        // It follows the body piece by piece: many may fetch a large one at once.
        std::ifstream file{};
        std::uint64_t rest = 0;  // of the file, from where it stands
    };
    using Answer = std::function<Reply(const Request& request)>;  // called on several threads
    // Port 0 is any free one. Throws when the port is taken.
    HttpListener(std::uint16_t port, Answer answer);
    ~HttpListener();

    int port() const;

private:
    struct Network;
    std::unique_ptr<Network> network;
};
