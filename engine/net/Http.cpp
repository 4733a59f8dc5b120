#include "engine/net/Http.h"

#include <curl/curl.h>
#include <strings.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <optional>
#include <vector>

#include "engine/Log.h"
#include "engine/net/OwnMachine.h"
#include "engine/scene/Guard.h"

namespace fs = std::filesystem;

namespace engine {

namespace {

constexpr long partialContent = 206, rangeNotSatisfiable = 416;
constexpr const char* notSafe = "only https is spoken beyond this machine";

// Shortens an address for the log, as the part after the "?" may name the player.
std::string withoutQuery(const std::string& url) { return url.substr(0, url.find('?')); }

// An address, parsed in the same way as libcurl will do it. `onward` is where a redirect leads from there.
class Address {
public:
    explicit Address(const std::string& url, const std::string& onward = "") {
        const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
        if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return;
        if (!onward.empty() && curl_url_set(parts.get(), CURLUPART_URL, onward.c_str(), CURLU_ALLOW_SPACE) != CURLUE_OK)
            return;
        scheme = part(parts.get(), CURLUPART_SCHEME);
        host = part(parts.get(), CURLUPART_HOST);
        if (host.starts_with('[')) host = host.substr(1, host.size() - 2);
    }
    bool isLocal() const { return net::isOwnName(host); }
    bool isSafe() const { return scheme == "https" || (scheme == "http" && isLocal()); }

private:
    static std::string part(CURLU* parts, CURLUPart which) {
        char* text = nullptr;
        curl_url_get(parts, which, &text, 0);
        const std::string copy = text ? text : "";
        curl_free(text);
        return copy;
    }

    std::string scheme, host;
};

}  // namespace

struct Http::Transfers {
    struct Request {
        Request(Transfers& owner, std::string_view url, Done done)
            : owner(owner), url(url), done(std::move(done)), easy(curl_easy_init()) {}
        Request(const Request&) = delete;
        ~Request() {
            curl_multi_remove_handle(owner.multi, easy);
            curl_easy_cleanup(easy);
            curl_slist_free_all(headers);
        }

        Transfers& owner;
        std::string url;
        std::optional<std::string> form;  // of a POST
        Done done;
        CURL* easy;
        curl_slist* headers = nullptr;
        HttpReply reply;
        std::string failure;  // our own reason, where the library would only report that we refused

        // Of a download.
        std::string path;
        Progress progress;
        std::ofstream file;
        std::uint64_t kept = 0;  // bytes of an earlier try that stay
        std::uint64_t received = 0, reported = 0, largest = 0;
        bool outdated = false;  // the kept bytes belong to an older file

        bool isDownload() const { return !path.empty(); }
        long status() const {
            long code = 0;
            curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &code);
            return code;
        }
        // When the server's file was last changed, if it says so.
        std::optional<fs::file_time_type> changed() const {
            curl_off_t time = -1;
            curl_easy_getinfo(easy, CURLINFO_FILETIME_T, &time);
            if (time < 0) return std::nullopt;
            return std::chrono::file_clock::from_sys(std::chrono::sys_seconds(std::chrono::seconds(time)));
        }
        std::uint64_t total() const {
            curl_off_t length = 0;
            curl_easy_getinfo(easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
            return length > 0 ? kept + static_cast<std::uint64_t>(length) : 0;
        }

        void prepare();
        void resume();
        bool openFile();
        bool mayFollow(std::string_view location);
        bool takeHeader(std::string_view line);
        bool take(std::string_view bytes);
        void finish(CURLcode result);
    };

    explicit Transfers(const HttpLimits& limits) : limits(limits), multi(curl_multi_init()) {
#if CURL_AT_LEAST_VERSION(8, 20, 0)
        curl_multi_setopt(multi, CURLMOPT_QUICK_EXIT, 1L);  // the same as for each request
#endif
        // A developer's game server runs on this machine, and no proxy leads there.
        for (const auto name : net::ownNames) withoutProxy.append(name).append(",");
        if (const char* exceptions = std::getenv("no_proxy")) withoutProxy += exceptions;
    }
    ~Transfers() {
        requests.clear();
        curl_multi_cleanup(multi);
    }

    Id start(std::unique_ptr<Request> request);
    void poll();

    const HttpLimits& limits;
    CURLM* multi;
    std::string withoutProxy;
    std::map<Id, std::unique_ptr<Request>> requests;
    Id last = 0;
};

void Http::Transfers::Request::prepare() {
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
    set(CURLOPT_URL, url.c_str());
    const char* protocols = Address(url).isLocal() ? "http,https" : "https";
    set(CURLOPT_PROTOCOLS_STR, protocols);
    set(CURLOPT_REDIR_PROTOCOLS_STR, protocols);
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 5L);
    set(CURLOPT_SSL_VERIFYPEER, 1L);
    set(CURLOPT_SSL_VERIFYHOST, 2L);
    set(CURLOPT_NOPROXY, owner.withoutProxy.c_str());
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // or the game would freeze until the lookup at a dead name server times out
    set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(owner.limits.connect.count()));
    if (isDownload()) {
        set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(owner.limits.downloadSilence.count()));
        set(CURLOPT_FILETIME, 1L);
        set(CURLOPT_BUFFERSIZE, 256L << 10);
        resume();
    } else {
        set(CURLOPT_TIMEOUT_MS, static_cast<long>(owner.limits.whole.count()));
    }
    if (form) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(form->size()));
        set(CURLOPT_POSTFIELDS, form->c_str());
        // Otherwise, a long form waits a second for a go-ahead that few servers give.
        headers = curl_slist_append(headers, "Expect:");
        set(CURLOPT_HTTPHEADER, headers);
    }

    set(CURLOPT_WRITEDATA, this);
    set(
        CURLOPT_WRITEFUNCTION, +[](char* data, std::size_t, std::size_t size, void* self) -> std::size_t {
            return static_cast<Request*>(self)->take({data, size}) ? size : CURL_WRITEFUNC_ERROR;
        });
    set(CURLOPT_HEADERDATA, this);
    set(
        CURLOPT_HEADERFUNCTION, +[](char* data, std::size_t, std::size_t size, void* self) -> std::size_t {
            return static_cast<Request*>(self)->takeHeader({data, size}) ? size : 0;
        });
}

bool Http::Transfers::Request::mayFollow(std::string_view location) {
    const char* from = "";
    curl_easy_getinfo(easy, CURLINFO_EFFECTIVE_URL, &from);
    location.remove_prefix(std::min(location.find_first_not_of(" \t"), location.size()));
    if (Address(from, std::string(location)).isSafe()) return true;
    failure = notSafe;
    return false;
}

bool Http::Transfers::Request::takeHeader(std::string_view line) {
    line = line.substr(0, line.find_last_not_of("\r\n ") + 1);
    if (line.starts_with("HTTP/")) {
        // "HTTP/1.1 200 OK": of a redirected request, the last counts.
        const auto code = line.find(' ');
        const auto word = code == line.npos ? line.npos : line.find(' ', code + 1);
        reply.statusText = word == line.npos ? "" : line.substr(word + 1);
    }
    constexpr std::string_view location = "location:";
    if (status() / 100 == 3 && line.size() > location.size() &&
        strncasecmp(line.data(), location.data(), location.size()) == 0)
        return mayFollow(line.substr(location.size()));
    if (!line.empty() || status() != partialContent) return true;
    std::error_code error;
    outdated = kept > 0 && changed() && changed() != fs::last_write_time(path, error);
    return !outdated;
}

// Asks again for the last byte that is already there. That way, a file that was complete gets a normal answer, too.
void Http::Transfers::Request::resume() {
    std::error_code error;
    const auto size = fs::file_size(path, error);
    kept = error || size == 0 || outdated ? 0 : size - 1;
    const std::string range = std::to_string(kept) + "-";
    curl_easy_setopt(easy, CURLOPT_RANGE, kept > 0 ? range.c_str() : nullptr);
}

bool Http::Transfers::Request::openFile() {
    std::error_code error;
    if (status() != partialContent) {
        kept = 0;
        fs::create_directories(fs::path(path).parent_path(), error);
        file.open(path, std::ios::binary | std::ios::trunc);
    } else {
        file.open(path, std::ios::binary | std::ios::in | std::ios::out);
        file.seekp(static_cast<std::streamoff>(kept));
    }
    if (!file) failure = "cannot write " + path;
    return file.good();
}

bool Http::Transfers::Request::take(std::string_view bytes) {
    const long code = status();
    if (!isDownload() || (code != 200 && code != partialContent)) {
        if (reply.body.size() + bytes.size() > owner.limits.body) {
            failure = "the answer is too large";
            return false;
        }
        reply.body += bytes;
        return true;
    }
    if (!file.is_open() && !openFile()) return false;
    if (kept + received + bytes.size() > std::min(largest, owner.limits.download)) {
        failure = "the file is too large";
        return false;
    }
    file.write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush();
    if (!file) {
        failure = "cannot write " + path;
        return false;
    }
    received += bytes.size();
    // Gives the file the time of the server's file, so that a later try can tell whether the rest still belongs to it.
    std::error_code error;
    if (const auto time = changed()) fs::last_write_time(path, *time, error);
    return true;
}

void Http::Transfers::Request::finish(CURLcode result) {
    reply.status = static_cast<int>(status());
    if (result == CURLE_OK && isDownload() && (reply.status == 200 || reply.status == partialContent)) {
        if (!file.is_open() && !openFile()) result = CURLE_WRITE_ERROR;  // an empty file sends no bytes
        file.close();
        reply.status = 200;
    }
    if (result == CURLE_OK) return;
    if (result == CURLE_UNSUPPORTED_PROTOCOL && !mayAsk(url)) failure = notSafe;
    reply.status = 0;
    reply.statusText = failure.empty() ? curl_easy_strerror(result) : failure;
    log("no answer from {}: {}", withoutQuery(url), reply.statusText);
}

Http::Id Http::Transfers::start(std::unique_ptr<Request> request) {
    request->prepare();
    curl_multi_add_handle(multi, request->easy);
    requests.emplace(++last, std::move(request));
    return last;
}

void Http::Transfers::poll() {
    int running = 0;
    curl_multi_perform(multi, &running);

    std::map<CURL*, CURLcode> ended;
    for (int left = 0; const CURLMsg* message = curl_multi_info_read(multi, &left);)
        if (message->msg == CURLMSG_DONE) ended[message->easy_handle] = message->data.result;

    // A callback may start and cancel requests, so each is looked up anew.
    std::vector<Id> ids;
    for (const auto& [id, request] : requests)
        if (request->isDownload() || ended.contains(request->easy)) ids.push_back(id);
    for (const Id id : ids) {
        auto found = requests.find(id);
        if (found == requests.end()) continue;
        Request& request = *found->second;
        const auto end = ended.find(request.easy);

        if (end != ended.end() && request.kept > 0 && (request.outdated || request.status() == rangeNotSatisfiable)) {
            curl_multi_remove_handle(multi, request.easy);
            request.outdated = true;
            request.reply = {};
            request.resume();
            curl_multi_add_handle(multi, request.easy);
            continue;
        }
        if (request.received != request.reported) {
            request.reported = request.received;
            if (request.progress) {
                const Progress progress = request.progress;
                guarded("a download's progress", [&] { progress(request.kept + request.received, request.total()); });
            }
            found = requests.find(id);
            if (found == requests.end()) continue;
        }
        if (end == ended.end()) continue;
        const std::unique_ptr<Request> last = std::move(found->second);
        requests.erase(found);
        last->finish(end->second);
        if (last->done) guarded("a web answer", [&] { last->done(last->reply); });
    }
}

Http::Http(const HttpLimits& limits) : limits(limits) {}
Http::~Http() = default;

Http::Transfers& Http::started() {
    if (!transfers) transfers = std::make_unique<Transfers>(limits);
    return *transfers;
}

Http::Id Http::get(std::string_view url, Done done) {
    return started().start(std::make_unique<Transfers::Request>(started(), url, std::move(done)));
}

Http::Id Http::post(std::string_view url, std::string form, Done done) {
    auto request = std::make_unique<Transfers::Request>(started(), url, std::move(done));
    request->form = std::move(form);
    return started().start(std::move(request));
}

Http::Id Http::download(std::string_view url, std::string_view path, Progress progress, Done done,
                        std::uint64_t largest) {
    auto request = std::make_unique<Transfers::Request>(started(), url, std::move(done));
    request->path = path;
    request->largest = largest;
    request->progress = std::move(progress);
    return started().start(std::move(request));
}

bool Http::mayAsk(const std::string& url) { return Address(url).isSafe(); }

void Http::cancel(Id request) {
    if (transfers) transfers->requests.erase(request);
}

void Http::cancelAll() {
    if (transfers) transfers->requests.clear();
}

void Http::askStandIn() {
    auto& requests = transfers->requests;
    const Id newest = transfers->last;  // what a callback starts waits for the next poll
    for (auto next = requests.begin(); next != requests.end() && next->first <= newest;) {
        const Id id = next->first;
        if (auto reply = standIn(next->second->url, next->second->form)) {
            const auto request = std::move(requests.extract(next).mapped());
            if (request->isDownload() && reply->status == 200 && request->openFile()) {
                request->file << std::exchange(reply->body, "");
                request->file.close();
            }
            if (request->done) guarded("a web answer", [&] { request->done(*reply); });
        }
        next = requests.upper_bound(id);
    }
}

bool Http::isBusy() const { return transfers && !transfers->requests.empty(); }

void Http::poll(std::chrono::milliseconds wait) {
    if (!isBusy()) return;
    if (standIn) return askStandIn();
    if (wait.count() > 0) curl_multi_poll(transfers->multi, nullptr, 0, static_cast<int>(wait.count()), nullptr);
    transfers->poll();
}

}  // namespace engine
