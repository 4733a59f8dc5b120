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
    tables.load(RoleData);
    tables.load(FurnitureData);
    tables.load(CTTileData);
    tables.load(CTAdornData);
    tables.load(CTWallData);
    tables.load(MenuData);
    tables.load(PropData);
    tables.load(PetData);
    tables.load(PetManagerData);
    tables.load(ShopData);
    tables.load(MissionData);
    tables.load(MailData);
    tables.load(DyChat);
    tables.load(StoryData);
    tables.load(DyPersent);
    tables.load(DyPay);
    tables.load(DyLeague);
    tables.load(DyHeadIcon);
    tables.load(DyActivity);
    tables.load(FriendData);
    tables.load(DyAd);
    tables.load(GuestData);
    tables.load(CTJianBaoData);
    tables.load(CTRankData);
    tables.load(DyPetStory);
    tables.load(DyHelper);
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
