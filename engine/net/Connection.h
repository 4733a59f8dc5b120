#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/Frame.h"

namespace net {

// One connection to a server, as whoever talks over it sees it. Nothing here blocks: poll() moves what can be moved.
class Link {
public:
    enum class State { connecting, open, closed };

    virtual ~Link() = default;
    virtual void poll(double dt) = 0;
    virtual State state() const = 0;
    // Why it closed, for the log.
    virtual std::string reason() const = 0;
    virtual void send(const Frame& frame) = 0;
    // The next frame that has arrived. What came before the connection closed can still be read.
    virtual std::optional<Frame> receive() = 0;
};

// Over TCP; with TLS unless the host is this very machine, by its own name. Destroying it closes it.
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
