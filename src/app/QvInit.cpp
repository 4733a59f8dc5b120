#include "app/QvInit.h"

#include "app/CTAdorn/AdornMaker.h"
#include "app/CTAdorn/CTPropPath.h"
#include "app/CTGuide/CTGuide.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/CTXunLu/CTSearchPath.h"
#include "app/CTXunLu/RestaurantNews.h"
#include "app/Chat/BarrageHelp.h"
#include "app/DataCenter/A_star.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyDataManager.h"
#include "app/Define.h"
#include "app/Friend/FDSearchCenter.h"
#include "app/Friend/FDSearchPath.h"
#include "app/GlobalHelper.h"
#include "app/HotUpdater/HotFileCheck.h"
#include "app/IconPath.h"
#include "app/KearaUI/WaitingHttpLayer.h"
#include "app/Language.h"
#include "app/LoadedModules.h"
#include "app/Login/LaunchScene.h"
#include "app/MainUI/MainScene.h"
#include "app/MapTile/MainMapListener.h"
#include "app/MapTile/TileMapListener.h"
#include "app/Mission/MissionRewardTipJP.h"
#include "app/QVutil.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/QvFixEngineBug.h"
#include "app/QvWidget/ImageCheckBox.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/TalkData/TalkDataHelp.h"
#include "app/View.h"
#include "app/Way.h"
#include "app/models/ActivityFiles.h"
#include "app/models/AdornSaving.h"
#include "app/models/ModelsManager.h"
#include "app/public/Announcements.h"
#include "app/public/CTButtonTalk.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/GlobalSchedulerHelper.h"
#include "app/public/MapFrame.h"
#include "app/public/QvFileUtils.h"
#include "app/public/QvSound.h"
#include "app/public/ServerTime.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/ErrMessage.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/WaitingLayer.h"
#include "app/public/items/RewardTip.h"
#include "app/public/items/TipNodeHelper.h"
#include "app/public/money/TopCurrencyNode.h"
#include "app/public/story/StoryNode.h"
#include "app/public/text/MsgParser.h"

namespace {
LoadedModules modules;
}  // namespace

void QvInit() {
    QvUnload();
    loadGlobalHelper();

    modules.load(QvFixEngineBug);
    modules.load(GlobalSchedulerHelper);
    modules.load(TalkDataHelp);
    modules.load(SDKCenter);
    modules.load(Language);
    modules.load(Define);
    modules.load(QvEventCenter);
    modules.load(ConfigData);
    modules.load(IconPath);
    modules.load(QVutil);
    modules.load(Views);
    modules.load(ServerTime);
    modules.load(ModelsManager);
    modules.load(DyDataManager);
    modules.load(AdornSaving);
    modules.load(ActivityFiles);
    modules.load(WaitingLayer);
    modules.load(Alert);
    modules.load(Announcements);
    modules.load(MapFrame);
    modules.load(ErrMessage);
    modules.load(MoveMessage);
    modules.load(QvSound);
    modules.load(RewardTip);
    modules.load(QvFileUtils);
    modules.load(ImageCheckBox);
    modules.load(CTPropPath);
    modules.load(TileMapListener);
    modules.load(MainMapListener);
    modules.load<AdornMaker>(CTAdornCenter);
    modules.load(A_star);
    modules.load(CTSearchPath);
    modules.load(CTSearchCenter);
    modules.load(RestaurantNews);
    modules.load(FDSearchPath);
    modules.load(FDSearchCenter);
    modules.load(BarrageHelp);
    modules.load(TopCurrencyNode);
    modules.load<CTGuide>(CTGuideManage);
    modules.load(StoryNode);
    modules.load(MissionRewardTip);
    modules.load(TipNodeHelper);
    modules.load(FastSkipHelper);
    modules.load(CTButtonTalk);
    modules.load(MsgParser);
    modules.load(WaitingHttpLayer);
    modules.load(HotFileCheck);

    Views->offer<LaunchScene>("LaunchScene");
    Views->offer<MainScene>("MainScene");
    WaitingLayer->followConnection();
    QvSound->init();
}

void QvUnload() { modules.unload(); }
