#include "Player.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>

#include "engine/Patience.h"
#include "error_message.pb.h"

Player::Player(SteppedServer& server) : line(server.connect(network)) {}

Player::Player(int port) : socket(::socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    if (connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0) {
        throw std::runtime_error("the game server does not listen");
    }
}

Player::~Player() {
    if (!line) close(socket);
}

void Player::send(const google::protobuf::Message& request) {
    const auto number = std::uint16_t(wire::numberOf(*request.GetDescriptor()));
    sendBytes(net::encode({number, in_session ? ++sequence : 0, request.SerializeAsString()}));
}

void Player::sendBytes(const std::string& bytes) {
    if (!line) return void(::send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL));
    frames.add(bytes);
    while (const auto frame = frames.next()) line->send(*frame);
    line->poll(0);
}

net::Frame Player::receive() {
    if (line) {
        line->poll(0);
        if (auto frame = line->receive()) return *frame;
        throw std::runtime_error(line->state() == net::Link::State::closed ? "disconnected" : "no answer");
    }
    for (;;) {
        if (auto frame = frames.next()) return *frame;
        char bytes[16384];
        pollfd waiting{socket, POLLIN, 0};
        if (poll(&waiting, 1, std::chrono::milliseconds(patience).count()) != 1) throw std::runtime_error("no answer");
        const auto size = recv(socket, bytes, sizeof bytes, 0);
        if (size <= 0) throw std::runtime_error("disconnected");
        frames.add({bytes, std::size_t(size)});
    }
}

bool Player::isDisconnected() {
    try {
        for (;;) receive();
    } catch (const std::runtime_error& error) {
        return std::string(error.what()) == "disconnected";
    }
}

void Player::finish() {
    if (line) {
        ++network.cuts;
    } else {
        shutdown(socket, SHUT_WR);
    }
    isDisconnected();
}

wire::SLogin Player::login(const std::string& user_id, const std::string& name) {
    wire::CLogin request;
    request.set_user_id(user_id);
    request.set_token("a token");
    request.set_server_id(1);
    auto reply = ask<wire::SLogin>(request);
    if (reply.ret() == wire::CREATE_PLAYER && !name.empty()) {
        wire::CCreatePlayer creation;
        creation.set_name(name);
        creation.set_icon_id(6001);
        reply = ask<wire::SLogin>(creation);
    }
    id = reply.player_info().player_id();
    in_session = reply.ret() == wire::SUCCESS;
    return reply;
}
