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
// A session begins with the login and outlives its connections: when one drops, the engine resumes the session over a
// new one. Requests made meanwhile are held back, each end sends again what got lost on the way, and nothing is handled
// twice. Only if that fails does the player have to log in again.
class NetEngineModule {
public:
    // How a connection is made, and its settings. Tests put in their own.
    std::function<std::unique_ptr<net::Link>(const std::string& host, int port)> open;
    net::Connection::Options options;

    // What the player has to see of the connection's state.
    //   none     nothing
    //   offline  the game goes on without a connection
    //   reply    he waits for an answer; reported again for every such request
    //   stuck    he has waited for long, without a connection: he may reconnect at once, or start the game again
    //   lost     the session is over, and only a new login helps
    enum class Wait { none, offline, reply, stuck, lost };
    std::function<void(Wait)> onWait;
    // Called when the login has failed: the server did not answer, or the connection closed before the session began.
    std::function<void()> onLoginFailed;
    // Writes into the login request which account wants to log in.
    std::function<void(wire::CLogin&)> nameAccount;

    NetEngineModule();

    // Connects and logs in; the answer arrives as SLogin.
    void connect(const std::string& ip, int port);
    bool isNetConnected() const { return link && link->state() == net::Link::State::open && !is_reconnecting; }

    // Called once a frame: everything below happens here, message handlers included.
    void tick(double dt);

    // Requests leave in the order of the calls. Unless `waiting`, the player can go on before the answer has come.
    void sendMessage(const google::protobuf::Message& request, bool waiting = true);

    // A message can have any number of listeners: first the handlers, which write the state, then the screens. Each
    // owner has one callback for a message, which a later one replaces, and must unregister it in the end.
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
    // The request that the current message answers; null if it answers none. For listeners of a reply that doesn't
    // repeat what was asked.
    template <class Request>
    const Request* answeredRequest() const {
        return dynamic_cast<const Request*>(beingAnswered.get());
    }

    // Whether a request that is answered by this message is under way.
    template <class Reply>
    bool isAwaited() const {
        return isAwaited(wire::numberOf<Reply>());
    }

    void startHeartBeat();
    // Makes the next heartbeat report that the player has touched the screen. The server sends few guests to a
    // restaurant whose owner hasn't touched it for long.
    void noticeTouch() { touched = true; }

    // True from the loss of a connection until the session has been resumed.
    bool is_reconnecting = false;
    // To be called once the session has been resumed: sends all requests that the server hasn't received.
    void checkMsgPool();
    // Tries a new connection at once, for a player who is tired of waiting.
    void reconnect();

    // True when the player waits for no answer.
    bool checkWaitingCount() const;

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
        int answer;  // number of the message that answers it
        std::shared_ptr<const google::protobuf::Message> request;
        bool byPlayer;  // he can't go on without the answer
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
    bool greeted = false;  // the first message of this connection has been sent

    int player_id = 0;  // of the session, 0 = none
    std::string session;
    net::Outbox outbox;
    std::uint32_t received = 0;  // sequence of the session's last message

    std::unordered_map<int, std::vector<Callback>> callbacks;  // by number of the message, in order of Turn
    std::vector<Awaited> awaited;
    std::shared_ptr<const google::protobuf::Message> beingAnswered;
    Wait shown = Wait::none;

    bool heartBeat = false;
    double sinceBeat = 0;
    bool touched = false;  // since the last beat
    double silence = 0;    // seconds since the last message, counted only while one is due
    // In seconds: how long the session has been interrupted, the time until the next try to reconnect, and the pause
    // between two tries.
    double reconnecting = 0, nextTry = 0, pause = 0;
    double playerWaited = 0;  // seconds of the interruption for which the player has waited for an answer
};
inline Shared<NetEngineModule> NetEngine;
