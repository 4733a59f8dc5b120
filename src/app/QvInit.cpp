#include "app/QvInit.h"

#include <functional>
#include <vector>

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
#include "app/public/QvFileUtils.h"
#include "app/public/QvSound.h"
#include "app/public/ServerTime.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/ErrMessage.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/WaitingLayer.h"
#include "app/public/items/RewardTip.h"
#include "app/public/items/TipNodeHelper.h"
#include "app/public/money/Spending.h"
#include "app/public/money/TopCurrencyNode.h"
#include "app/public/story/StoryNode.h"
#include "app/public/text/MsgParser.h"

namespace {

// A module that a lower floor declares as an interface, with the class that fills it.
template <class Kind>
constexpr std::type_identity<Kind> filledBy;

struct Load {
    void operator()(auto& module) const { module.load(); }
    template <class Kind>
    void operator()(auto& module, std::type_identity<Kind>) const {
        module.template load<Kind>();
    }
};

// A module may use every one above it, from its first moment to its last.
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
    action(Views);
    action(ServerTime);
    action(ModelsManager);
    action(DyDataManager);
    action(AdornSaving);
    action(ActivityFiles);
    action(WaitingLayer);
    action(Alert);
    action(Announcements);
    action(ErrMessage);
    action(MoveMessage);
    action(Spending);
    action(QvSound);
    action(RewardTip);
    action(QvFileUtils);
    action(ImageCheckBox);
    action(CTPropPath);
    action(TileMapListener);
    action(MainMapListener);
    action(CTAdornCenter, filledBy<AdornMaker>);
    action(A_star);
    action(CTSearchPath);
    action(CTSearchCenter);
    action(RestaurantNews);
    action(FDSearchPath);
    action(FDSearchCenter);
    action(BarrageHelp);
    action(TopCurrencyNode);
    action(CTGuideManage, filledBy<CTGuide>);
    action(StoryNode);
    action(MissionRewardTip);
    action(TipNodeHelper);
    action(FastSkipHelper);
    action(CTButtonTalk);
    action(MsgParser);
    action(WaitingHttpLayer);
    action(HotFileCheck);
}

}  // namespace

void QvInit() {
    QvUnload();
    loadGlobalHelper();
    forEachModule(Load());
    Views->offer<LaunchScene>("LaunchScene");
    Views->offer<MainScene>("MainScene");
    WaitingLayer->followConnection();
    QvSound->init();
}

void QvUnload() {
    std::vector<std::function<void()>> unloads;
    forEachModule([&](auto& module, auto...) { unloads.push_back([&module] { module.unload(); }); });
    for (auto unload = unloads.rbegin(); unload != unloads.rend(); ++unload) (*unload)();
}
