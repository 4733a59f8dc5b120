#include "engine/files/Archive.h"

#include <sys/stat.h>
#include <zip.h>

#include <fstream>

#include "engine/Log.h"
#include "engine/files/Files.h"

namespace engine {

namespace {

constexpr int mostEntries = 100'000;
constexpr std::uint64_t largestFile = 64 << 20, largestContent = 1 << 30;
// The content may be at most `bestPacking` times as large as the package: tables are packed to about a twentieth,
// pictures and sounds not at all. Up to `smallContent` bytes are always allowed.
constexpr std::uint64_t bestPacking = 100, smallContent = 16 << 20;
constexpr int readsAStep = 4;

// Whether a name stays inside the folder on every system. Some systems also take "\" for a separator and "C:" for a
// drive.
bool staysInside(std::string_view name) {
    if (name.empty() || name.front() == '/' || name.find_first_of("\\:") != name.npos) return false;
    while (!name.empty()) {
        const std::string_view part = name.substr(0, name.find('/'));
        if (part == "..") return false;
        name.remove_prefix(std::min(part.size() + 1, name.size()));
    }
    return true;
}

}  // namespace

// The file being unpacked. It is written under another name beside its final place, and deleted unless it was moved
// there.
struct Unpacking::File {
    std::unique_ptr<zip_file_t, decltype(&zip_fclose)> packed;
    std::string beside;
    std::ofstream out;
    std::uint64_t bytesLeft;

    ~File() { files.remove(beside); }
};

Unpacking::Unpacking(std::string_view file, std::string_view into)
    : path(file), folder(into.empty() ? path.substr(0, path.rfind('/') + 1) : std::string(into) + "/") {
    if (const std::string_view why = fault(); !why.empty()) refuse(why);
    if (now == State::going && count == 0) now = State::done;
}

std::string_view Unpacking::fault() {
    archive = zip_open(path.c_str(), ZIP_RDONLY, nullptr);
    if (!archive) return "not an archive";
    const auto entries = zip_get_num_entries(archive, 0);
    if (entries > mostEntries) return "too many entries";
    count = static_cast<int>(entries);
    std::uint64_t content = 0;
    for (int entry = 0; entry < count; ++entry) {
        std::uint64_t size = 0;
        if (!isSafe(entry, size)) return "an entry that no package of ours has";
        content += size;
    }
    return content > std::clamp(files.size(path) * bestPacking, smallContent, largestContent) ? "too large" : "";
}

Unpacking::~Unpacking() {
    file.reset();
    if (archive) zip_discard(archive);
}

void Unpacking::fail(std::string_view why) {
    log("cannot unpack {}: {}", path, why);
    file.reset();
    now = State::failed;
}

void Unpacking::refuse(std::string_view why) {
    damaged = true;
    fail(why);
}

bool Unpacking::isSafe(int entry, std::uint64_t& size) {
    zip_stat_t status;
    if (zip_stat_index(archive, entry, 0, &status) != 0 || !(status.valid & ZIP_STAT_NAME) ||
        !(status.valid & ZIP_STAT_SIZE))
        return false;
    size = status.size;
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    zip_file_get_external_attributes(archive, entry, 0, &system, &attributes);
    const auto kind = system == ZIP_OPSYS_UNIX ? attributes >> 16 & S_IFMT : 0;
    return staysInside(status.name) && size <= largestFile && (kind == 0 || kind == S_IFREG || kind == S_IFDIR);
}

Unpacking::State Unpacking::step() {
    if (now != State::going) return now;
    const std::string name = zip_get_name(archive, next, 0);
    if (name.back() != '/')
        unpackPiece(name);
    else if (!files.createFolder(folder + name))
        fail("cannot write");
    if (now == State::going && !file && ++next == count) now = State::done;
    return now;
}

void Unpacking::unpackPiece(const std::string& name) {
    const std::string place = folder + name;
    if (!file) {
        std::uint64_t size = 0;
        isSafe(next, size);
        files.createFolder(place.substr(0, place.rfind('/')));
        const std::string beside = place + ".new";
        file.reset(new File{
            {zip_fopen_index(archive, next, 0), zip_fclose}, beside, std::ofstream(beside, std::ios::binary), size});
        if (!file->packed) return refuse("damaged at " + name);
    }
    char buffer[64 << 10];
    for (int reads = 0; reads < readsAStep; ++reads) {
        const zip_int64_t read = zip_fread(file->packed.get(), buffer, sizeof buffer);
        // The size is only what the archive claims: more than that is not taken.
        if (read < 0 || std::uint64_t(read) > file->bytesLeft || (read == 0 && file->bytesLeft > 0))
            return refuse("damaged at " + name);
        file->bytesLeft -= std::uint64_t(read);
        if (!file->out.write(buffer, read)) return fail("cannot write " + name);
        if (read > 0) continue;
        file->out.close();
        if (!file->out || !files.rename(file->beside, place)) return fail("cannot write " + name);
        return file.reset();
    }
}

int QvDecompress(std::string_view archive) {
    Unpacking unpacking(archive);
    while (unpacking.step() == Unpacking::State::going) {
    }
    return unpacking.state() == Unpacking::State::done ? 1 : 0;
}

}  // namespace engine
