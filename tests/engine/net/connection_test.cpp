#include "engine/net/Connection.h"

#include <gtest/gtest.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <boost/asio.hpp>
#include <boost/asio/ssl.hpp>
#include <fstream>
#include <list>

#include "engine/Patience.h"
#include "engine/TemporaryFolder.h"

namespace asio = boost::asio;
using asio::ip::tcp;
using Error = boost::system::error_code;
using net::Connection;
using net::Frame;

namespace {

// Writes a self-signed certificate and its key.
void writeCertificate(const std::string& name, const std::string& certificate, const std::string& key) {
    EVP_PKEY* pair = EVP_EC_gen("P-256");
    X509* x509 = X509_new();
    X509_set_version(x509, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(x509), 1);
    X509_gmtime_adj(X509_getm_notBefore(x509), -60);
    X509_gmtime_adj(X509_getm_notAfter(x509), 3600);
    X509_set_pubkey(x509, pair);
    X509_NAME* subject = X509_get_subject_name(x509);
    X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>(name.c_str()), -1,
                               -1, 0);
    X509_set_issuer_name(x509, subject);
    X509_EXTENSION* names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, ("DNS:" + name).c_str());
    X509_add_ext(x509, names, -1);
    X509_EXTENSION_free(names);
    X509_sign(x509, pair, EVP_sha256());
    const auto write = [](const std::string& path, auto put) {
        FILE* file = std::fopen(path.c_str(), "w");
        put(file);
        std::fclose(file);
    };
    write(certificate, [&](FILE* file) { PEM_write_X509(file, x509); });
    write(key, [&](FILE* file) { PEM_write_PrivateKey(file, pair, nullptr, nullptr, 0, nullptr, nullptr); });
    X509_free(x509);
    EVP_PKEY_free(pair);
}

struct ConnectionTest : testing::Test {
    ConnectionTest() {
        acceptor.async_accept(peer, [](Error) {});
    }

    Connection connect(const Connection::Options& options = {}, const std::string& host = "127.0.0.1") {
        return Connection(host, acceptor.local_endpoint().port(), options);
    }

    // Lets both ends work until `happened` returns true. False if it never does.
    template <class Happened>
    bool until(Connection& connection, Happened happened) {
        const auto end = std::chrono::steady_clock::now() + patience;
        while (std::chrono::steady_clock::now() < end) {
            connection.poll(0);
            io.restart();
            io.poll();
            if (happened()) return true;
        }
        return false;
    }
    bool reaches(Connection& connection, Connection::State state) {
        return until(connection, [&] { return connection.state() == state; });
    }

    asio::io_context io;
    tcp::acceptor acceptor{io, {asio::ip::address_v4::loopback(), 0}};
    tcp::socket peer{io};
};

TEST_F(ConnectionTest, CarriesFramesOfAnySizeBothWays) {
    Connection connection = connect({}, "localhost");
    ASSERT_TRUE(reaches(connection, Connection::State::open)) << connection.reason();
    const std::string large(3'000'000, 'x');
    connection.send({1, 2, "small"});
    connection.send({3, 4, large});

    // The peer sends back all it gets.
    std::vector<char> chunk(100'000);
    std::function<void()> echo = [&] {
        peer.async_read_some(asio::buffer(chunk), [&](Error error, std::size_t size) {
            if (error) return;
            asio::async_write(peer, asio::buffer(chunk, size), [&](Error, std::size_t) { echo(); });
        });
    };
    echo();
    std::vector<Frame> frames;
    ASSERT_TRUE(until(connection, [&] {
        while (auto frame = connection.receive()) frames.push_back(*frame);
        return frames.size() == 2;
    }));
    EXPECT_EQ(frames[0].body, "small");
    EXPECT_EQ(frames[1].number, 3);
    EXPECT_EQ(frames[1].sequence, 4u);
    EXPECT_EQ(frames[1].body, large);
}

TEST_F(ConnectionTest, EndsWithAReasonWhateverTheServerDoes) {
    const std::string whole = net::encode({1, 1, "body"});
    const struct {
        const char* what;
        std::string bytes;
        bool hangUp;
        int frames;
    } cases[] = {
        {"hangs up", "", true, 0},
        {"hangs up after a frame and a half", whole + whole.substr(0, 12), true, 1},
        {"announces a gigabyte", std::string("\x40\0\0\0\0\1\0\0\0\1", 10), false, 0},
    };
    for (const auto& [what, bytes, hangUp, frames] : cases) {
        SCOPED_TRACE(what);
        Connection connection = connect();
        ASSERT_TRUE(until(connection, [&] { return peer.is_open() && connection.state() == Connection::State::open; }));
        asio::write(peer, asio::buffer(bytes));
        if (hangUp) peer.close();
        int received = 0;
        EXPECT_TRUE(until(connection, [&] {
            while (connection.receive()) ++received;
            return connection.state() == Connection::State::closed;
        }));
        EXPECT_EQ(received, frames);
        EXPECT_FALSE(connection.reason().empty());
        peer = tcp::socket(io);
        acceptor.async_accept(peer, [](Error) {});
    }

    acceptor.close();
    Connection refused("127.0.0.1", 1, {});
    EXPECT_TRUE(reaches(refused, Connection::State::closed));
}

// On a public server's own machine, the server's name leads to loopback. TLS is used there too.
TEST_F(ConnectionTest, TrustsOnlyACertificateThatItCanCheck) {
    const engine::TemporaryFolder folder;
    const std::string certificate = folder.path + "/certificate.pem", key = folder.path + "/key.pem";
    const struct {
        const char* name;
        bool trusted, opens;
    } cases[] = {
        {"server.example", true, true},
        {"server.example", false, false},
        {"elsewhere.example", true, false},
    };
    for (const auto& [name, trusted, opens] : cases) {
        SCOPED_TRACE(std::string(name) + (trusted ? ", trusted" : ", unknown"));
        writeCertificate(name, certificate, key);
        asio::ssl::context tls(asio::ssl::context::tls_server);
        tls.use_certificate_file(certificate, asio::ssl::context::pem);
        tls.use_private_key_file(key, asio::ssl::context::pem);

        Connection connection =
            connect({.authorities = trusted ? certificate : "", .addresses = {"127.0.0.1"}}, "server.example");
        ASSERT_TRUE(until(connection, [&] { return peer.is_open(); }));
        asio::ssl::stream<tcp::socket> secure(std::move(peer), tls);
        secure.async_handshake(asio::ssl::stream_base::server, [](Error) {});
        ASSERT_TRUE(until(connection, [&] { return connection.state() != Connection::State::connecting; }));
        EXPECT_EQ(connection.state() == Connection::State::open, opens) << connection.reason();
        if (opens) {
            connection.send({1, 1, "hidden"});
            std::string head(net::frameHead + 6, ' ');
            bool read = false;
            asio::async_read(secure, asio::buffer(head), [&](Error error, std::size_t) { read = !error; });
            EXPECT_TRUE(until(connection, [&] { return read; }));
            EXPECT_EQ(head, net::encode({1, 1, "hidden"}));
        }
        peer = tcp::socket(io);
        acceptor.async_accept(peer, [](Error) {});
    }
}

// This happens if a name's first address is IPv6 and the network carries only IPv4, or the other way round.
TEST_F(ConnectionTest, ANamesNextAddressIsTriedBesideOneThatSwallowsEverything) {
    const auto port = acceptor.local_endpoint().port();
    tcp::acceptor full(io);
    full.open(tcp::v4());
    full.bind({asio::ip::make_address_v4("127.0.0.2"), port});
    full.listen(0);
    std::list<tcp::socket> waiting;  // fills the queue, so that further connections are neither accepted nor refused
    for (int count = 0; count < 3; ++count) {
        waiting.emplace_back(io).open(tcp::v4());
        waiting.back().async_connect(full.local_endpoint(), [](Error) {});
    }

    for (const char* last : {"127.0.0.1", "127.0.0.2"}) {
        SCOPED_TRACE(last);
        Connection connection = connect({.addresses = {"127.0.0.2", "127.0.0.3", last}}, "localhost");
        connection.poll(0);
        for (int frame = 0; frame < 20; ++frame) connection.poll(0.1);
        if (last == std::string("127.0.0.1")) {
            ASSERT_TRUE(reaches(connection, Connection::State::open)) << connection.reason();
        } else {
            connection.poll(8);
            EXPECT_EQ(connection.reason(), "no answer");
        }
    }
}

TEST_F(ConnectionTest, GivesUpAServerThatDoesNotAnswer) {
    Connection connection = connect({.connectTime = 10, .addresses = {"127.0.0.1"}}, "server.example");
    ASSERT_TRUE(until(connection, [&] { return peer.is_open(); }));
    connection.poll(9);
    EXPECT_EQ(connection.state(), Connection::State::connecting);
    connection.poll(2);
    EXPECT_EQ(connection.state(), Connection::State::closed);
}

}  // namespace
