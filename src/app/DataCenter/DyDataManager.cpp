#include "app/DataCenter/DyDataManager.h"

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTJianBaoData.h"
#include "app/DataCenter/CTRankData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyAd.h"
#include "app/DataCenter/DyChat.h"
#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/DyLeague.h"
#include "app/DataCenter/DyPay.h"
#include "app/DataCenter/DyPersent.h"
#include "app/DataCenter/DyPetStory.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/DataCenter/GuestData.h"
#include "app/DataCenter/MailData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/DataCenter/ShopData.h"
#include "app/DataCenter/StoryData.h"
#include "app/public/ServerTime.h"

DyDataManagerModule::DyDataManagerModule() {
    RoleData.load();
    FurnitureData.load();
    CTTileData.load();
    CTAdornData.load();
    CTWallData.load();
    MenuData.load();
    PropData.load();
    PetData.load();
    PetManagerData.load();
    ShopData.load();
    MissionData.load();
    MailData.load();
    DyChat.load();
    StoryData.load();
    DyPersent.load();
    DyPay.load();
    DyLeague.load();
    DyHeadIcon.load();
    DyActivity.load();
    FriendData.load();
    DyAd.load();
    GuestData.load();
    CTJianBaoData.load();
    CTRankData.load();
    DyPetStory.load();
    DyHelper.load();
}

void DyDataManagerModule::init() {
    PetManagerData->init();
    StoryData->init();
    DyPersent->init();
    PetData->init();
    DyPetStory->init();
    MenuData->init();
}

void DyDataManagerModule::updateDay() { DyPersent->updateDay(); }

void DyDataManagerModule::updateDaySetTime(int reset_time) {
    if (reset_time == ServerTime->resetFour) ShopData->updateDay();
}
