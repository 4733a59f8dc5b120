#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/Frame.h"

namespace net {

// The interface of a connection to a server. None of its functions blocks: poll() sends and receives what it can.
class Link {
public:
    enum class State { connecting, open, closed };

    virtual ~Link() = default;
    virtual void poll(double dt) = 0;
    virtual State state() const = 0;
    // Why the connection closed, for the log.
    virtual std::string reason() const = 0;
    virtual void send(const Frame& frame) = 0;
    // Returns the next frame that has arrived. Frames that came before the connection closed can still be read.
    virtual std::optional<Frame> receive() = 0;
};

// A connection over TCP. It uses TLS unless the host is this machine, under one of its own names (see OwnMachine.h).
// Destroying it closes it.
class Connection : public Link {
public:
    struct Options {
        double connectTime = 10;               // seconds, the TLS handshake included
        std::size_t maxBody = longestBody;     // a longer frame closes the connection
        std::string authorities{};             // file of the certificates to trust; "" = those of the device
        std::vector<std::string> addresses{};  // of the host, where they are known; else they are looked up
    };

    Connection(const std::string& host, int port, const Options& options);
    ~Connection() override;

    void poll(double dt) override;
    State state() const override;
    std::string reason() const override;
    void send(const Frame& frame) override;
    std::optional<Frame> receive() override;

private:
    class Socket;
    std::unique_ptr<Socket> socket;
};

}  // namespace net
