#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "app/Shared.h"
#include "engine/net/Connection.h"
#include "proto/Messages.h"

namespace wire {
class CLogin;
}

// The client's one connection to the game server.
//
// A session begins with the login and outlives its connections: when one drops, the engine takes the session up again
// over a new one. Requests made meanwhile are held back, what got lost on the way is sent again by either end, and
// nothing is handled twice. Only when that fails does the player have to log in again.
class NetEngineModule {
public:
    // How a connection is made, and its settings. Tests put in their own.
    std::function<std::unique_ptr<net::Link>(const std::string& host, int port)> open;
    net::Connection::Options options;

    // What the player has to see: nothing, that the game goes on without a connection, that an answer is awaited, that
    // it is awaited without a connection and may be given up, or that only a new login helps. `reply` comes anew with
    // every request that is awaited.
    enum class Wait { none, offline, reply, stuck, lost };
    std::function<void(Wait)> onWait;
    // No session came about: the server did not answer, or the connection closed before the login was through.
    std::function<void()> onLoginFailed;
    // Says who wants to log in.
    std::function<void(wire::CLogin&)> nameAccount;

    NetEngineModule();

    // Connects and logs in; the answer arrives as SLogin.
    void connect(const std::string& ip, int port);
    bool isNetConnected() const { return link && link->state() == net::Link::State::open && !is_reconnecting; }

    // Called once a frame: everything below happens here, message handlers included.
    void tick(double dt);

    // Requests leave in the order of the calls. Without `waiting` the player goes on without waiting for the answer.
    void sendMessage(const google::protobuf::Message& request, bool waiting = true);

    // Any number may listen to a message: first the handlers, which write the state, then the screens. An owner listens
    // once, a later callback takes the place of its earlier one; it takes them all back in the end.
    enum Turn { handlers, screens };
    template <class Message, class Handler>
    void registerCallback(Handler handler, const void* owner = nullptr, Turn turn = handlers) {
        listen(wire::numberOf<Message>(), owner, turn,
               [handler = std::move(handler)](const google::protobuf::Message& message) mutable {
                   handler(static_cast<const Message&>(message));
               });
    }
    template <class Message>
    void unregisterCallback(const void* owner = nullptr) {
        forget(wire::numberOf<Message>(), owner);
    }
    void unregisterCallbacks(const void* owner);

    template <class Message>
    bool hasHandler() const {
        return hasHandler(wire::numberOf<Message>());
    }
    // For listeners of a reply that doesn't repeat what was asked: the request that it answers, if it answers one.
    template <class Request>
    const Request* answeredRequest() const {
        return dynamic_cast<const Request*>(beingAnswered.get());
    }

    // Whether a request is under way that it answers.
    template <class Reply>
    bool isAwaited() const {
        return isAwaited(wire::numberOf<Reply>());
    }

    void startHeartBeat();
    // The next heartbeat tells of it, since few guests come where nobody has been at hand for long.
    void noticeTouch() { touched = true; }

    // From the loss of a connection until the session goes on.
    bool is_reconnecting = false;
    // The session goes on: sends what was held back meanwhile.
    void checkMsgPool();
    // Tries a new connection at once, for a player who is tired of waiting.
    void reconnect();

    // True when the player waits for no answer.
    bool checkWaitingCount() const { return std::ranges::none_of(awaited, &Awaited::byPlayer); }

    void onEnterBackground();
    void onBackToForeground();

    // Drops the connection, the session and all that was to be sent.
    void reset();

private:
    using Receive = std::function<void(const google::protobuf::Message&)>;
    struct Callback {
        const void* owner;
        Turn turn;
        std::shared_ptr<Receive> receive;
    };
    struct Awaited {
        int answer;  // its number
        std::shared_ptr<const google::protobuf::Message> request;
        bool byPlayer;  // who can't go on without it
    };

    void listen(int number, const void* owner, Turn turn, Receive receive);
    void forget(int number, const void* owner);
    bool hasHandler(int number) const;
    bool isAwaited(int answer) const;

    void openLink();
    void greet();
    void sendNow(const google::protobuf::Message& message);
    void receive(const net::Frame& frame);
    void follow(const google::protobuf::Message& message);
    void deliver(int number, const google::protobuf::Message& message);
    void answered(int number);
    void tickHeartBeat(double dt);
    void beat();
    void tickReconnecting(double dt);
    void lost(const std::string& why);
    void giveUp();
    void show(Wait wait);

    std::string host;
    int port = 0;
    std::shared_ptr<net::Link> link;
    bool greeted = false;  // the first message of this connection is out

    int player_id = 0;  // of the session, 0 = none
    std::string session;
    net::Outbox outbox;
    std::uint32_t received = 0;  // sequence of the session's last message

    std::unordered_map<int, std::vector<Callback>> callbacks;  // by message, in their turn
    std::vector<Awaited> awaited;
    std::shared_ptr<const google::protobuf::Message> beingAnswered;
    Wait shown = Wait::none;

    bool heartBeat = false;
    double sinceBeat = 0;
    bool touched = false;  // since the last beat
    double silence = 0;    // since anything arrived, as far as anything was to come
    // Seconds without a session that works, until the next try, and between two tries.
    double reconnecting = 0, nextTry = 0, pause = 0;
    double playerWaited = 0;  // of these
};
inline Shared<NetEngineModule> NetEngine;
