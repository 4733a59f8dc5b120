#pragma once

#include "app/HotUpdater/HotUpdaterOld.h"
#include "app/QvEventCenter/QvEventCenter.h"

// Lets the player choose between two ways of downloading: through the phone's own downloader, or through the game's.
class HotUpdateNew : public HotUpdaterOld {
public:
    explicit HotUpdateNew(Scene UIScene);

    void initHotUpdateManager() override;
    void checkUpdate() override;

protected:
    void onUpdateEvent(const Event& event) override;
    std::uint64_t neededSize(const std::vector<ManifestPackage>& changed) const override;
    void ask(std::uint64_t size) override;

private:
    void checkDownloadFiles();
    void showFailure(const std::string& text);
    void onDownloadCallback();
    void onDownloadErr();

    bool secondWay = false;
    engine::Http::Progress progress;  // of the file that the phone fetches
    engine::Http::Done done;
    Listening events;
};
