#include "app/HotUpdater/HotUpdaterDivide.h"

#include <algorithm>

#include "app/HotUpdater/HotFileCheck.h"
#include "app/HotUpdater/UpdateFiles.h"
#include "app/HotUpdater/UpdateFolders.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/public/dialogs/Alert.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"

using engine::files;

namespace {

constexpr int hotUpdateFinished = 2;

// Returns what is wrong with the first file whose digest isn't the listed one; empty if there is no such file.
std::string faultIn(const std::string& folder, const std::string& below, const engine::Value& listed) {
    for (const auto& entry : files.list(folder + below)) {
        const std::string path = below + entry.name;
        if (entry.folder) {
            if (const std::string fault = faultIn(folder, path + "/", listed); !fault.empty()) return fault;
            continue;
        }
        const engine::Value& asset = listed[path];
        if (asset.isAbsent()) return "******Md5_list not find file path******\n" + path;
        const std::string md5 = asset["md5"].text("NOT_MD5");
        if (md5 != HotFileCheckModule::ReadFileMD5(folder + path)) return "find error md5:" + md5;
    }
    return "";
}

}  // namespace

HotUpdater::Place HotUpdaterDivide::choosePlace() {
    const auto choice = UpdateFolders::initDownloadPath();
    return {choice.folder, choice.manifest};
}

// Returns how many bytes have to be downloaded. What an earlier try has fetched doesn't count, even if that is only a
// part of a package.
std::uint64_t HotUpdaterDivide::neededSize(const std::vector<ManifestPackage>& changed) const {
    std::uint64_t size = 0;
    for (const auto& package : changed) {
        if (isFetched(package)) continue;
        const std::string begun = HotDownloadPath + "/" + UpdateFiles::underWay(package.name);
        size += package.bytes - std::min(package.bytes, files.size(begun));
    }
    return size;
}

void HotUpdaterDivide::UpdateFinished() {
    SDKCenter->onSDKEvent({{"username", ""}, {"userid", ""}}, hotUpdateFinished);
    HotUpdater::UpdateFinished();
}

void HotUpdaterDivide::checkMD5Assets() const {
    std::string newest;
    for (int index = 1;; ++index) {
        const std::string folder = UpdateFolders::numbered(index);
        if (!files.folderExists(folder)) break;
        newest = folder;
    }
    if (newest.empty() || files.folderExists(newest + "/" + UpdateFiles::success)) return;
    const auto digests = engine::fromJson(files.read("projectMD5.json"));
    if (!digests) return Alert->show("projectMD5.json?");
    const std::string fault = faultIn(newest + "/", "", (*digests)["assets"]);
    Alert->show(fault.empty() ? "success" : fault);
}
