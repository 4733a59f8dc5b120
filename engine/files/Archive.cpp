#include "engine/files/Archive.h"

#include <sys/stat.h>
#include <zip.h>

#include <memory>

#include "engine/Log.h"
#include "engine/files/Files.h"

namespace engine {

namespace {

constexpr int mostEntries = 100'000;
constexpr std::uint64_t largestFile = 512 << 20, largestContent = std::uint64_t{4} << 30;

// Below the folder, on every system: some also take "\" for a separator and "C:" for a place of its own.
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

Unpacking::Unpacking(std::string_view file, std::string_view into)
    : path(file), folder(into.empty() ? path.substr(0, path.rfind('/') + 1) : std::string(into) + "/") {
    if (const std::string_view why = fault(); !why.empty()) fail(why);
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
    return content > largestContent ? "too large" : "";
}

Unpacking::~Unpacking() {
    if (archive) zip_discard(archive);
}

void Unpacking::fail(std::string_view why) {
    log("cannot unpack {}: {}", path, why);
    now = State::failed;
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
    if (name.back() == '/') {
        if (!files.createFolder(folder + name)) fail("cannot write");
    } else {
        std::uint64_t size = 0;
        isSafe(next, size);
        const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(archive, next, 0), zip_fclose);
        std::string content;
        char buffer[64 << 10];
        zip_int64_t read = 0;
        // The size is only what the archive claims: more than that is not taken.
        while (file && content.size() <= size && (read = zip_fread(file.get(), buffer, sizeof buffer)) > 0)
            content.append(buffer, static_cast<std::size_t>(read));
        if (!file || read < 0 || content.size() != size)
            fail("damaged at " + name);
        else if (!files.write(folder + name, content))
            fail("cannot write " + name);
    }
    if (now == State::going && ++next == count) now = State::done;
    return now;
}

int QvDecompress(std::string_view archive) {
    Unpacking unpacking(archive);
    while (unpacking.step() == Unpacking::State::going) {
    }
    return unpacking.state() == Unpacking::State::done ? 1 : 0;
}

}  // namespace engine
