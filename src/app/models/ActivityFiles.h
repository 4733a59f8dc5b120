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
    // Fetches the file first if need be. If that fails, `done` gets an empty one.
    void checkAndLoadJson(int active_id, std::function<void(const ActivityFile&)> done);
    // Loads the files of all activities of this type. QvEvent::ActivityFileRead reports each.
    void loadFiles(int active_type);

private:
    std::vector<std::uint64_t> fetches;
};
inline Shared<ActivityFilesModule> ActivityFiles;
