#include "app/QvInit.h"

#include "app/CTAdorn/CTChangeCircle.h"
#include "app/CTAdorn/CTPropPath.h"
#include "app/CTGuide/CTGuideManage.h"
#include "app/CTXunLu/CTPersonCircle.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/CTXunLu/CTSearchPath.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyDataManager.h"
#include "app/Define.h"
#include "app/Friend/FDSearchCenter.h"
#include "app/Friend/FDSearchPath.h"
#include "app/GlobalHelper.h"
#include "app/HotUpdater/HotFileCheck.h"
#include "app/IconPath.h"
#include "app/Language.h"
#include "app/MapTile/A_star.h"
#include "app/MapTile/CTAdornCenter.h"
#include "app/MapTile/MainMapListener.h"
#include "app/MapTile/TileMapListener.h"
#include "app/PayUI/PayUIlayer.h"
#include "app/QVutil.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/QvFixEngineBug.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/TalkData/TalkDataHelp.h"
#include "app/models/ModelsManager.h"
#include "app/public/Alert.h"
#include "app/public/CTButtonTalk.h"
#include "app/public/ErrMessage.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/GlobalSchedulerHelper.h"
#include "app/public/ImageCheckBox.h"
#include "app/public/MoveMessage.h"
#include "app/public/MsgParser.h"
#include "app/public/QvFileUtils.h"
#include "app/public/QvSound.h"
#include "app/public/RewardTip.h"
#include "app/public/ServerTime.h"
#include "app/public/StoryNode.h"
#include "app/public/TipNodeHelper.h"
#include "app/public/WaitingHttpLayer.h"
#include "app/public/WaitingLayer.h"
#include "app/public/TopCurrencyNode.h"

namespace {

// A module may use every one above it while it loads.
template <class Action>
void forEachModule(Action action) {
    action(QvFixEngineBug);
    action(GlobalSchedulerHelper);
    action(TalkDataHelp);
    action(SDKCenter);
    action(Language);
    action(Define);
    action(QvEventCenter);
    action(ConfigData);
    action(IconPath);
    action(QVutil);
    action(ServerTime);
    action(ModelsManager);
    action(DyDataManager);
    action(Alert);
    action(ErrMessage);
    action(MoveMessage);
    action(QvSound);
    action(RewardTip);
    action(TipNodeHelper);
    action(WaitingLayer);
    action(WaitingHttpLayer);
    action(TopCurrencyNode);
    action(CTButtonTalk);
    action(FastSkipHelper);
    action(QvFileUtils);
    action(HotFileCheck);
    action(PayUIlayer);
    action(ImageCheckBox);
    action(CTPropPath);
    action(TileMapListener);
    action(MainMapListener);
    action(CTAdornCenter);
    action(A_star);
    action(CTSearchPath);
    action(CTSearchCenter);
    action(FDSearchPath);
    action(FDSearchCenter);
    action(CTPersonCircle);
    action(CTChangeCircle);
    action(CTGuideManage);
    action(StoryNode);
    action(MsgParser);
}

}  // namespace

void QvInit() {
    QvUnload();
    loadGlobalHelper();
    forEachModule([](auto& module) { module.load(); });
    WaitingLayer->followConnection();
    QvSound->init();
}

void QvUnload() {
    forEachModule([](auto& module) { module.unload(); });
}
