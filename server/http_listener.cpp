#include "server/http_listener.h"

#include <atomic>
#include <boost/asio.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/string_body.hpp>
#include <thread>

#include "engine/Log.h"

namespace asio = boost::asio;
namespace http = boost::beast::http;
using asio::ip::tcp;
using Error = boost::system::error_code;

namespace {

constexpr std::size_t longestHead = 16 << 10, longestBody = 1 << 20, piece = 64 << 10;
constexpr std::size_t mostConnections = 256;
constexpr int answeringThreads = 4;
// A client sends its request one frame after it has connected, and its first frame can take seconds.
constexpr auto timeToAsk = std::chrono::seconds(15);
constexpr std::size_t slowestReader = 10'000;  // bytes a second

}  // namespace

struct HttpListener::Network {
    struct Connection {
        explicit Connection(tcp::socket accepted) : stream(std::move(accepted)) {
            parser.header_limit(longestHead);
            parser.body_limit(longestBody);
        }

        boost::beast::tcp_stream stream;
        asio::streambuf buffer{longestHead};
        http::request_parser<http::string_body> parser;
        Reply reply;
        bool hasAsked = false;
        std::atomic<bool> isOver = false;
    };
    using Held = std::shared_ptr<Connection>;

    Network(std::uint16_t port, Answer answer)
        : answer(std::move(answer)), acceptor(io, tcp::endpoint(asio::ip::address_v4::loopback(), port)) {
        accept();
        thread = std::thread([this] { io.run(); });
    }
    ~Network() {
        io.stop();
        thread.join();
        workers.stop();
        workers.join();
    }

    void accept() {
        acceptor.async_accept([this](Error error, tcp::socket socket) {
            if (error) return acceptLater();  // usually because there are no sockets left
            makeRoom();
            const auto connection = std::make_shared<Connection>(std::move(socket));
            connections.push_back(connection);
            read(connection);
            accept();
        });
    }
    void acceptLater() {
        pause.expires_after(std::chrono::seconds(1));
        pause.async_wait([this](Error error) {
            if (!error) accept();
        });
    }

    // If there are too many connections, closes the oldest that hasn't sent its request yet, or else the oldest of all.
    void makeRoom() {
        std::erase_if(connections, [](const auto& connection) { return connection.expired(); });
        if (connections.size() < mostConnections) return;
        auto idle = std::ranges::find_if(connections, [](const auto& known) {
            const Held connection = known.lock();  // null if a worker has just released it
            return !connection || !connection->hasAsked;
        });
        if (idle == connections.end()) idle = connections.begin();
        if (const Held connection = idle->lock()) {
            connection->isOver = true;
            connection->stream.close();
        }
        connections.erase(idle);
    }

    // The parser limits the length of each header line, but not their number. So it gets the head only if all of it
    // fits into the buffer.
    void read(const Held& connection) {
        connection->stream.expires_after(timeToAsk);
        asio::async_read_until(connection->stream, connection->buffer, "\r\n\r\n",
                               [this, connection](Error error, std::size_t) {
                                   if (error == asio::error::not_found) return refuse(connection, 431);
                                   if (!error) readOn(connection);
                               });
    }
    void readOn(const Held& connection) {
        auto& parser = connection->parser;
        Error error;
        connection->buffer.consume(parser.put(connection->buffer.data(), error));
        if (error || parser.is_done()) return heard(connection, error);
        http::async_read(connection->stream, connection->buffer, parser,
                         [this, connection](Error error, std::size_t) { heard(connection, error); });
    }
    void heard(const Held& connection, Error error) {
        using enum http::verb;
        connection->hasAsked = true;
        const auto& request = connection->parser.get();
        if (error) return refuse(connection, error == http::error::body_limit ? 413 : 400);
        if (request.count(http::field::content_encoding)) return refuse(connection, 415);
        if (request.method() != get && request.method() != head && request.method() != post)
            return refuse(connection, 405);
        asio::post(workers, [this, connection] { work(connection); });
    }
    void refuse(const Held& connection, int status) {
        connection->reply.status = status;
        write(connection);
    }

    void work(const Held& connection) {
        if (connection->isOver) return;  // closed by makeRoom(), which thus also limits the queue of requests
        auto& request = connection->parser.get();
        connection->reply = answer({.target = std::string(request.target()),
                                    .body = std::move(request.body()),
                                    .range = std::string(request[http::field::range])});
        asio::post(io, [this, connection] { write(connection); });
    }

    void write(const Held& connection) {
        Reply& reply = connection->reply;
        const auto length = reply.body.size() + reply.rest;
        if (connection->parser.get().method() == http::verb::head) {
            reply.body.clear();
            reply.rest = 0;
        }
        reply.body.insert(
            0, engine::formatted("HTTP/1.1 {} {}\r\nConnection: close\r\nContent-Length: {}\r\n{}\r\n", reply.status,
                                 http::obsolete_reason(http::status(reply.status)), length, reply.fields));
        connection->stream.expires_after(timeToAsk + std::chrono::seconds(length / slowestReader));
        writeOn(connection);
    }
    void writeOn(const Held& connection) {
        asio::async_write(connection->stream, asio::buffer(connection->reply.body),
                          [this, connection](Error error, std::size_t) {
                              if (!error && takeNextPiece(connection->reply)) writeOn(connection);
                          });
    }
    static bool takeNextPiece(Reply& reply) {
        reply.body.resize(std::min<std::uint64_t>(reply.rest, piece));
        reply.rest -= reply.body.size();
        return !reply.body.empty() && reply.file.read(reply.body.data(), std::ssize(reply.body));
    }

    const Answer answer;
    std::vector<std::weak_ptr<Connection>> connections;  // the oldest first
    asio::io_context io;
    tcp::acceptor acceptor;
    asio::steady_timer pause{io};
    asio::thread_pool workers{answeringThreads};
    std::thread thread;
};

HttpListener::HttpListener(std::uint16_t port, Answer answer)
    : network(std::make_unique<Network>(port, std::move(answer))) {}
HttpListener::~HttpListener() = default;
int HttpListener::port() const { return network->acceptor.local_endpoint().port(); }
