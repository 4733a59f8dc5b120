#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "app/Shared.h"
#include "app/View.h"
#include "engine/scene/Dispatcher.h"

// The running application: switches scenes, marks every touch on the screen, reports when the game goes to the
// background and returns, and restarts the game.
class MyAppModule {
public:
    MyAppModule();
    ~MyAppModule();
    MyAppModule(const MyAppModule&) = delete;
    MyAppModule& operator=(const MyAppModule&) = delete;

    engine::Ref<View> enterScene(std::string_view sceneName);
    // Returns to the previous scene or, if there was none, enters the given one.
    void enterFrontScene(std::string_view customSceneName = "");
    // Enters a scene, with a blurred picture of the old one as its background.
    engine::Ref<View> enterSceneWithEff(std::string_view sceneName);
    // The view of the last scene other than the launch scene.
    View* getCurrentView() const { return current_view.get(); }

    // The phone may report the same change twice, but the game is told only once.
    void onEnterBackground();
    void onBackToForeground();
    bool is_background = false;

    void exit();
    // Returns to the launch scene, with nothing left of the account. The caller itself belongs to what is dropped, so
    // the game is rebuilt only at the end of the frame.
    void restart();
    // Set by the start code: drops and rebuilds everything. Without it, restart() resets the modules one by one, at
    // once.
    std::function<void()> fix_restart_runtime;

    // Layers that the back key closes, the topmost first. Only the Japan edition has this. A callback that asks the
    // player first returns true, and calls `secondClose` with his decision.
    using SecondClose = std::function<void(bool closed)>;
    using CloseCallback = std::function<bool(SecondClose secondClose)>;
    void pushTopCloseLayer(const std::string& layerName, CloseCallback closeCallback, bool isNotRemove = false);
    void popTopCloseLayer(const std::string& layerName);
    void popTopCloseLayer();  // closes the topmost, for the back key
    int findLayerIndex(std::string_view layerName) const;
    bool isTopClosLayer() const;
    bool isFinshClose = true;  // false while a layer is closing, or holds the back key (holdBackKey in WayOut.h)

    // These functions delete files from the download folder.
    void clearTempFile();             // all that an interrupted update has left
    void clearTempManifest();         // only the manifest of an interrupted update
    void HotCleanProtoAndDataFile();  // the downloaded protocol and table files

    bool show_btnAni_Bol = true;  // whether touches are marked

private:
    void listenForTaps();
    bool tapBegan(const engine::Touch& touch);
    void hideTapSoon();

    engine::Weak<View> current_view;
    std::string currentName, frontViewName;
    engine::Dispatcher::ListenerRef listener, barsListener;
    std::map<std::string, CloseCallback, std::less<>> closeTopLayers;
    std::vector<std::string> closeTopLayerNames;  // the top one last
};
inline Shared<MyAppModule> MyApp;
