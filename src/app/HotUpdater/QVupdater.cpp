#include "app/HotUpdater/QVupdater.h"

#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <future>
#include <utility>

#include "app/HotUpdater/UpdateFiles.h"
#include "app/HotUpdater/UpdateFolders.h"
#include "engine/Log.h"
#include "engine/files/Archive.h"
#include "engine/files/Codecs.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

constexpr std::chrono::milliseconds workPerFrame{8};

// Returns what went wrong, whether the server answered with an error or not at all.
std::string faultOf(const HttpReply& reply) {
    return reply.status == 0 ? reply.statusText : std::to_string(reply.status) + " " + reply.statusText;
}

double share(std::uint64_t part, std::uint64_t whole) {
    return whole == 0 ? 0 : 100.0 * static_cast<double>(std::min(part, whole)) / static_cast<double>(whole);
}

}  // namespace

struct QVupdater::Work {
    Manifest target;
    std::vector<ManifestPackage> packages;
    std::size_t at = 0;
    std::uint64_t done = 0, total = 0;  // bytes of the finished packages, and of all
    bool resumed = false;               // this download goes on with what an earlier one left
    std::unique_ptr<FileDigest> digest;
    std::string digested;  // the file that `digest` reads
    std::vector<std::unique_ptr<Unpacking>> archives;
    int files = 0, unpacked = 0;
    std::future<void> synced;

    const ManifestPackage& package() const { return packages[at]; }
};

QVupdater::QVupdater(std::string_view manifest, std::string folder)
    : fetch([this](const std::string& url, const std::string& path, Http::Progress progress, Http::Done done) {
          request = http.download(url, path, std::move(progress), std::move(done), work->package().bytes);
      }),
      folder(std::move(folder)),
      local(Manifest::parse(files.read(manifest))) {}

// If the game is closed in the last seconds of an update, this still waits for the disk, so that the update counts.
QVupdater::~QVupdater() {
    if (work && work->synced.valid()) putInForce();
    stop();
}

void QVupdater::stop() {
    life = std::make_shared<const int>(0);  // answers that are still due are ignored from now on
    http.cancel(std::exchange(request, 0));
    if (Loop::current()) Loop::current()->scheduler.cancel(std::exchange(frames, Scheduler::none));
    work.reset();
}

std::optional<Manifest> QVupdater::getRemoteManifest() const {
    return Manifest::parse(files.read(inFolder(UpdateFiles::fetchedManifest)));
}

bool QVupdater::wants(std::string_view version) const {
    return !local->isCurrentFor(version) && !UpdateFolders::wasPutAside(version);
}

void QVupdater::report(Event event) const {
    if (listener) listener(event);
}

void QVupdater::fail(Code code, std::string assetId, const std::string& message) {
    log("update: {}: {}", assetId, message);
    stop();
    report({.code = code, .assetId = std::move(assetId), .message = message});
}

// ---- what is new ----

void QVupdater::get(const char* file, const char* id, std::function<void(const std::string&)> done) {
    stop();
    request = http.get(remote + file, [this, id, done = std::move(done)](const HttpReply& reply) {
        if (reply.status != 200) return fail(ERROR_DOWNLOAD_MANIFEST, id, faultOf(reply));
        offered = versionIn(reply.body);
        done(reply.body);
    });
}

void QVupdater::checkUpdate() {
    if (!local) return report({.code = ERROR_NO_LOCAL_MANIFEST});
    get(UpdateFiles::version, VERSION_ID, [this](const std::string&) {
        if (offered.empty()) return fail(ERROR_PARSE_MANIFEST, VERSION_ID, "no version in it");
        report({.code = UPDATE_PROGRESSION, .assetId = VERSION_ID, .percent = 100});
        report({.code = wants(offered) ? NEW_VERSION_FOUND : ALREADY_UP_TO_DATE});
    });
}

void QVupdater::QVdownloadManifest() {
    get(UpdateFiles::manifest, MANIFEST_ID, [this](const std::string& body) {
        if (!files.write(inFolder(UpdateFiles::fetchedManifest), body))
            return fail(ERROR_DOWNLOAD_MANIFEST, MANIFEST_ID, "cannot be written");
        report({.code = UPDATE_PROGRESSION, .assetId = MANIFEST_ID, .percent = 100});
    });
}

// ---- the packages ----

void QVupdater::update() {
    if (!local) return report({.code = ERROR_NO_LOCAL_MANIFEST});
    stop();
    auto target = getRemoteManifest();
    if (!target) return fail(ERROR_PARSE_MANIFEST, MANIFEST_ID, "missing or broken");
    work = std::make_unique<Work>();
    work->packages = target->changedSince(*local);
    for (const auto& package : work->packages) work->total += package.bytes;
    work->target = std::move(*target);
    frames = Loop::current()->scheduler.eachFrame([this](double) { go(); });
    nextPackage();
}

// Does the work that takes long in small steps, as many as a frame has time for.
void QVupdater::go() {
    const auto end = std::chrono::steady_clock::now() + workPerFrame;
    do {
        if (!work) return;
        if (work->digest)
            digestRead();
        else if (!work->archives.empty())
            unpack();
        else if (work->synced.valid() && work->synced.wait_until(end) == std::future_status::ready)
            finish();
        else
            return;  // a download is under way, or the disk is at work
    } while (std::chrono::steady_clock::now() < end);
    if (work && !work->archives.empty()) reportUnpacking();
}

void QVupdater::nextPackage() {
    if (work->at == work->packages.size()) return beginUnpacking();
    // A package that an earlier try has fetched is not fetched again, but checked like any other.
    const std::string fetched = inFolder(work->package().name);
    if (files.exists(fetched)) return checkDigest(fetched);
    download();
}

void QVupdater::download() {
    const ManifestPackage& package = work->package();
    const std::string path = inFolder(UpdateFiles::underWay(package.name));
    // A URL without a server is relative to the manifest.
    const std::string url = package.url.find("://") == std::string::npos ? remote + package.url : package.url;
    if (!Http::mayAsk(url)) return fail(UPDATE_FAILED, package.name, "is not offered by https");
    work->resumed = files.size(path) > 0;
    const auto mine = [here = std::weak_ptr<const int>(life)] { return !here.expired(); };
    fetch(
        url, path,
        [this, mine](std::uint64_t bytes, std::uint64_t) {
            if (!mine()) return;
            if (bytes > work->package().bytes) return fail(UPDATE_FAILED, work->package().name, "is too large");
            const std::uint64_t now = work->done + bytes;
            report({.code = UPDATE_PROGRESSION,
                    .assetId = work->package().name,
                    .percent = share(now, work->total),
                    .now = now,
                    .total = work->total});
        },
        [this, mine](const HttpReply& reply) {
            if (mine()) downloaded(reply);
        });
}

void QVupdater::downloaded(const HttpReply& reply) {
    request = 0;
    const std::string& name = work->package().name;
    if (reply.status != 200) return fail(UPDATE_FAILED, name, faultOf(reply));
    files.forgetFoundPaths();
    checkDigest(inFolder(UpdateFiles::underWay(name)));
}

void QVupdater::checkDigest(const std::string& file) {
    work->digested = file;
    work->digest = std::make_unique<FileDigest>(file);
}

void QVupdater::digestRead() {
    if (work->digest->step()) return;
    const ManifestPackage package = work->package();
    const std::string file = std::exchange(work->digested, {});
    const auto digest = std::exchange(work->digest, nullptr);
    const bool whole = files.size(file) == package.bytes && digest->result() == package.md5;
    const std::string fetched = inFolder(package.name);
    if (!whole) {
        files.remove(file);
        // What an earlier try has left may have been the fault, so the whole package is fetched once more.
        if (file == fetched || work->resumed) return download();
        return fail(ERROR_UPDATING, package.name, "is not what the manifest promises");
    }
    if (file != fetched && !files.rename(file, fetched)) return fail(ERROR_UPDATING, package.name, "cannot be kept");
    work->done += package.bytes;
    ++work->at;
    report({.code = ASSET_UPDATED, .assetId = package.name});
    if (work) nextPackage();
}

// ---- the files in them ----

void QVupdater::beginUnpacking() {
    files.removeFolder(inFolder(UpdateFiles::unpacked));
    report({.code = DECOMPRESSING});
    if (!work) return;
    if (work->packages.empty()) return putInPlace();
    // All packages are checked before the first file is written.
    work->at = 0;
    for (const auto& package : work->packages) {
        auto archive = std::make_unique<Unpacking>(inFolder(package.name), inFolder(UpdateFiles::unpacked));
        if (archive->state() == Unpacking::State::failed) return failUnpacking(package.name, archive->isDamaged());
        work->files += archive->total();
        work->archives.push_back(std::move(archive));
    }
}

void QVupdater::reportUnpacking() const {
    report({.code = DECOMPRESSING, .message = formatted("{}/{}", work->unpacked, work->files)});
}

void QVupdater::unpack() {
    Unpacking& archive = *work->archives[work->at];
    const int before = archive.unpacked();
    archive.step();
    work->unpacked += archive.unpacked() - before;
    if (archive.state() == Unpacking::State::going) return;
    const std::string name = work->package().name;
    if (archive.state() == Unpacking::State::failed) return failUnpacking(name, archive.isDamaged());
    if (++work->at < work->packages.size()) return;
    reportUnpacking();
    // A package that was packed from the wrong folder would change nothing, but count as the new version all the same.
    if (!UpdateFiles::hasContent(inFolder(UpdateFiles::unpacked))) return failUnpacking(name, true);
    putInPlace();
}

// Ends the update. The package's digest was right, so if it is damaged, another download would be as well: then the
// game goes on without this version.
void QVupdater::failUnpacking(std::string package, bool damaged) {
    if (damaged) {
        UpdateFolders::putAside(work->target.version, package + " cannot be unpacked");
        for (const auto& fetched : work->packages) files.remove(inFolder(fetched.name));
    }
    fail(ERROR_DECOMPRESS, std::move(package), "cannot be unpacked");
}

// Moves the unpacked files to where the game looks for them. The order matters: if this is interrupted anywhere, the
// folder holds either no update yet or a whole one.
void QVupdater::putInPlace() {
    work->archives.clear();
    const Manifest target = work->target;
    bool done = true;
    for (const char* content : UpdateFiles::content) {
        files.removeFolder(inFolder(content));
        const std::string unpacked = inFolder(UpdateFiles::unpacked) + "/" + content;
        if (files.folderExists(unpacked)) done = done && files.rename(unpacked, inFolder(content));
    }
    files.removeFolder(inFolder(UpdateFiles::unpacked));
    for (const auto& entry : files.list(folder)) {
        if (!entry.folder && entry.name != UpdateFiles::fetchedManifest) files.remove(inFolder(entry.name));
    }
    done = done && files.write(inFolder(UpdateFiles::version), toJson(Value::Map{{"version", target.version}}));
    if (!done) return fail(ERROR_UPDATING, target.version, "cannot be put in place");
    // A phone may switch itself off, so everything has to be on the disk before the update counts. That can take
    // seconds.
    work->synced = std::async(std::launch::async, [] { ::sync(); });
}

bool QVupdater::putInForce() {
    work->synced.wait();
    return files.rename(inFolder(UpdateFiles::fetchedManifest), inFolder(UpdateFiles::manifest));
}

void QVupdater::finish() {
    if (!putInForce()) return fail(ERROR_UPDATING, work->target.version, "cannot be put in place");
    stop();
    report({.code = UPDATE_FINISHED});
}
