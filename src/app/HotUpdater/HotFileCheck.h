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

    // Returns the file's digest, or "NO_MD5" if it can't be read.
    static std::string ReadFileMD5(std::string_view filepath);
    static bool CheckFileMD5(std::string_view filepath, std::string_view md5);

    // Tests the files of a list, [{"path": below the download folder, "md5": digest} ...], a few in each frame, and
    // tells which differ. A new check ends the one before, which then never calls back.
    using Callback = std::function<void(const std::vector<std::string>& error_list)>;
    void CheckHotFiles(std::string_view configbuff, Callback callback);
    void ClearTimer();

    // Like CheckHotFiles(), with a list from the development server. The list's address is `md5_list` among the
    // addresses of the build.
    void DownloadAssetConfig(Callback callback);
    void StartCheck(Callback callback) { DownloadAssetConfig(std::move(callback)); }

    // Writes to the log which files differ from "project_test.manifest" in the download folder.
    void TestCheckFileMD5() const;

private:
    engine::Scheduler::Handle timer = engine::Scheduler::none;
};
inline Shared<HotFileCheckModule> HotFileCheck;
