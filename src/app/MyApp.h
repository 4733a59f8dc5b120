#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "app/Shared.h"
#include "app/View.h"
#include "engine/scene/Dispatcher.h"

// The running application: switches scenes, marks every touch on the screen, passes on that the player went away and
// came back, and starts over when it has to.
class MyAppModule {
public:
    MyAppModule();
    ~MyAppModule();
    MyAppModule(const MyAppModule&) = delete;
    MyAppModule& operator=(const MyAppModule&) = delete;

    engine::Ref<View> enterScene(std::string_view sceneName);
    // Back to the scene before, else to the given one.
    void enterFrontScene(std::string_view customSceneName = "");
    // The new scene stands before a blurred picture of the old one.
    engine::Ref<View> enterSceneWithEff(std::string_view sceneName);
    // The view of the last scene other than the launch scene.
    View* getCurrentView() const { return current_view.get(); }

    // The phone may report one change twice; the game hears of it once.
    void onEnterBackground();
    void onBackToForeground();
    bool is_background = false;

    void exit();
    // Back to the launch scene, with nothing left of the account. Whoever calls stands in what is dropped, so the
    // whole game is rebuilt at the end of the frame.
    void restart();
    // Set by the start code: drops and rebuilds everything. Without it, the restart goes step by step, at once.
    std::function<void()> fix_restart_runtime;

    // Layers that the back key closes from the top, in the Japan edition. A close operation that asks the player first
    // answers true and calls `secondClose` with what was decided.
    using SecondClose = std::function<void(bool closed)>;
    using CloseCallback = std::function<bool(SecondClose secondClose)>;
    void pushTopCloseLayer(const std::string& layerName, CloseCallback closeCallback, bool isNotRemove = false);
    void popTopCloseLayer(const std::string& layerName);
    void popTopCloseLayer();  // the back key
    int findLayerIndex(std::string_view layerName) const;
    bool isTopClosLayer() const;
    bool isFinshClose = true;  // false while a close is under way, or something must not be left by the back key

    // Leftovers of an interrupted update, in the download folder.
    void clearTempFile();
    void clearTempManifest();
    void HotCleanProtoAndDataFile();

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
