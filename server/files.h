#pragma once

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <fstream>
#include <optional>
#include <sstream>
#include <string>

// Returns the file's content, or nothing if the file can't be opened.
inline std::optional<std::string> readFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return std::nullopt;
    std::ostringstream content;
    content << file.rdbuf();
    return std::move(content).str();
}

// Makes sure that what was written to this file or folder survives a power cut, unless the file system can't promise
// that. False if the disk fails to store it.
inline bool settleOnDisk(const std::filesystem::path& fileOrFolder) {
    const int handle = open(fileOrFolder.c_str(), O_RDONLY);
    if (handle < 0) return false;
    const bool settled = fsync(handle) == 0 || errno == EINVAL;
    return close(handle) == 0 && settled;
}
