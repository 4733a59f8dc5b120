#include "app/models/AdornCtrl.h"

#include "adorn.pb.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/NotThereYet.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/ShopEvents.h"
#include "app/public/QvSound.h"
#include "engine/audio/Audio.h"

void AdornCtrl::init() {
    notThereYet("the furniture shop");
    on<wire::SGetAllAdorn>([](const auto& msg) { CTAdornData->initBagAdornData(msg.adorn_datas()); });
    on<wire::SNewAdorn>([](const auto& msg) { CTAdornData->initAdornData(msg.adorn_datas()); });
    onSuccess<wire::SAdornLevelUp>([](const wire::SAdornLevelUp& msg) {
        CTAdornData->ChangeAdornData(msg.adorn_data());
        CTAdornData->UpdataAdornLevel(msg.adorn_data());
        QvEventCenter->DispichEvent(QvEvent::updateUpgradeUI);
        QvEventCenter->DispichEvent(QvEvent::updateTipContent);
        QvEventCenter->DispichEvent(QvEvent::UpdataThemeUIView);
        engine::audio.playEffect(QvSound->sounds.sound_baseup);
    });
}
