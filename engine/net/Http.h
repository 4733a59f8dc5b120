#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

struct HttpReply {
    int status = 0;          // 0 when no whole answer came
    std::string statusText;  // the status in the server's words, or what went wrong
    std::string body;        // as it was sent
};

struct HttpLimits {
    std::chrono::milliseconds connect{10'000}, whole{30'000};
    std::chrono::seconds downloadSilence{30};  // longest pause in a download, which may take any time otherwise
    std::uint64_t body = 32 << 20, download = std::uint64_t{2} << 30;
};

// Requests to web servers, several at once. Each ends with one call of its `done`, which comes from poll() and never
// from the call that starts the request. A cancelled request ends without that call. Only https is allowed, with
// checked certificates, and plain http on this machine. The same holds for the targets of redirects.
class Http {
public:
    using Id = std::uint64_t;  // never 0, never used again
    using Done = std::function<void(const HttpReply&)>;
    using Progress = std::function<void(std::uint64_t bytes, std::uint64_t total)>;  // total is 0 while unknown

    explicit Http(const HttpLimits& limits = {});
    ~Http();

    Id get(std::string_view url, Done done);
    // `form` is sent as it is. queryText() makes one from fields.
    Id post(std::string_view url, std::string form, Done done);
    // Downloads into the file with this full path. A download that was interrupted there is continued, unless the
    // server's file has changed since. Status 200 means that the file is complete; with any other status it isn't. A
    // download of more than `largest` bytes fails.
    Id download(std::string_view url, std::string_view path, Progress progress, Done done,
                std::uint64_t largest = UINT64_MAX);

    static bool mayAsk(const std::string& url);

    void cancel(Id request);
    void cancelAll();

    // Call once a frame. Tests and tools may wait here until something happens.
    void poll(std::chrono::milliseconds wait = {});
    bool isBusy() const;

    HttpLimits limits;

    // For tests: while this is set, it answers all requests instead of the network. If it returns nothing, it is asked
    // again in the next poll().
    std::function<std::optional<HttpReply>(const std::string& url, const std::optional<std::string>& form)> standIn;

private:
    struct Transfers;
    std::unique_ptr<Transfers> transfers;  // made for the first request
    Transfers& started();
    void askStandIn();
};

// The requests of the running game.
inline Http http;

}  // namespace engine
