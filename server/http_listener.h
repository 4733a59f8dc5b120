#pragma once

#include <cstdint>
#include <fstream>
#include <functional>
#include <memory>
#include <string>

// Takes HTTP requests from this machine only, one per connection. A request takes up a thread only once it is complete.
// So a client that stays silent, sends drop by drop or doesn't read holds up nobody else.
class HttpListener {
public:
    struct Request {
        std::string target;   // the path and the query
        std::string body{};   // of a POST
        std::string range{};  // the part of a file that is asked for, as "bytes=100-"
    };
    struct Reply {
        int status = 200;
        std::string fields{};  // more header lines, each with its line break
        std::string body{};
        // Sent after the body, piece by piece, as many clients may fetch a large file at once.
        std::ifstream file{};
        std::uint64_t rest = 0;  // how many bytes of the file to send, from its current position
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
