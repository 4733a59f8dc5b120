#include "app/QvInit.h"

#include "app/CTXunLu/CTSearchCenter.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyDataManager.h"
#include "app/Define.h"
#include "app/QVutil.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/models/ModelsManager.h"
#include "app/public/Alert.h"
#include "app/public/ErrMessage.h"
#include "app/public/ImageCheckBox.h"
#include "app/public/MoveMessage.h"
#include "app/public/QvSound.h"
#include "app/public/RewardTip.h"
#include "app/public/ServerTime.h"
#include "app/public/WaitingLayer.h"

namespace {

template <class Action>
void forEachModule(Action action) {
    action(SDKCenter);
    action(Define);
    action(QvEventCenter);
    action(QVutil);
    action(ImageCheckBox);
    action(QvSound);
    action(ConfigData);
    action(ServerTime);
    action(ModelsManager);
    action(DyDataManager);
    action(Alert);
    action(ErrMessage);
    action(MoveMessage);
    action(RewardTip);
    action(WaitingLayer);
    action(CTSearchCenter);
}

}  // namespace

void QvInit() {
    QvUnload();
    forEachModule([](auto& module) { module.load(); });
    WaitingLayer->followConnection();
}

void QvUnload() {
    forEachModule([](auto& module) { module.unload(); });
}
