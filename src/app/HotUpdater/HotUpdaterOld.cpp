#include "app/HotUpdater/HotUpdaterOld.h"

#include "app/HotUpdater/UpdateFiles.h"
#include "app/HotUpdater/UpdateFolders.h"
#include "app/MyApp.h"
#include "app/QVutil.h"
#include "app/public/QvFileUtils.h"
#include "app/public/dialogs/Alert.h"
#include "app/texts/LoginTexts.h"
#include "engine/Platform.h"
#include "engine/Strings.h"
#include "engine/files/Files.h"

HotUpdater::Place HotUpdaterOld::choosePlace() {
    const std::string making = QvFileUtilsModule::getDownloadTempPath();
    engine::files.createFolder(making);
    return {making, UpdateFiles::manifest};
}

std::uint64_t HotUpdaterOld::neededSize(const std::vector<ManifestPackage>& changed) const {
    std::uint64_t size = 0, there = 0;
    for (const auto& package : changed) {
        size += package.bytes;
        if (isFetched(package)) there += package.bytes;
    }
    return there == size ? 0 : size;
}

void HotUpdaterOld::onUpdateError(const Event& event) {
    const std::string text =
        engine::formatText("%s,%s,%s,c version:<%d>", Language->updater.title_fail, event.assetId, event.message,
                           engine::platform.global("info")["cpp_version"].integer());
    QVutil->send_log(text);
    offerAnotherTry(text);
}

void HotUpdaterOld::onUnzipError(const Event& event) {
    // If the new version was put aside, the game goes on with the updates before it, so these are kept.
    const auto offered = ame_->getRemoteManifest();
    const bool keeps = offered && UpdateFolders::wasPutAside(offered->version);
    offerAnotherTry(event.assetId + " " + Language->updater.msg_unzip_err,
                    [keeps] { keeps ? QvFileUtils->removeDownloadTemp() : UpdateFolders::clear(); });
}

void HotUpdaterOld::ClearAndReupdate() {
    Alert->showInTurn(Language->updater.title_check_fail, AlertModule::TYPE_OK, [](bool) { MyApp->restart(); });
    UpdateFolders::clear();
}
