#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "app/HotUpdater/Manifest.h"
#include "app/HotUpdater/QVupdater.h"
#include "app/LayoutMap.h"
#include "engine/scene/Scheduler.h"

// Brings tables, texts, layouts and pictures up to date before the login. The launch scene shows the update screen
// (LoginUIall/LoginUIView_update) and lets one updater write into it:
//
//     updater = HotUpdater::create({.getUpdateNode = [this]() -> LayoutMap& { return updateMap; },
//                                   .EnterGame = [this] { goOnToTheLogin(); }});
//     updater->initHotUpdateManager();
//     updater->checkUpdate();
//     onTap(updateMap["Button_update"], [this] { updater->checkUpdate(); });
//
// From there the updater asks, fetches, unpacks and tells the player what fails. It ends in one of three ways:
//  - EnterGame(), at the end of a frame: the files are current, or the player goes on with those that are there. The
//    updater may be destroyed in it.
//  - MyApp->restart(): new files are in place, the server is back, or the player confirmed a failure. The launch scene
//    begins anew.
//  - Button_update shows: the player said no, or may try again.
// What an update brought counts from the next start of the game on, so nothing has to be loaded again in EnterGame().
class HotUpdater {
public:
    struct Scene {
        std::function<LayoutMap&()> getUpdateNode;  // the widgets of the screen on display
        std::function<void()> EnterGame;
    };

    // Creates the updater that the build chooses: "updater" in the record "info" is "divide", "single" or "package".
    static std::unique_ptr<HotUpdater> create(Scene UIScene);

    explicit HotUpdater(Scene UIScene) : UIScene(std::move(UIScene)) {}
    virtual ~HotUpdater();
    HotUpdater(const HotUpdater&) = delete;
    HotUpdater& operator=(const HotUpdater&) = delete;

    virtual void initHotUpdateManager();
    // Looks for an update. May be called again at any time.
    virtual void checkUpdate();
    // Asks the server whether it offers an update that it didn't offer at the last check.
    void askForNews(const std::function<void(bool)>& answered) const;
    // Fetches the packages and makes the update. With `force`, the player isn't asked again.
    void doUpdate(bool force = false);

protected:
    using Event = QVupdater::Event;

    // Where the update is made, and the manifest of what the game has now.
    struct Place {
        std::string folder, manifest;
    };
    virtual Place choosePlace() = 0;
    virtual void onUpdateEvent(const Event& event);
    virtual std::uint64_t neededSize(const std::vector<ManifestPackage>& changed) const = 0;
    virtual void ask(std::uint64_t size);
    virtual void onUpdateError(const Event& event);
    virtual void onUnzipError(const Event& event);
    virtual void UpdateFinished();  // new files are in place
    // Reports the fault, and asks whether to try again. If not, the game goes on as it is: a player who can't have the
    // new files, as on a full disk, is not shut out. `beforeIt` is called before another try.
    void offerAnotherTry(const std::string& fault, const std::function<void()>& beforeIt = {});

    bool beginCheck();  // false while an update is under way
    void endUpdate() { busy = false; }
    void showAsk();
    void askForManifest();  // offers to fetch the manifest again; without it, the updater doesn't know what is new
    // Whether an earlier try has fetched the package. A file of the same name may be from another version, so its size
    // counts too.
    bool isFetched(const ManifestPackage& package) const;
    void showUpdateBtn(bool isShow);
    void showProgress(double percent, const std::string& text);
    std::string needText(std::uint64_t size) const;
    std::string progressText(const Event& event) const;
    void enterGame();
    // Wraps a callback so that it does nothing once the launch scene, and the updater with it, has gone.
    template <class Action>
    auto whileHere(Action action) const {
        return [here = std::weak_ptr<const int>(life), action = std::move(action)](auto... arguments) {
            if (!here.expired()) action(arguments...);
        };
    }

    Scene UIScene;
    std::unique_ptr<QVupdater> ame_;
    std::string HotDownloadPath;
    bool force = false;

private:
    void showUnpacking(const std::string& message);
    void waitForServer();
    void knock();

    bool busy = false;              // fetching or unpacking
    bool download_version = false;  // the manifest of the new version is there
    bool load_manifest = false;     // the manifest has been asked for
    engine::Scheduler::Handle finishing = engine::Scheduler::none, knocking = engine::Scheduler::none;
    std::shared_ptr<const int> life = std::make_shared<const int>(0);
};

// Returns a size as players read it: for 1536, 1.5 and "KB".
std::pair<double, std::string> getSizeStr(std::uint64_t size);
