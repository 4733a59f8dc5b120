#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

namespace engine {

// An empty folder, which is deleted with this object. Its path ends in a separator.
struct TemporaryFolder {
    TemporaryFolder() {
        std::string pattern = std::filesystem::temp_directory_path() / "game-XXXXXX";
        path = mkdtemp(pattern.data());
        path += '/';
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    ~TemporaryFolder() { std::filesystem::remove_all(path); }

    std::string path;
};

}  // namespace engine
