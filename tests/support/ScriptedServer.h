#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/net/Connection.h"
#include "error_message.pb.h"
#include "login.pb.h"
#include "proto/Messages.h"

// The other end of the client's connection, without a network: logs the player in, keeps the session over lost
// connections, and answers each request with an empty success.
class ScriptedServer {
public:
    using Message = google::protobuf::Message;

    // Makes the link for the client's next connection.
    std::unique_ptr<net::Link> accept();

    void push(const Message& message);
    // Sends a frame as it is, outside of the session.
    void pushRaw(net::Frame frame) { line->toClient.push_back(std::move(frame)); }
    void cut() { line->cut = true; }

    template <class Request>
    std::vector<Request> requests() const {
        std::vector<Request> found;
        for (const net::Frame& frame : handled) {
            if (frame.number == wire::numberOf<Request>()) found.emplace_back().ParseFromString(frame.body);
        }
        return found;
    }

    std::vector<net::Frame> handled;  // each request once, as a server must handle it
    std::function<void(const net::Frame&)> beforeHandling, afterHandling;
    wire::SLogin login = defaultLogin();
    std::map<std::string, std::shared_ptr<Message>> answers;  // by request, in place of an empty success
    bool reachable = true, silent = false;
    int resumeCode = 0;  // the result code for a client that resumes its session
    int connections = 0;

private:
    struct Line {
        std::deque<net::Frame> toClient;
        bool cut = false;
    };

    class End;

    static wire::SLogin defaultLogin();
    void sendOutside(const Message& message);
    void receive(const net::Frame& frame);
    void receiveOutside(const net::Frame& frame);
    void answer(const net::Frame& frame);

    std::shared_ptr<Line> line;
    net::Outbox outbox;
    std::uint32_t received = 0;
};
