#include "app/net/NetEngine.h"

#include <algorithm>

#include "app/net/Bounds.h"
#include "app/net/CFightData.h"
#include "engine/Log.h"
#include "engine/scene/Guard.h"
#include "error_message.pb.h"
#include "login.pb.h"
#include "proto/Answers.h"

using engine::log;
using google::protobuf::Message;

namespace {

constexpr double beatEvery = 10;       // seconds between two heartbeats
constexpr double longestSilence = 18;  // seconds; a connection that owes an answer for longer is dead
constexpr double silenceAfterBackground = 5;
constexpr double longestPause = 8;   // between two tries to reconnect
constexpr double sessionLife = 600;  // seconds without a connection, after which the server drops the session
// For how many seconds the player isn't told of a lost connection: while he waits for nothing, and while he waits for
// an answer.
constexpr double unnoticed = 4, patience = 10;

// Whether the message changes the account that the device remembers. Such a message is ignored if nobody asked for it.
bool changesAccount(int answer) { return answer == wire::game_cmd::SLogin || answer == wire::game_cmd::SGuestBind; }

// Whether the server can't resume the session yet, but still has it.
bool isPutOff(const Message& message) {
    const auto* back = dynamic_cast<const wire::SReconnect*>(&message);
    return back && back->ret() == wire::SERVER_ERROR;
}

}  // namespace

NetEngineModule::NetEngineModule()
    : open([this](const std::string& host, int port) {
          return std::make_unique<net::Connection>(host, port, options);
      }) {}

void NetEngineModule::connect(const std::string& ip, int port) {
    reset();
    host = ip;
    this->port = port;
    openLink();
}

void NetEngineModule::openLink() {
    link = open(host, port);
    greeted = false;
    silence = 0;
}

void NetEngineModule::reset() {
    link.reset();
    player_id = 0;
    session.clear();
    outbox = {};
    received = 0;
    awaited.clear();
    heartBeat = false;
    is_reconnecting = false;
    reconnecting = pause = playerWaited = 0;
    show(Wait::none);
}

void NetEngineModule::sendMessage(const Message& request, bool waiting) {
    const int number = wire::numberOf(*request.GetDescriptor());
    if (!link && !is_reconnecting) return log("not connected: {} is not sent", request.GetDescriptor()->name());
    CFightData.note("> ", request.GetDescriptor()->name());
    if (player_id) {
        const net::Frame& frame = outbox.add(static_cast<std::uint16_t>(number), request.SerializeAsString());
        if (!is_reconnecting) link->send(frame);
    } else {
        sendNow(request);
    }
    if (const int answer = wire::answerTo(number)) {
        const std::shared_ptr<Message> copy(request.New());
        copy->CopyFrom(request);
        awaited.push_back({answer, copy, waiting});
        if (waiting) show(Wait::reply);
    }
}

// Sends a message outside of the session: it has no sequence, and isn't sent again if it gets lost.
void NetEngineModule::sendNow(const Message& message) {
    const auto number = static_cast<std::uint16_t>(wire::numberOf(*message.GetDescriptor()));
    link->send({number, 0, message.SerializeAsString()});
}

void NetEngineModule::tick(double dt) {
    if (is_reconnecting) tickReconnecting(dt);
    // A handler may end this connection, or start another one.
    const std::shared_ptr<net::Link> current = link;
    if (!current) return;
    current->poll(dt);
    if (current->state() == net::Link::State::open && !greeted) greet();
    // Silence counts only while an answer is due. A new player may take any time to choose his name.
    const bool isOwedAnswer = heartBeat || is_reconnecting || !checkWaitingCount();
    silence = isOwedAnswer ? silence + dt : 0;
    while (current == link) {
        const auto frame = current->receive();
        if (!frame) break;
        silence = 0;
        receive(*frame);
    }
    if (current != link) return;
    if (current->state() == net::Link::State::closed) return lost(current->reason());
    if (heartBeat) tickHeartBeat(dt);
    if (silence > longestSilence) lost("no answer");
}

void NetEngineModule::greet() {
    greeted = true;
    if (player_id) {
        wire::CReconnect request;
        request.set_player_id(player_id);
        request.set_session(session);
        request.set_received(received);
        return sendNow(request);
    }
    wire::CLogin request;
    if (nameAccount) nameAccount(request);
    sendMessage(request);
}

void NetEngineModule::receive(const net::Frame& frame) {
    if (frame.sequence) {
        if (frame.sequence <= received) return;  // handled before the connection dropped
        if (frame.sequence != received + 1) return lost("a message is missing");
    }
    auto message = wire::newMessage(frame.number);
    if (!message)
        log("message {} is unknown: the server is newer", frame.number);
    else if (changesAccount(frame.number) && !isAwaited(frame.number)) {
        log("{} is not heard: nobody asked for it", message->GetDescriptor()->name());
        message.reset();
    } else if (!message->ParseFromString(frame.body))
        return lost("broken " + message->GetDescriptor()->name());
    else if (cutToBounds(*message))
        log("{} was cut to its bounds", message->GetDescriptor()->name());
    if (message && isPutOff(*message)) return lost("the server can't go on yet");
    if (message) follow(*message);
    if (frame.sequence) {
        received = frame.sequence;
        reconnecting = pause = 0;
    }
    if (!message) return;
    if (frame.sequence) CFightData.note("< ", message->GetDescriptor()->name());
    answered(frame.number);
    deliver(frame.number, *message);
    beingAnswered.reset();
}

// Takes what the engine itself needs from a message, before its handlers get it.
void NetEngineModule::follow(const Message& message) {
    if (const auto* login = dynamic_cast<const wire::SLogin*>(&message)) {
        if (login->ret() != wire::SUCCESS) return;
        player_id = login->player_info().player_id();
        session = login->session();
        outbox = {};
        received = 0;
    } else if (const auto* back = dynamic_cast<const wire::SReconnect*>(&message)) {
        if (back->ret() != wire::SUCCESS) return reset();
        outbox.acknowledge(back->received());
    } else if (const auto* beat = dynamic_cast<const wire::SHeartBeat*>(&message)) {
        outbox.acknowledge(beat->received());
        reconnecting = pause = 0;
    } else if (dynamic_cast<const wire::SKickOff*>(&message)) {
        reset();
    }
}

void NetEngineModule::deliver(int number, const Message& message) {
    // A callback may unregister others, or itself. Callbacks registered meanwhile, e.g. by a screen that a handler
    // opens, don't get this message: the screen shows its outcome already.
    for (const Callback& callback : std::vector(callbacks[number])) {
        if (std::ranges::count(callbacks[number], callback.receive, &Callback::receive) == 0) continue;
        engine::guarded("a message handler", [&] { (*callback.receive)(message); });
    }
}

bool NetEngineModule::isAwaited(int answer) const { return std::ranges::count(awaited, answer, &Awaited::answer) > 0; }

void NetEngineModule::answered(int number) {
    const auto waiting = std::ranges::find(awaited, number, &Awaited::answer);
    if (waiting == awaited.end()) return;
    beingAnswered = waiting->request;
    awaited.erase(waiting);
    if (checkWaitingCount()) show(Wait::none);
}

void NetEngineModule::listen(int number, const void* owner, Turn turn, Receive receive) {
    forget(number, owner);
    auto& listeners = callbacks[number];
    listeners.insert(std::ranges::upper_bound(listeners, turn, {}, &Callback::turn),
                     {owner, turn, std::make_shared<Receive>(std::move(receive))});
}

void NetEngineModule::forget(int number, const void* owner) {
    std::erase_if(callbacks[number], [&](const Callback& callback) { return callback.owner == owner; });
}

void NetEngineModule::unregisterCallbacks(const void* owner) {
    for (const auto& [number, listeners] : callbacks) forget(number, owner);
}

bool NetEngineModule::hasHandler(int number) const {
    const auto listeners = callbacks.find(number);
    return listeners != callbacks.end() && std::ranges::count(listeners->second, handlers, &Callback::turn) > 0;
}

void NetEngineModule::startHeartBeat() {
    heartBeat = true;
    sinceBeat = 0;
}

void NetEngineModule::tickHeartBeat(double dt) {
    sinceBeat += dt;
    if (sinceBeat >= beatEvery) beat();
}

void NetEngineModule::beat() {
    sinceBeat = 0;
    wire::CHeartBeat beat;
    beat.set_received(received);
    beat.set_touched(std::exchange(touched, false));
    sendNow(beat);
}

void NetEngineModule::lost(const std::string& why) {
    log("connection lost: {}", why);
    link.reset();
    heartBeat = false;
    if (!player_id) {
        reset();
        if (onLoginFailed) onLoginFailed();
        return;
    }
    is_reconnecting = true;
    nextTry = pause;
}

void NetEngineModule::tickReconnecting(double dt) {
    reconnecting += dt;
    if (reconnecting > sessionLife) return giveUp();
    playerWaited = checkWaitingCount() ? 0 : playerWaited + dt;
    if (playerWaited > patience) show(Wait::stuck);
    if (checkWaitingCount() && reconnecting > unnoticed) show(Wait::offline);
    if (link) return;
    nextTry -= dt;
    if (nextTry > 0) return;
    openLink();
    pause = std::clamp(2 * pause, 1.0, longestPause);
}

void NetEngineModule::giveUp() {
    reset();
    show(Wait::lost);
}

void NetEngineModule::reconnect() {
    if (link && player_id) lost("given up by the player");
    nextTry = playerWaited = 0;
    if (shown == Wait::stuck) show(Wait::reply);
}

void NetEngineModule::checkMsgPool() {
    is_reconnecting = false;
    if (!link) return;
    for (const net::Frame& frame : outbox.unacknowledged()) link->send(frame);
    if (shown != Wait::reply) show(checkWaitingCount() ? Wait::none : Wait::reply);
    if (awaited.empty()) return;
    // The server answers in order: a request that is still open when this heartbeat is answered will never be.
    registerCallback<wire::SHeartBeat>(
        [this, before = awaited](const auto&) {
            forget(wire::numberOf<wire::SHeartBeat>(), &awaited);
            const auto isOld = [&](const Awaited& one) {
                return std::ranges::count(before, one.request, &Awaited::request) > 0;
            };
            if (std::erase_if(awaited, isOld) > 0 && checkWaitingCount()) show(Wait::none);
        },
        &awaited);
    beat();
}

// The system may suspend the game from here on, so the server is told now which messages have arrived.
void NetEngineModule::onEnterBackground() {
    if (heartBeat && link) beat();
}

// The device may have closed the connection meanwhile without telling the game. So a heartbeat is sent at once, and its
// answer is awaited for less time than usual.
void NetEngineModule::onBackToForeground() {
    if (!heartBeat || !link) return;
    beat();
    silence = longestSilence - silenceAfterBackground;
}

void NetEngineModule::show(Wait wait) {
    if (wait == shown && wait != Wait::reply) return;
    shown = wait;
    if (onWait) onWait(wait);
}

bool NetEngineModule::checkWaitingCount() const { return std::ranges::none_of(awaited, &Awaited::byPlayer); }
