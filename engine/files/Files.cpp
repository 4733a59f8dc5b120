#include "engine/files/Files.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/Log.h"

namespace fs = std::filesystem;

namespace engine {

namespace {

std::string asFolder(std::string_view path) {
    std::string folder(path);
    if (!folder.empty() && folder.back() != '/') folder += '/';
    return folder;
}

bool isFile(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error);
}

// Logs a failure, and returns whether there was none.
bool succeeded(const std::error_code& error, std::string_view what, std::string_view path) {
    if (error) log("cannot {} {}: {}", what, path, error.message());
    return !error;
}

}  // namespace

Files::Files(std::string_view package, std::string_view writable) {
    setWritablePath(writable);
    const std::string root = asFolder(package);
    setSearchPaths({root, root + "res/", root + "res/layouts/"});
}

void Files::setWritablePath(std::string_view folder) {
    writable = asFolder(folder);
    found.clear();
}

void Files::setSearchPaths(const std::vector<std::string>& folders) {
    paths.clear();
    for (const std::string& folder : folders) paths.push_back(asFolder(folder));
    found.clear();
}

void Files::addSearchPathInFront(std::string_view folder) {
    paths.insert(paths.begin(), asFolder(folder));
    found.clear();
}

std::string Files::fullPath(std::string_view name) const {
    if (name.empty()) return {};
    if (fs::path(name).is_absolute()) return isFile(std::string(name)) ? std::string(name) : std::string();
    if (const auto known = found.find(name); known != found.end()) return known->second;
    for (const std::string& folder : paths) {
        std::string path = folder + std::string(name);
        if (isFile(path)) return found.emplace(name, std::move(path)).first->second;
    }
    return {};
}

std::string Files::read(std::string_view name) const { return readIfThere(name).value_or(""); }

std::optional<std::string> Files::readIfThere(std::string_view name) const {
    const std::string path = fullPath(name);
    if (path.empty()) return std::nullopt;
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file) return std::nullopt;
    std::string content(static_cast<std::size_t>(file.tellg()), '\0');
    file.seekg(0);
    file.read(content.data(), static_cast<std::streamsize>(content.size()));
    if (!file) return std::nullopt;
    return content;
}

std::uint64_t Files::size(std::string_view name) const {
    std::error_code error;
    const auto size = fs::file_size(fullPath(name), error);
    return error ? 0 : size;
}

std::string Files::writablePlace(std::string_view name) const {
    return fs::path(name).is_absolute() ? std::string(name) : writable + std::string(name);
}

bool Files::write(std::string_view name, std::string_view content, Readers readers) {
    const std::string path = writablePlace(name);
    if (writable.empty() && !fs::path(name).is_absolute()) {
        log("cannot write {}: no writable folder is set", name);
        return false;
    }
    std::error_code error;
    fs::create_directories(fs::path(path).parent_path(), error);
    const std::string beside = path + ".new";
    std::ofstream file(beside, std::ios::binary | std::ios::trunc);
    // Others must lose access before the first byte of content is in the file.
    if (file && readers == Readers::owner)
        fs::permissions(beside, fs::perms::owner_read | fs::perms::owner_write, error);
    file.write(content.data(), static_cast<std::streamsize>(content.size()));
    file.close();
    if (!file || error) {
        log("cannot write {}", path);
        fs::remove(beside, error);
        return false;
    }
    if (rename(beside, path)) return true;
    fs::remove(beside, error);
    return false;
}

bool Files::rename(std::string_view from, std::string_view to) {
    std::error_code error;
    fs::rename(writablePlace(from), writablePlace(to), error);
    found.clear();
    return succeeded(error, "rename", from);
}

bool Files::remove(std::string_view name) {
    const std::string path = writablePlace(name);
    std::error_code error;
    if (fs::is_directory(fs::symlink_status(path, error))) return false;
    const bool removed = fs::remove(path, error);
    found.clear();
    return succeeded(error, "remove", path) && removed;
}

bool Files::folderExists(std::string_view folder) const {
    std::error_code error;
    return fs::is_directory(writablePlace(folder), error);
}

bool Files::createFolder(std::string_view folder) {
    const std::string path = writablePlace(folder);
    std::error_code error;
    fs::create_directories(path, error);
    return succeeded(error, "create folder", path);
}

bool Files::removeFolder(std::string_view folder) {
    if (folder.empty() || !folderExists(folder)) return false;
    std::string path = writablePlace(folder);
    while (path.size() > 1 && path.back() == '/') path.pop_back();
    std::error_code error;
    fs::remove_all(path, error);
    found.clear();
    return succeeded(error, "remove folder", path);
}

std::vector<Files::Entry> Files::list(std::string_view folder) const {
    std::vector<Entry> entries;
    std::error_code error;
    for (fs::directory_iterator entry(writablePlace(folder), error), end; !error && entry != end;
         entry.increment(error))
        entries.push_back({entry->path().filename().string(), entry->is_directory(error)});
    std::sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) { return a.name < b.name; });
    return entries;
}

}  // namespace engine
