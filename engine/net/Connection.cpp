#include "engine/net/Connection.h"

#include <algorithm>
#include <array>
#include <boost/asio.hpp>
#include <boost/asio/ssl.hpp>
#include <chrono>
#include <deque>
#include <future>
#include <list>
#include <thread>
#include <vector>

#include "engine/net/OwnMachine.h"

namespace net {

namespace asio = boost::asio;
using asio::ip::tcp;
using Error = boost::system::error_code;

namespace {

// The most reads in one poll(), so that a server that never stops sending can't hold up the game.
constexpr int readsAPoll = 16;

// After this time, in seconds, the next address is tried in parallel. An address may lead nowhere without an error, as
// happens where only IPv4 or only IPv6 works.
constexpr double headStart = 0.25;

using Addresses = std::vector<asio::ip::address>;

Addresses numeric(const std::vector<std::string>& texts) {
    Addresses addresses;
    for (const std::string& text : texts) addresses.push_back(asio::ip::make_address(text));
    return addresses;
}

// Looking up a name may take long and can't be cancelled, so it runs on a thread of its own. If the connection is
// closed meanwhile, the result is dropped.
std::future<Addresses> lookUp(const std::string& host, const Addresses& known) {
    std::promise<Addresses> found;
    auto future = found.get_future();
    if (!known.empty()) {
        found.set_value(known);
        return future;
    }
    Error not_numeric;
    if (const auto address = asio::ip::make_address(host, not_numeric); !not_numeric) {
        found.set_value({address});
        return future;
    }
    std::thread([host, found = std::move(found)]() mutable {
        asio::io_context io;
        Error error;
        Addresses addresses;
        for (const auto& entry : tcp::resolver(io).resolve(host, "", error))
            addresses.push_back(entry.endpoint().address());
        found.set_value(std::move(addresses));
    }).detach();
    return future;
}

}  // namespace

class Connection::Socket {
public:
    Socket(const std::string& host, int port, const Options& options)
        : reader(options.maxBody),
          host(host),
          port(port),
          options(options),
          addresses(lookUp(host, numeric(options.addresses))) {}

    ~Socket() {
        if (!stream.next_layer().is_open()) return;
        if (state == State::open && secure) {
            stream.async_shutdown([](Error) {});
            io.poll();
        }
        Error ignored;
        stream.next_layer().shutdown(tcp::socket::shutdown_both, ignored);
    }

    void poll(double dt) {
        if (state == State::closed) return;
        if (state == State::connecting) {
            waited += dt;
            if (addresses.valid() && addresses.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
                connect(addresses.get());
            if (!untried.empty() && waited >= nextTry) tryNextAddress();
            if (waited >= options.connectTime) return close("no answer");
        }
        reads = readsAPoll;
        if (paused) read();
        io.restart();
        io.poll();
    }

    void send(const Frame& frame) {
        if (state == State::closed) return;
        queued += encode(frame);
        write();
    }

    void close(const std::string& why) {
        if (state == State::closed) return;
        state = State::closed;
        reason = why;
        tries.clear();
        Error ignored;
        stream.next_layer().close(ignored);
    }

    State state = State::connecting;
    std::string reason;
    FrameReader reader;

private:
    void connect(const Addresses& found) {
        if (found.empty()) return close("unknown address");
        for (const auto& address : found) untried.emplace_back(address, static_cast<std::uint16_t>(port));
        secure = !isOwnName(host) || !std::ranges::all_of(found, &asio::ip::address::is_loopback);
    }

    void tryNextAddress() {
        nextTry = waited + headStart;
        tcp::socket& tried = tries.emplace_back(io);
        tried.async_connect(untried.front(), [this, &tried](Error error) {
            if (tries.empty()) return;  // another was faster
            if (!error) return connected(std::move(tried));
            nextTry = 0;
            if (++failedTries == tries.size() && untried.empty()) close(error.message());
        });
        untried.pop_front();
    }

    void connected(tcp::socket&& first) {
        stream.next_layer() = std::move(first);
        tries.clear();
        untried.clear();
        Error ignored;
        stream.next_layer().set_option(tcp::no_delay(true), ignored);
        if (secure)
            handshake();
        else
            opened();
    }

    void handshake() {
        Error error;
        if (options.authorities.empty())
            tls.set_default_verify_paths(error);
        else
            tls.load_verify_file(options.authorities, error);
        if (error) return close("certificates to trust: " + error.message());
        SSL_set_tlsext_host_name(stream.native_handle(), host.c_str());
        stream.set_verify_mode(asio::ssl::verify_peer);
        stream.set_verify_callback(asio::ssl::host_name_verification(host));
        stream.async_handshake(asio::ssl::stream_base::client, [this](Error failed) {
            if (failed) return close("TLS: " + failed.message());
            opened();
        });
    }

    void opened() {
        state = State::open;
        read();
        write();
    }

    template <class Operation>
    void withStream(Operation operation) {
        if (secure)
            operation(stream);
        else
            operation(stream.next_layer());
    }

    void read() {
        paused = reads <= 0;
        if (paused || state != State::open) return;
        --reads;
        withStream([this](auto& from) {
            from.async_read_some(asio::buffer(chunk), [this](Error error, std::size_t size) {
                reader.add({chunk.data(), size});
                if (error) return close(error == asio::error::eof ? "closed by the server" : error.message());
                read();
            });
        });
    }

    void write() {
        if (state != State::open || !writing.empty() || queued.empty()) return;
        writing.swap(queued);
        withStream([this](auto& to) {
            asio::async_write(to, asio::buffer(writing), [this](Error error, std::size_t) {
                writing.clear();
                if (error) return close(error.message());
                write();
            });
        });
    }

    const std::string host;
    const int port;
    const Options options;
    double waited = 0;
    std::future<Addresses> addresses;

    asio::io_context io;
    std::deque<tcp::endpoint> untried;
    std::list<tcp::socket> tries;  // attempts to connect, until one has succeeded
    std::size_t failedTries = 0;
    double nextTry = 0;
    asio::ssl::context tls{asio::ssl::context::tls_client};
    asio::ssl::stream<tcp::socket> stream{io, tls};
    bool secure = false;
    int reads = 0;
    bool paused = false;
    std::array<char, 1 << 16> chunk;
    std::string queued, writing;
};

Connection::Connection(const std::string& host, int port, const Options& options)
    : socket(std::make_unique<Socket>(host, port, options)) {}

Connection::~Connection() = default;

void Connection::poll(double dt) { socket->poll(dt); }

Link::State Connection::state() const { return socket->state; }

std::string Connection::reason() const { return socket->reason; }

void Connection::send(const Frame& frame) { socket->send(frame); }

std::optional<Frame> Connection::receive() {
    auto frame = socket->reader.next();
    if (socket->reader.broken()) socket->close("a frame over the limit");
    return frame;
}

}  // namespace net
