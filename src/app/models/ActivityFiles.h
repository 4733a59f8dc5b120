#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "app/DataCenter/DyActivity.h"

// Fetches the activities' files from the server; DyActivity keeps them.
class ActivityFilesModule {
public:
    ~ActivityFilesModule();

    void loadJson(const DyActivityModule::ActiveData& active, std::function<void(bool stored)> done);
    // Fetches first if need be. Hands over an empty file when that fails.
    void checkAndLoadJson(int active_id, std::function<void(const ActivityFile&)> done);
    // All of a kind. ActivityFileRead tells of each.
    void loadFiles(int active_type);

private:
    std::vector<std::uint64_t> fetches;
};
inline Shared<ActivityFilesModule> ActivityFiles;
