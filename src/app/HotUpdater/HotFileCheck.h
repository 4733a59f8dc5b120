#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "app/Shared.h"
#include "engine/scene/Scheduler.h"

// Compares downloaded files with the digests that they should have. For development builds and their tools: the updates
// check their packages themselves.
class HotFileCheckModule {
public:
    HotFileCheckModule() = default;
    HotFileCheckModule(const HotFileCheckModule&) = delete;
    ~HotFileCheckModule() { ClearTimer(); }

    // "NO_MD5" for a file that cannot be read.
    static std::string ReadFileMD5(std::string_view filepath);
    static bool CheckFileMD5(std::string_view filepath, std::string_view md5);

    // Tests the files of a list, [{"path": below the download folder, "md5": digest} ...], a few in each frame, and
    // tells which differ. A new batch ends the one before without an answer.
    using Callback = std::function<void(const std::vector<std::string>& error_list)>;
    void CheckHotFiles(std::string_view configbuff, Callback callback);
    void ClearTimer();

    // The same with the list of the development server: `md5_list` among the addresses of the build.
    void DownloadAssetConfig(Callback callback);
    void StartCheck(Callback callback) { DownloadAssetConfig(std::move(callback)); }

    // Writes to the log which files differ from "project_test.manifest" in the download folder.
    void TestCheckFileMD5() const;

private:
    engine::Scheduler::Handle timer = engine::Scheduler::none;
};
inline Shared<HotFileCheckModule> HotFileCheck;
