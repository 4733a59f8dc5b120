#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/HotUpdater/Manifest.h"
#include "engine/net/Http.h"
#include "engine/scene/Scheduler.h"

// Makes one update in a folder of its own: asks for the new version, fetches its packages, checks and unpacks them.
// The folder counts as an update only once `project.manifest` stands in it, which is the very last step. Until then
// the game's own files are untouched, and what was fetched waits there for the next try.
class QVupdater {
public:
    enum Code {
        ERROR_NO_LOCAL_MANIFEST,
        ERROR_DOWNLOAD_MANIFEST,
        ERROR_PARSE_MANIFEST,
        NEW_VERSION_FOUND,
        ALREADY_UP_TO_DATE,
        UPDATE_PROGRESSION,
        ASSET_UPDATED,
        ERROR_UPDATING,
        UPDATE_FINISHED,
        UPDATE_FAILED,
        ERROR_DECOMPRESS,
        DECOMPRESSING,
    };
    struct Event {
        Code code;
        std::string assetId = {};  // VERSION_ID, MANIFEST_ID or a package's name
        double percent = 0;
        std::uint64_t now = 0, total = 0;  // bytes of the whole update
        std::string message = {};          // what went wrong; while unpacking "files/all files"
    };
    static constexpr const char* VERSION_ID = "@version";
    static constexpr const char* MANIFEST_ID = "@manifest";

    // `manifest` is the file that tells what the game has now.
    QVupdater(std::string_view manifest, std::string folder);
    ~QVupdater();
    QVupdater(const QVupdater&) = delete;

    void setRemoteManifestUrl(std::string base) { remote = std::move(base); }
    std::function<void(const Event&)> listener;
    // Fetches a package. This is the game's own download, unless an updater replaces it.
    using Fetch = std::function<void(const std::string& url, const std::string& path, engine::Http::Progress progress,
                                     engine::Http::Done done)>;
    Fetch fetch;

    bool isLoaded() const { return local.has_value(); }
    const Manifest& getLocalManifest() const { return *local; }
    // Whether the game would gain by this version: it is newer, and no earlier start had to put it aside.
    bool wants(std::string_view version) const;
    // The version that the server offered when it was last asked.
    const std::string& offeredVersion() const { return offered; }
    // The manifest of the new version, as it was fetched. Nothing if it is missing or broken.
    std::optional<Manifest> getRemoteManifest() const;

    void checkUpdate();
    void QVdownloadManifest();
    void update();
    void stop();

private:
    struct Work;

    void get(const char* file, const char* id, std::function<void(const std::string& body)> done);
    void report(Event event) const;
    void fail(Code code, std::string assetId, const std::string& message);
    void go();
    void nextPackage();
    void download();
    void downloaded(const engine::HttpReply& reply);
    void checkDigest(const std::string& file);
    void digestRead();
    void beginUnpacking();
    void unpack();
    void reportUnpacking() const;
    void failUnpacking(std::string package, bool damaged);
    void putInPlace();
    bool putInForce();
    void finish();
    std::string inFolder(std::string_view name) const { return folder + "/" + std::string(name); }

    std::string folder, remote, offered;
    std::optional<Manifest> local;
    engine::Http::Id request = 0;
    std::unique_ptr<Work> work;
    engine::Scheduler::Handle frames = engine::Scheduler::none;
    std::shared_ptr<const int> life = std::make_shared<const int>(0);
};
