#include "app/GlobalHelper.h"

#include "app/DataCenter/RoleData.h"
#include "app/HotUpdater/UpdateFolders.h"
#include "app/MyApp.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/net/NetEngine.h"
#include "engine/Platform.h"

namespace {

engine::Value android_back(const engine::Value&) {
    if (RoleData->player_info.hasFinishedGuide() && MyApp->isTopClosLayer() && NetEngine->checkWaitingCount())
        MyApp->popTopCloseLayer();
    else
        SDKCenter->onSDKExit();
    return 1;
}

}  // namespace

void loadGlobalHelper() {
    using engine::platform;
    platform.offer("android_back", android_back);
    platform.offer("EnterBackground", [](const engine::Value&) {
        if (MyApp) MyApp->onEnterBackground();
        UpdateFolders::gameEnded();  // a phone may end the game in the background without notice
        return engine::Value();
    });
    platform.offer("BackToForeground", [](const engine::Value&) {
        if (MyApp) MyApp->onBackToForeground();
        return engine::Value();
    });
}
