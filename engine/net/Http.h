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
    std::string statusText;  // the server's word for it, or what went wrong
    std::string body;        // as it was sent
};

struct HttpLimits {
    std::chrono::milliseconds connect{10'000}, whole{30'000};
    std::chrono::seconds downloadSilence{30};  // a download may take long, as long as it goes on
    std::uint64_t body = 32 << 20, download = std::uint64_t{2} << 30;
};

// Requests to web servers, several at once. Each ends in one call of its `done`, from within poll() and never from
// within the call that starts it; a cancelled one ends without. Only https addresses are asked, whose
// certificates are checked, and plain http on the own machine: that holds for where a redirect leads as well.
class Http {
public:
    using Id = std::uint64_t;  // never 0, never used again
    using Done = std::function<void(const HttpReply&)>;
    using Progress = std::function<void(std::uint64_t bytes, std::uint64_t total)>;  // total is 0 while unknown

    explicit Http(const HttpLimits& limits = {});
    ~Http();

    Id get(std::string_view url, Done done);
    // `form` is sent as it stands: queryText() makes one of fields.
    Id post(std::string_view url, std::string form, Done done);
    // Into the file of this full path. What an interrupted download has left there is kept and the rest asked for,
    // unless the server's file has changed since. A whole file is answered with status 200; with any other status the
    // file is not complete. One of more than `largest` bytes is broken off.
    Id download(std::string_view url, std::string_view path, Progress progress, Done done,
                std::uint64_t largest = UINT64_MAX);

    static bool mayAsk(const std::string& url);

    void cancel(Id request);
    void cancelAll();

    // Once a frame. Tests and tools may wait here until something happens.
    void poll(std::chrono::milliseconds wait = {});
    bool isBusy() const;

    HttpLimits limits;

    // While it is set, it answers in place of the network: for tests. It is asked at every poll until it does.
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
