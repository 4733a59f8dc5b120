#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

// An empty folder for one test, gone with it. Its path ends in a separator.
struct TemporaryFolder {
    TemporaryFolder() {
        std::string pattern = std::filesystem::temp_directory_path() / "engine-test-XXXXXX";
        path = mkdtemp(pattern.data());
        path += '/';
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    ~TemporaryFolder() { std::filesystem::remove_all(path); }

    std::string path;
};
