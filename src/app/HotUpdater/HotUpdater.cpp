#include "app/HotUpdater/HotUpdater.h"

#include "app/DebugLog.h"
#include "app/Edition.h"
#include "app/HotUpdater/HotUpdateNew.h"
#include "app/HotUpdater/HotUpdaterDivide.h"
#include "app/HotUpdater/HotUpdaterOld.h"
#include "app/HotUpdater/UpdateFiles.h"
#include "app/HotUpdater/UpdateFolders.h"
#include "app/MyApp.h"
#include "app/QVutil.h"
#include "app/public/GlobalSchedulerHelper.h"
#include "app/public/QvFileUtils.h"
#include "app/public/dialogs/Alert.h"
#include "app/texts/LoginTexts.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double finishTime = 2;  // the full bar can be seen before the game starts anew
constexpr double untilNextKnock = 4;

std::string versionAddress() {
    return platform.global(QvFileUtilsModule::getOriginInfoPath())["manifest_base"].text() + UpdateFiles::version;
}

}  // namespace

std::pair<double, std::string> getSizeStr(std::uint64_t size) {
    const auto number = static_cast<double>(size);
    if (size > 1024 * 1024) return {number / 1024 / 1024, "MB"};
    if (size > 1024) return {number / 1024, "KB"};
    return {number, "bytes"};
}

std::unique_ptr<HotUpdater> HotUpdater::create(Scene UIScene) {
    const std::string chosen = UpdateFolders::chosenUpdater();
    if (chosen == "single") return std::make_unique<HotUpdaterOld>(std::move(UIScene));
    if (chosen == "package") return std::make_unique<HotUpdateNew>(std::move(UIScene));
    return std::make_unique<HotUpdaterDivide>(std::move(UIScene));
}

HotUpdater::~HotUpdater() {
    if (!Loop::current()) return;
    for (const auto handle : {finishing, knocking}) Loop::current()->scheduler.cancel(handle);
}

void HotUpdater::initHotUpdateManager() {
    Place place = choosePlace();
    HotDownloadPath = place.folder;
    ame_ = std::make_unique<QVupdater>(place.manifest, place.folder);
    ame_->setRemoteManifestUrl(platform.global(QvFileUtilsModule::getOriginInfoPath())["manifest_base"].text());
    ame_->listener = [this](const Event& event) { onUpdateEvent(event); };
    const std::string putAside = UpdateFolders::takeNewsOfPutAside();
    if (putAside.empty()) return;
    QVutil->send_log(putAside);
    Alert->showInTurn(Language->updater.put_aside);
}

bool HotUpdater::beginCheck() {
    if (busy) return false;
    UIScene.getUpdateNode()["Button_ok"].setVisible(false);
    showUpdateBtn(false);
    showProgress(0, Language->updater.decompressing);
    return true;
}

void HotUpdater::checkUpdate() {
    if (!beginCheck()) return;
    if (download_version) return showAsk();
    ame_->checkUpdate();
}

void HotUpdater::askForNews(const std::function<void(bool)>& answered) const {
    http.get(versionAddress(), whileHere([this, answered](const HttpReply& reply) {
                 const std::string before = ame_->offeredVersion(), version = versionIn(reply.body);
                 answered(!before.empty() && version != before && ame_->wants(version));
             }));
}

void HotUpdater::doUpdate(bool forced) {
    busy = true;
    showUpdateBtn(false);
    ame_->update();
    force = forced;
}

void HotUpdater::enterGame() {
    // EnterGame() may destroy the updater, so it is called when none of the updater's functions is running any more.
    Loop::current()->atFrameEnd(whileHere([enter = UIScene.EnterGame] { enter(); }));
}

// ---- what the manager tells ----

void HotUpdater::onUpdateEvent(const Event& event) {
    const auto& texts = Language->updater;
    switch (event.code) {
        case QVupdater::ERROR_NO_LOCAL_MANIFEST:
            // The game can do without updates, but the player must be able to enter it.
            return Alert->showInTurn(texts.no_loacl_Manifest, AlertModule::TYPE_OK,
                                     whileHere([this](bool) { enterGame(); }));
        case QVupdater::ERROR_DOWNLOAD_MANIFEST:
            return event.assetId == QVupdater::VERSION_ID ? waitForServer() : askForManifest();
        case QVupdater::ERROR_PARSE_MANIFEST:
            return offerAnotherTry(texts.remote_Manifest_fail);
        case QVupdater::NEW_VERSION_FOUND:
            if (!std::exchange(load_manifest, true)) ame_->QVdownloadManifest();
            return;
        case QVupdater::ALREADY_UP_TO_DATE:
            return enterGame();
        case QVupdater::UPDATE_PROGRESSION:
            if (event.assetId == QVupdater::VERSION_ID) return debugLog("Version file: {}%", event.percent);
            if (event.assetId != QVupdater::MANIFEST_ID) return showProgress(event.percent, progressText(event));
            debugLog("Manifest file: {}%", event.percent);
            download_version = true;
            if (!force) showAsk();
            return;
        case QVupdater::ASSET_UPDATED:
            return log("updated: {}", event.assetId);
        case QVupdater::ERROR_UPDATING:
            endUpdate();
            return onUpdateError(event);
        case QVupdater::UPDATE_FAILED:
            endUpdate();
            return offerAnotherTry(event.assetId + " " + texts.msg_download_err);
        case QVupdater::ERROR_DECOMPRESS:
            endUpdate();
            return onUnzipError(event);
        case QVupdater::DECOMPRESSING:
            return showUnpacking(event.message);
        case QVupdater::UPDATE_FINISHED:
            finishing = Loop::current()->scheduler.after(finishTime, [this] { UpdateFinished(); });
            return GlobalSchedulerHelper->addOneHandler(finishing);
    }
}

void HotUpdater::onUpdateError(const Event&) { offerAnotherTry(Language->updater.title_fail); }

void HotUpdater::onUnzipError(const Event& event) {
    offerAnotherTry(event.assetId + " " + Language->updater.msg_unzip_err);
}

void HotUpdater::offerAnotherTry(const std::string& fault, const std::function<void()>& beforeIt) {
    Alert->showInTurn(fault + "\n" + Language->updater.try_again, AlertModule::TYPE_YES_NO,
                      whileHere([this, beforeIt](bool again) {
                          if (!again) return enterGame();
                          if (beforeIt) beforeIt();
                          MyApp->restart();
                      }));
}

void HotUpdater::UpdateFinished() { MyApp->restart(); }

// ---- a server that does not answer ----

void HotUpdater::waitForServer() {
    const auto& texts = Language->updater;
    Alert->showInTurn(texts.remote_Manifest_fail + "\n" + texts.server_away, AlertModule::TYPE_YES_NO,
                      [](bool again) { again ? MyApp->restart() : MyApp->exit(); });
    knock();
}

void HotUpdater::knock() {
    knocking = Loop::current()->scheduler.after(untilNextKnock, [this] {
        http.get(versionAddress(),
                 whileHere([this](const HttpReply& reply) { reply.status == 200 ? MyApp->restart() : knock(); }));
    });
}

// ---- the question ----

void HotUpdater::showAsk() {
    const auto offered = ame_->getRemoteManifest();
    if (!offered) return askForManifest();
    const auto changed = offered->changedSince(ame_->getLocalManifest());
    if (changed.empty() || UpdateFolders::wasPutAside(offered->version)) return enterGame();
    const std::uint64_t size = neededSize(changed);
    // Everything was fetched before, and only waits to be unpacked.
    if (size == 0) return doUpdate();
    showProgress(0, "");
    ask(size);
}

void HotUpdater::askForManifest() {
    Alert->showInTurn(Language->updater.msg_download_info_fail, AlertModule::TYPE_YES_NO,
                      whileHere([this](bool again) { again ? ame_->QVdownloadManifest() : enterGame(); }));
}

bool HotUpdater::isFetched(const ManifestPackage& package) const {
    const std::string file = HotDownloadPath + "/" + package.name;
    return files.exists(file) && files.size(file) == package.bytes;
}

void HotUpdater::ask(std::uint64_t size) {
    Alert->showInTurn(needText(size), AlertModule::TYPE_YES_NO,
                      whileHere([this](bool yes) { yes ? doUpdate() : showUpdateBtn(true); }));
}

// ---- the screen ----

void HotUpdater::showUpdateBtn(bool isShow) {
    LayoutMap& screen = UIScene.getUpdateNode();
    for (const char* name : {"Button_update", "Button_Clean"}) {
        if (Node* button = screen.find(name)) button->setVisible(isShow);
    }
}

void HotUpdater::showProgress(double percent, const std::string& text) {
    LayoutMap& screen = UIScene.getUpdateNode();
    screen.get<LoadingBar>("LoadingBar").setPercent(percent);
    screen.text("Text_process").setText(text);
}

void HotUpdater::showUnpacking(const std::string& message) {
    const std::string& text = Language->updater.decompressing;
    if (message.empty()) return showProgress(100, text);
    const double unpacked = Value(message.substr(0, message.find('/'))).number();
    const double all = Value(message.substr(message.find('/') + 1)).number();
    showProgress(all > 0 ? 100 * unpacked / all : 100, text + ":" + message);
}

std::string HotUpdater::needText(std::uint64_t size) const {
    const auto [number, unit] = getSizeStr(size);
    return Language->need_update(formatText(size > 1024 ? "%.1f" : "%.0f", number), unit);
}

std::string HotUpdater::progressText(const Event& event) const {
    const auto [now, nowUnit] = getSizeStr(event.now);
    const auto [total, totalUnit] = getSizeStr(event.total);
    const int percent = static_cast<int>(event.percent);
    if (edition().explainsUpdate)
        return formatText("%s%d%%,%.2f%s/%.2f%s", Language->updater.updating_japan, percent, now, nowUnit, total,
                          totalUnit);
    return formatText("%d%%,size:%.2f%s/%.2f%s", percent, now, nowUnit, total, totalUnit);
}
