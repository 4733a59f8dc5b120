#include "app/HotUpdater/HotUpdateNew.h"

#include <utility>

#include "app/HotUpdater/UpdateFiles.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/ScreenLayer.h"
#include "app/public/WayOut.h"
#include "app/public/text/TextFit.h"
#include "app/texts/LoginTexts.h"
#include "engine/files/Files.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double closeInset = 28;      // from the upper right corner
constexpr double questionHeight = 70;  // leaves room for the note below it
constexpr double firstWay = -120, firstScale = 1.1, secondWay = 182, secondScale = 0.78;

// Asks the player in which way the packages should be downloaded, if at all.
class WayQuestion : public ScreenLayer {
public:
    enum class Answer { first, second, none };

    WayQuestion(const std::string& text, std::function<void(Answer)> answered) : answered(std::move(answered)) {
        uimap = QVutil->createCellNode("GeneralUIall/GenaralUIView_confirm_DiamondGold");
        addCentered();
        for (const char* shortage : {"Image_baseMap_02", "Image_baseMap_03"}) uimap[shortage].setVisible(false);
        Label& question = uimap.text("Text_tip_N");
        question.setText(text);
        question.setArea({question.size().width, questionHeight});
        fitText(question);
        // The first way's button is on the left. It is also the larger one, as that way is right for most players.
        const double row = uimap["Button_Y"].position().y;
        uimap["Button_Y"].setPosition(firstWay, row);
        uimap["Button_Y"].setScale(firstScale);
        uimap["Button_N"].setPosition(secondWay, row);
        uimap["Button_N"].setScale(secondScale);
        const LayoutMap extras = QVutil->createCellNode("GeneralUIall/Node_update_question");
        extras.text("Text_title").setText(Language->updater.title_need_update);
        uimap.root->addChild(extras.root);
        uimap.text("Text_Y_N").setText(Language->updater.download_site_1);
        uimap.text("Text_N_N").setText(Language->updater.download_site_2);

        auto closeButton = make<Button>("UI/GeneralUI/button/general_button_close01.png",
                                        "UI/GeneralUI/button/general_button_close02.png");
        const Rect frame = uimap["Image_baseMap_01"].boundingBox();
        closeButton->setPosition(frame.right() - closeInset, frame.top() - closeInset);
        closeButton->setName("Button_close");
        uimap.root->addChild(closeButton);

        onTap(uimap["Button_Y"], [this] { answer(Answer::first); });
        onTap(uimap["Button_N"], [this] { answer(Answer::second); });
        onWayOut(*closeButton, [this] { answer(Answer::none); });
        showEffect();
    }

private:
    void answer(Answer way) {
        close();
        answered(way);
    }

    std::function<void(Answer)> answered;
};

}  // namespace

HotUpdateNew::HotUpdateNew(Scene scene) : HotUpdaterOld(std::move(scene)) {
    events.on(QvEvent::DownloadUpdate, [this] { onDownloadCallback(); });
    events.on(QvEvent::DownloadErr, [this] { onDownloadErr(); });
}

// ---- what is new ----

void HotUpdateNew::checkUpdate() {
    if (!beginCheck()) return;
    if (!ame_->isLoaded()) return ame_->checkUpdate();  // reports that there is no manifest
    ame_->QVdownloadManifest();
}

void HotUpdateNew::onUpdateEvent(const Event& event) {
    if (secondWay) return HotUpdaterOld::onUpdateEvent(event);
    const auto& texts = Language->updater;
    switch (event.code) {
        case QVupdater::UPDATE_PROGRESSION:
            if (event.assetId == QVupdater::MANIFEST_ID) return checkDownloadFiles();
            break;
        case QVupdater::ERROR_DOWNLOAD_MANIFEST:
        case QVupdater::ERROR_PARSE_MANIFEST:
            return showFailure(texts.msg_download_err + ":" + UpdateFiles::manifest);
        case QVupdater::UPDATE_FAILED:
        case QVupdater::ERROR_UPDATING:
            return showFailure(event.message);
        case QVupdater::ERROR_DECOMPRESS:
            return showFailure(texts.msg_unzip_err + ":" + event.assetId);
        default:
            break;
    }
    HotUpdaterOld::onUpdateEvent(event);
}

void HotUpdateNew::showFailure(const std::string& text) {
    endUpdate();
    offerAnotherTry(text);
}

void HotUpdateNew::checkDownloadFiles() {
    const auto offered = ame_->getRemoteManifest();
    if (!offered) return showFailure(Language->updater.msg_download_err + ":" + UpdateFiles::manifest);
    if (!ame_->wants(offered->version)) return enterGame();
    showProgress(0, "");
    ask(neededSize(offered->changedSince(ame_->getLocalManifest())));
}

// Returns how many bytes have to be downloaded. Packages that an earlier try has fetched completely are kept, and don't
// count.
std::uint64_t HotUpdateNew::neededSize(const std::vector<ManifestPackage>& changed) const {
    std::uint64_t size = 0;
    for (const auto& package : changed) {
        if (!isFetched(package)) size += package.bytes;
    }
    return size;
}

void HotUpdateNew::ask(std::uint64_t size) {
    ScreenLayer::open<WayQuestion>(needText(size), whileHere([this](WayQuestion::Answer way) {
                                       if (way == WayQuestion::Answer::none) return showUpdateBtn(true);
                                       secondWay = way == WayQuestion::Answer::second;
                                       doUpdate(true);
                                   }));
}

// ---- the phone's downloader ----

void HotUpdateNew::initHotUpdateManager() {
    HotUpdaterOld::initHotUpdateManager();
    ame_->fetch = [this, own = ame_->fetch](const std::string& url, const std::string& path, Http::Progress onProgress,
                                            Http::Done onDone) {
        if (secondWay || !SDKCenter->downloadOneAsset(path, url))
            return own(url, path, std::move(onProgress), std::move(onDone));
        progress = std::move(onProgress);
        done = std::move(onDone);
    };
}

void HotUpdateNew::onDownloadCallback() {
    if (!done) return;
    const auto& info = SDKCenter->downloadInfo;
    if (!info.isComp) return progress(info.current, info.total);
    std::exchange(done, nullptr)({.status = 200});
}

void HotUpdateNew::onDownloadErr() {
    if (done) std::exchange(done, nullptr)({.statusText = SDKCenter->downloadeErr});
}
