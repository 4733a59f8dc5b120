#include "ScriptedServer.h"

#include "proto/Answers.h"

class ScriptedServer::End : public net::Link {
public:
    End(ScriptedServer& server, std::shared_ptr<Line> line) : server(server), line(std::move(line)) {}
    void poll(double) override {
        if (!server.reachable) line->cut = true;
    }
    State state() const override { return line->cut ? State::closed : State::open; }
    std::string reason() const override { return "cut"; }
    void send(const net::Frame& frame) override {
        if (!line->cut) server.receive(frame);
    }
    std::optional<net::Frame> receive() override {
        if (line->cut || line->toClient.empty()) return {};
        auto frame = std::move(line->toClient.front());
        line->toClient.pop_front();
        return frame;
    }

private:
    ScriptedServer& server;
    std::shared_ptr<Line> line;
};

std::unique_ptr<net::Link> ScriptedServer::accept() {
    auto connection = std::make_shared<Line>();
    line = connection;
    ++connections;
    return std::make_unique<End>(*this, connection);
}

void ScriptedServer::push(const Message& message) {
    const auto number = static_cast<std::uint16_t>(wire::numberOf(*message.GetDescriptor()));
    line->toClient.push_back(outbox.add(number, message.SerializeAsString()));
}

wire::SLogin ScriptedServer::defaultLogin() {
    wire::SLogin login;
    login.set_server_time(1'700'000'000);
    login.set_session("secret");
    login.mutable_player_info()->set_player_id(7);
    return login;
}

void ScriptedServer::sendOutside(const Message& message) {
    line->toClient.push_back(
        {static_cast<std::uint16_t>(wire::numberOf(*message.GetDescriptor())), 0, message.SerializeAsString()});
}

void ScriptedServer::receive(const net::Frame& frame) {
    if (silent) return;
    if (beforeHandling) beforeHandling(frame);
    if (line->cut) return;
    if (frame.sequence == 0) return receiveOutside(frame);
    if (frame.sequence <= received) return;
    received = frame.sequence;
    handled.push_back(frame);
    answer(frame);
    if (afterHandling) afterHandling(frame);
}

void ScriptedServer::receiveOutside(const net::Frame& frame) {
    if (frame.number == wire::game_cmd::CReconnect) {
        wire::CReconnect request;
        request.ParseFromString(frame.body);
        wire::SReconnect reply;
        reply.set_ret(request.session() == login.session() ? resumeCode : wire::SESSION_EXPIRED);
        reply.set_received(received);
        sendOutside(reply);
        outbox.acknowledge(request.received());
        for (const net::Frame& missed : outbox.unacknowledged()) line->toClient.push_back(missed);
    } else if (frame.number == wire::game_cmd::CHeartBeat) {
        wire::SHeartBeat beat;
        beat.set_received(received);
        sendOutside(beat);
    } else {  // a login, or what comes before it
        handled.push_back(frame);
        if (frame.number == wire::game_cmd::CLogin || frame.number == wire::game_cmd::CCreatePlayer) sendOutside(login);
        if (afterHandling) afterHandling(frame);
    }
}

void ScriptedServer::answer(const net::Frame& frame) {
    const std::string name = wire::newMessage(frame.number)->GetDescriptor()->name();
    if (const auto prepared = answers.find(name); prepared != answers.end()) return push(*prepared->second);
    if (const int answer = wire::answerTo(frame.number)) push(*wire::newMessage(answer));
}
