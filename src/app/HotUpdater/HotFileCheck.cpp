#include "app/HotUpdater/HotFileCheck.h"

#include <memory>

#include "app/public/QvFileUtils.h"
#include "app/public/dialogs/Alert.h"
#include "app/texts/LoginTexts.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/files/Codecs.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"
#include "engine/net/Http.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

constexpr int filesPerTick = 10;
constexpr double tick = 0.001;  // every frame

// Returns the file's path in the download folder; empty if it would lead out of there.
std::string downloaded(const std::string& path) {
    const bool inside = !path.starts_with('/') && ("/" + path + "/").find("/../") == std::string::npos;
    return inside ? QvFileUtilsModule::getDownloadPath() + "/" + path : "";
}

}  // namespace

std::string HotFileCheckModule::ReadFileMD5(std::string_view filepath) {
    const std::string md5 = md5OfFile(filepath);
    if (md5 == "NO_MD5") log("cannot read {}", filepath);
    return md5;
}

bool HotFileCheckModule::CheckFileMD5(std::string_view filepath, std::string_view md5) {
    const std::string found = ReadFileMD5(filepath);
    if (found != md5) log("{}: the digest is {} and should be {}", filepath, found, md5);
    return found == md5;
}

void HotFileCheckModule::CheckHotFiles(std::string_view configbuff, Callback callback) {
    struct Batch {
        Value::List list;
        std::size_t next = 0;
        std::vector<std::string> error_list;
    };
    const auto batch = std::make_shared<Batch>();
    if (const auto decoded = fromJson(configbuff); decoded && decoded->isList())
        batch->list = decoded->list();
    else
        log("the list of digests is no list");

    ClearTimer();
    timer = Loop::current()->scheduler.every(tick, [this, batch, callback = std::move(callback)] {
        for (int i = 0; i < filesPerTick; ++i) {
            if (batch->next == batch->list.size()) {
                ClearTimer();
                return callback(batch->error_list);
            }
            const Value& file = batch->list[batch->next++];
            const std::string path = file["path"].text();
            if (!CheckFileMD5(downloaded(path), file["md5"].text())) batch->error_list.push_back(path);
        }
    });
}

void HotFileCheckModule::ClearTimer() {
    if (Loop::current()) Loop::current()->scheduler.cancel(timer);
    timer = Scheduler::none;
}

void HotFileCheckModule::DownloadAssetConfig(Callback callback) {
    const std::string address = platform.global(QvFileUtilsModule::getOriginInfoPath())["md5_list"].text();
    if (address.empty()) return log("this build has no list of digests");
    http.get(address, [this, callback = std::move(callback)](const HttpReply& reply) {
        log("md5config.json: {} {}", reply.status, reply.statusText);
        if (reply.status == 200) return CheckHotFiles(reply.body, callback);
        Alert->showInTurn(Language->updater.remote_Manifest_fail, AlertModule::TYPE_YES_NO,
                          [this, callback](bool again) {
                              if (again) DownloadAssetConfig(callback);
                          });
    });
}

void HotFileCheckModule::TestCheckFileMD5() const {
    const auto manifest = fromJson(files.read(QvFileUtilsModule::getDownloadPath() + "/project_test.manifest"));
    if (!manifest) return log("there is no project_test.manifest");
    log("---- files that differ ----");
    for (const auto& [path, asset] : (*manifest)["assets"].map()) {
        if (!CheckFileMD5(downloaded(path), asset["md5"].text())) log("{}", path);
    }
    log("---------------------------");
}
