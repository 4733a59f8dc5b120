#pragma once

#include <google/protobuf/message.h>

#include <string>

#include "SteppedServer.h"
#include "engine/net/Frame.h"
#include "login.pb.h"
#include "proto/Messages.h"

// A client of the game server that does and says only what a test tells it.
class Player {
public:
    explicit Player(SteppedServer& server);
    explicit Player(int port);  // of a server that runs as a program
    ~Player();
    Player(const Player&) = delete;

    void send(const google::protobuf::Message& request);
    void sendBytes(const std::string& bytes);
    // Waits for the next message; throws when none comes.
    net::Frame receive();
    // Whether the server has hung up, whatever it said before.
    bool isDisconnected();
    // Says nothing more, and waits until the server has dealt with everything.
    void finish();

    // Reads all that a stepped server has sent by now. Returns the messages of this type, and skips the others.
    template <class Message>
    std::vector<Message> received() {
        std::vector<Message> found;
        while (const auto frame = line->receive()) {
            if (frame->number == wire::numberOf<Message>()) found.emplace_back().ParseFromString(frame->body);
        }
        return found;
    }
    // Returns the next message of this type, and skips what comes before it.
    template <class Message>
    Message next() {
        for (;;) {
            const net::Frame frame = receive();
            if (frame.number != wire::numberOf<Message>()) continue;
            Message message;
            message.ParseFromString(frame.body);
            return message;
        }
    }
    template <class Reply>
    Reply ask(const google::protobuf::Message& request) {
        send(request);
        return next<Reply>();
    }

    // Logs in as this user, and makes the player if there is none.
    wire::SLogin login(const std::string& user_id, const std::string& name = "");

    int id = 0;  // the player's id, known after the login

private:
    SteppedServer::Network network;
    std::unique_ptr<net::Link> line;
    int socket = -1;
    net::FrameReader frames;
    std::uint32_t sequence = 0;  // of the last request of the session, 0 = no session yet
    bool in_session = false;
};
