#include "app/QvInit.h"

#include "app/CTXunLu/CTSearchCenter.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyDataManager.h"
#include "app/Define.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/models/ModelsManager.h"
#include "app/public/Alert.h"
#include "app/public/ErrMessage.h"
#include "app/public/MoveMessage.h"
#include "app/public/RewardTip.h"
#include "app/public/ServerTime.h"

void QvInit() {
    SDKCenter.load();
    Define.load();
    QvEventCenter.load();
    ConfigData.load();
    ServerTime.load();
    ModelsManager.load();
    DyDataManager.load();
    Alert.load();
    ErrMessage.load();
    MoveMessage.load();
    RewardTip.load();
    CTSearchCenter.load();
}
