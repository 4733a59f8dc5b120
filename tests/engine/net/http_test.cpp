#include "engine/net/Http.h"

#include <dlfcn.h>
#include <gmock/gmock.h>
#include <netdb.h>
#include <openssl/x509.h>

#include <atomic>
#include <future>

#include "Serving.h"
#include "engine/Log.h"
#include "engine/TemporaryFolder.h"
#include "engine/files/Files.h"

using namespace engine;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// A name server that says nothing until it is told to.
struct SilentNames {
    std::promise<void> end;
    std::shared_future<void> ended = end.get_future().share();
    std::atomic<int> asked = 0, answered = 0;
};
std::atomic<SilentNames*> silentNames;

}  // namespace

extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
    if (SilentNames* names = silentNames) {
        ++names->asked;
        names->ended.wait_for(10s);
        ++names->answered;
        return EAI_AGAIN;
    }
    static const auto original = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return original(name, service, hints, found);
}

namespace {

struct HttpTest : testing::Test {
    httplib::Server server;
    TemporaryFolder folder;
    LogCapture log;

    static HttpReply answer(Http& http, const std::function<void(Http::Done)>& start) {
        std::optional<HttpReply> reply;
        start([&](const HttpReply& given) { reply = given; });
        EXPECT_FALSE(reply) << "answers come from poll() only";
        while (!reply) http.poll(1s);
        return *reply;
    }
    HttpReply get(Http& http, const std::string& url) {
        return answer(http, [&](Http::Done done) { http.get(url, std::move(done)); });
    }
};

TEST_F(HttpTest, SeveralRequestsAreAnsweredOnceEach) {
    const std::string bytes("\0\xFF\r\n", 4);
    server.Get("/bytes",
               [&](const httplib::Request&, httplib::Response& response) { response.set_content(bytes, "x/y"); });
    server.Post("/echo", [](const httplib::Request& request, httplib::Response& response) {
        response.set_content(request.get_header_value("Content-Type") + "|" + request.body, "text/plain");
    });
    server.Get("/moved", [](const httplib::Request&, httplib::Response& response) { response.set_redirect("/bytes"); });
    const Serving serving(server);
    const std::string address = serving.address();

    Http http;
    std::map<std::string, HttpReply> replies;
    const auto into = [&](const std::string& name) {
        return [&, name](const HttpReply& reply) { EXPECT_TRUE(replies.emplace(name, reply).second); };
    };
    http.get(address + "/bytes", [&](const HttpReply& reply) {
        into("bytes")(reply);
        http.get(address + "/missing", into("missing"));
        throw std::runtime_error("a handler's own fault");
    });
    http.post(address + "/echo", "a=1&b=%20", into("form"));
    http.post(address + "/echo", "", into("empty form"));
    http.get(address + "/moved", into("moved"));
    while (replies.size() < 5) http.poll(1s);

    EXPECT_EQ(replies["bytes"].status, 200);
    EXPECT_EQ(replies["bytes"].statusText, "OK");
    EXPECT_EQ(replies["bytes"].body, bytes);
    EXPECT_EQ(replies["moved"].body, bytes);
    EXPECT_EQ(replies["missing"].status, 404);
    EXPECT_EQ(replies["form"].body, "application/x-www-form-urlencoded|a=1&b=%20");
    EXPECT_EQ(replies["empty form"].body, "application/x-www-form-urlencoded|");
    EXPECT_THAT(log.lines, ElementsAre(HasSubstr("a handler's own fault")));
}

TEST_F(HttpTest, WhatGivesNoWholeAnswerEndsWithStatus0) {
    std::promise<void> end;
    const auto ended = end.get_future().share();
    server.Get("/silent", [&](const httplib::Request&, httplib::Response&) { ended.wait(); });
    server.Get("/large", [](const httplib::Request&, httplib::Response& response) {
        response.set_content(std::string(5000, 'x'), "text/plain");
    });
    server.Get("/file", [&](const httplib::Request&, httplib::Response& response) {
        response.set_redirect("file://" + folder.path + "secret");
    });
    const Serving serving(server);
    const std::string address = serving.address();
    files.write(folder.path + "secret", "x");

    Http http({.whole = 100ms, .body = 4000});
    for (const std::string& url :
         {address + "/silent?token=1", address + "/large", address + "/file", "file://" + folder.path + "secret",
          std::string("http://127.0.0.1:1/"), std::string()}) {
        const HttpReply reply = get(http, url);
        EXPECT_EQ(reply.status, 0) << url;
        EXPECT_NE(reply.statusText, "") << url;
    }
    EXPECT_EQ(log.lines.size(), 6u);
    EXPECT_THAT(log.lines[0], Not(HasSubstr("token")));
    end.set_value();
}

TEST_F(HttpTest, PlainHttpStaysOnThisMachineAndADownloadWithinItsSize) {
    server.Get("/away", [](const httplib::Request& request, httplib::Response& response) {
        response.set_redirect(request.get_param_value("to"));
    });
    server.Get("/large", [](const httplib::Request&, httplib::Response& response) {
        response.set_content(std::string(1 << 20, 'x'), "x/y");
    });
    const Serving serving(server);
    const std::string address = serving.address();
    Http http;
    for (const std::string& url : std::vector<std::string>{
             "http://game.example/", "http://127.0.0.1@game.example/", "http://localhost.game.example/", "game.example",
             address + "/away?to=http://game.example/", address + "/away?to=//game.example/"})
        EXPECT_THAT(get(http, url).statusText, HasSubstr("only https")) << url;

    const std::string path = folder.path + "package";
    const auto download = [&](Http::Done done) { http.download(address + "/large", path, {}, std::move(done), 100); };
    EXPECT_THAT(answer(http, download).statusText, HasSubstr("too large"));
    EXPECT_LE(files.size(path), 100u);
}

TEST_F(HttpTest, AServerThatOnlyClaimsItsNameIsNotAsked) {
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
    X509_set_pubkey(certificate.get(), key.get());
    X509_NAME_add_entry_by_txt(X509_get_subject_name(certificate.get()), "CN", MBSTRING_ASC,
                               reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0);
    X509_set_issuer_name(certificate.get(), X509_get_subject_name(certificate.get()));
    ASSERT_TRUE(X509_sign(certificate.get(), key.get(), EVP_sha256()));

    httplib::SSLServer secure(certificate.get(), key.get());
    std::atomic_bool asked = false;
    secure.Get("/", [&](const httplib::Request&, httplib::Response&) { asked = true; });
    const Serving serving(secure);
    Http http;
    const HttpReply reply = get(http, "https://localhost:" + std::to_string(serving.port));
    EXPECT_EQ(reply.status, 0);
    EXPECT_THAT(reply.statusText, HasSubstr("certificate"));
    EXPECT_FALSE(asked);
}

TEST_F(HttpTest, NobodyWaitsForASilentNameServer) {
    SilentNames names;
    silentNames = &names;
    auto http = std::make_unique<Http>(HttpLimits{.whole = 50ms});
    EXPECT_EQ(get(*http, "https://late.example/").status, 0);
    http->limits.whole = 1h;
    const auto cancelled = http->get("https://cancelled.example/", {});
    http->get("https://left.example/", {});
    while (names.asked < 3) http->poll(1ms);
    http->cancel(cancelled);
    http.reset();  // the game ends
    EXPECT_EQ(names.answered, 0);

    names.end.set_value();
    while (names.answered < names.asked) std::this_thread::yield();
    silentNames = nullptr;
}

TEST_F(HttpTest, CancelledRequestsStaySilent) {
    server.Get("/",
               [](const httplib::Request&, httplib::Response& response) { response.set_content("x", "text/plain"); });
    const Serving serving(server);
    const std::string address = serving.address();
    Http http;
    int answers = 0;
    const auto cancelling = [&](const HttpReply&) {
        ++answers;
        http.cancelAll();
    };
    const Http::Id first = http.get(address, cancelling);
    http.cancel(first);
    for (int i = 0; i < 5; ++i) http.get(address, cancelling);
    while (answers == 0) http.poll(1s);
    EXPECT_EQ(get(http, address).body, "x");
    EXPECT_EQ(answers, 1);
}

TEST_F(HttpTest, DownloadsGoOnWhereTheyBroke) {
    std::string content, changed = "Mon, 05 Jan 2026 10:00:00 GMT";
    for (int i = 0; i < 100000; ++i) content += std::to_string(i);
    bool breaks = true;
    std::vector<std::string> ranges;
    server.Get("/package", [&](const httplib::Request& request, httplib::Response& response) {
        ranges.push_back(request.get_header_value("Range"));
        if (!request.ranges.empty() && request.ranges[0].first >= static_cast<ssize_t>(content.size())) {
            response.status = 416;
            return;
        }
        response.set_header("Last-Modified", changed);
        response.set_content_provider(
            content.size(), "x/y",
            [breaks, file = content](std::size_t from, std::size_t size, httplib::DataSink& sink) {
                if (breaks && from > 0) return false;
                return sink.write(file.data() + from, breaks ? 200000 : size);
            });
    });
    const Serving serving(server);
    const std::string address = serving.address();

    const std::string path = folder.path + "new/package.temp";
    Http http;
    std::uint64_t bytes = 0, total = 0;
    const auto download = [&](const std::string& url) {
        bytes = total = 0;
        return answer(http, [&](Http::Done done) {
            http.download(
                url, path,
                [&](std::uint64_t now, std::uint64_t all) {
                    EXPECT_GT(now, bytes);
                    bytes = now;
                    total = all;
                },
                std::move(done));
        });
    };

    EXPECT_EQ(download(address + "/package").status, 0);
    EXPECT_TRUE(files.read(path) == content.substr(0, 200000));
    breaks = false;
    EXPECT_EQ(download(address + "/package").status, 200);
    EXPECT_TRUE(files.read(path) == content);
    EXPECT_EQ(bytes, content.size());
    EXPECT_EQ(total, content.size());
    EXPECT_EQ(download(address + "/package").status, 200) << "a whole file";
    EXPECT_THAT(ranges, ElementsAre("", "bytes=199999-", "bytes=" + std::to_string(content.size() - 1) + "-"));

    // The file on the server is replaced: first by one of the same length, then by a shorter one.
    for (const std::size_t length : {content.size(), content.size() / 2}) {
        changed[6] = changed[6] == '5' ? '6' : '7';
        content = std::string(length, changed[6]);
        EXPECT_EQ(download(address + "/package").status, 200);
        EXPECT_TRUE(files.read(path) == content);
    }

    EXPECT_EQ(download(address + "/missing").status, 404);
    EXPECT_TRUE(files.read(path) == content) << "an error page is no part of the file";
}

}  // namespace
