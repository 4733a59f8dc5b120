#include "app/MyApp.h"

#include <algorithm>

#include "app/DataCenter/DyDataManager.h"
#include "app/Edition.h"
#include "app/HotUpdater/UpdateFiles.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/net/NetEngine.h"
#include "app/public/GlobalSchedulerHelper.h"
#include "app/public/QvFileUtils.h"
#include "app/public/QvSound.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/items/RewardTip.h"
#include "engine/animation/Skeleton.h"
#include "engine/draw/Graphics.h"
#include "engine/files/Files.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {

constexpr std::string_view launchScene = "LaunchScene";
constexpr int beforeAllOthers = -9999;
constexpr const char* tapName = "texiao";
constexpr int tapTag = 520;
constexpr std::int64_t tapZ = 1000000;
constexpr double tapTime = 0.5;

Node* tapMark() {
    Node* scene = Loop::current()->scene();
    return scene ? scene->child(std::string_view(tapName)) : nullptr;
}

void removeFilesIn(const std::string& folder, const std::function<bool(const std::string&)>& which) {
    for (const auto& entry : files.list(folder)) {
        if (!entry.folder && which(entry.name)) files.remove(folder + "/" + entry.name);
    }
}

}  // namespace

MyAppModule::MyAppModule() { clearTempFile(); }

MyAppModule::~MyAppModule() {
    for (const auto& known : {listener, barsListener}) Loop::current()->dispatcher.remove(known);
}

// ---- scenes ----

Ref<View> MyAppModule::enterScene(std::string_view sceneName) {
    const Ref<View> view = Views->create(sceneName);
    auto scene = make<Node>();
    scene->setName("Scene");
    scene->setSize(Loop::current()->screenSize());
    scene->addChild(view);
    // Set before the scene is entered, since what the scene opens at once may ask for the current view.
    if (sceneName != launchScene) {
        frontViewName = currentName.empty() ? view->name() : currentName;
        currentName = view->name();
        current_view = view;
        listenForTaps();
    }
    Loop::current()->enterScene(scene);
    return view;
}

void MyAppModule::enterFrontScene(std::string_view customSceneName) {
    const std::string name = frontViewName.empty() ? std::string(customSceneName) : frontViewName;
    if (!name.empty()) enterScene(name);
}

Ref<View> MyAppModule::enterSceneWithEff(std::string_view sceneName) {
    Loop& loop = *Loop::current();
    Renderer& renderer = graphics().renderer;
    const Size screen = loop.screenSize();
    const Frame blurred = renderer.blurred(renderer.capture(screen, 1, [&] { loop.draw(renderer); }));
    const Ref<View> view = enterScene(sceneName);
    auto backdrop = make<Image>();
    backdrop->load(blurred);
    backdrop->setPosition(screen.width / 2, screen.height / 2);
    view->addChild(backdrop, -1);
    return view;
}

// ---- the mark of a touch ----

void MyAppModule::listenForTaps() {
    Dispatcher& dispatcher = Loop::current()->dispatcher;
    for (const auto& known : {listener, barsListener}) dispatcher.remove(known);
    // Blocks touches in the bars beside the picture.
    TouchListener bars;
    bars.swallows = true;
    bars.began = [](const Touch& touch) {
        const Size screen = Loop::current()->screenSize();
        return !Rect{0, 0, screen.width, screen.height}.contains(touch.position);
    };
    barsListener = dispatcher.listen(beforeAllOthers, std::move(bars));
    TouchListener taps;
    taps.watches = true;
    taps.began = [this](const Touch& touch) { return tapBegan(touch); };
    taps.moved = [this](const Touch& touch) {
        Node* mark = tapMark();
        if (!mark) return;
        if (show_btnAni_Bol)
            mark->setPosition(touch.position);
        else
            mark->setVisible(false);
    };
    taps.ended = [this](const Touch&) { hideTapSoon(); };
    listener = dispatcher.listen(beforeAllOthers, std::move(taps));
}

bool MyAppModule::tapBegan(const Touch& touch) {
    NetEngine->noticeTouch();
    Node* mark = tapMark();
    if (mark) mark->setVisible(false);
    if (!show_btnAni_Bol || !Loop::current()->scene()) return false;
    if (!mark) {
        auto made = make<Node>();
        made->setName(tapName);
        if (const auto ring = Skeleton::load("battle/TX_dianji/TX_dianji.json", "battle/TX_dianji/TX_dianji.atlas")) {
            ring->setTag(tapTag);
            made->addChild(ring);
        }
        Loop::current()->scene()->addChild(made, tapZ);
        mark = made.get();
    }
    mark->setVisible(true);
    mark->setPosition(touch.position);
    if (auto* ring = dynamic_cast<Skeleton*>(mark->child(tapTag))) ring->set("dianji");
    hideTapSoon();
    return true;
}

void MyAppModule::hideTapSoon() {
    Node* mark = tapMark();
    if (!mark) return;
    mark->stopAllActions();
    mark->run(sequence(delay(tapTime), hide()));
}

// ---- background, exit, restart ----

void MyAppModule::onEnterBackground() {
    if (std::exchange(is_background, true)) return;
    NetEngine->onEnterBackground();
    QvEventCenter->DispichEvent(QvEvent::EnterBackground);
}

void MyAppModule::onBackToForeground() {
    if (!std::exchange(is_background, false)) return;
    NetEngine->onBackToForeground();
    QvEventCenter->DispichEvent(QvEvent::BackToForeground);
}

void MyAppModule::exit() { Loop::current()->end(); }

void MyAppModule::restart() {
    QvSound->ClearAudio();
    if (fix_restart_runtime) return Loop::current()->atFrameEnd(fix_restart_runtime);
    QVutil->clearCache();
    NetEngine->reset();
    QvEventCenter->DispichEvent(QvEvent::Restarting);
    DyDataManager.load();  // resets every state table to what it was before a login
    GlobalSchedulerHelper->clearAllHandler();
    SDKCenter->dataReset();
    Alert->clean();
    RewardTip->clean();
    enterScene(launchScene);
}

// ---- layers that the back key closes ----

void MyAppModule::pushTopCloseLayer(const std::string& layerName, CloseCallback closeCallback, bool isNotRemove) {
    if (!edition().backKeyClosesInTurn) return;
    if (closeTopLayers.contains(layerName)) {
        if (isNotRemove) return;
        popTopCloseLayer(layerName);
    }
    closeTopLayers[layerName] = std::move(closeCallback);
    closeTopLayerNames.push_back(layerName);
}

void MyAppModule::popTopCloseLayer(const std::string& layerName) {
    closeTopLayers.erase(layerName);
    const auto found = std::find(closeTopLayerNames.begin(), closeTopLayerNames.end(), layerName);
    if (found != closeTopLayerNames.end()) closeTopLayerNames.erase(found);
    isFinshClose = true;
}

void MyAppModule::popTopCloseLayer() {
    if (!isFinshClose || closeTopLayerNames.empty()) return;
    const std::string name = closeTopLayerNames.back();
    const CloseCallback close = closeTopLayers[name];
    if (!close) return;
    isFinshClose = false;
    const bool asksFirst = close([this, name](bool closed) {
        isFinshClose = true;
        if (closed) popTopCloseLayer(name);
    });
    if (!asksFirst) popTopCloseLayer(name);
}

int MyAppModule::findLayerIndex(std::string_view layerName) const {
    const auto found = std::find(closeTopLayerNames.begin(), closeTopLayerNames.end(), layerName);
    return found == closeTopLayerNames.end() ? 0 : static_cast<int>(found - closeTopLayerNames.begin()) + 1;
}

bool MyAppModule::isTopClosLayer() const {
    return edition().backKeyClosesInTurn && isFinshClose && !closeTopLayerNames.empty();
}

// ---- clean-ups ----

void MyAppModule::clearTempFile() { removeFilesIn(QvFileUtilsModule::getDownloadPath(), UpdateFiles::isLeftover); }

void MyAppModule::clearTempManifest() {
    files.remove(QvFileUtilsModule::getDownloadPath() + "/" + UpdateFiles::fetchedManifest);
}

void MyAppModule::HotCleanProtoAndDataFile() {
    for (const char* folder : {"/res/proto", "/res/data"})
        removeFilesIn(QvFileUtilsModule::getDownloadPath() + folder, [](const std::string&) { return true; });
}
