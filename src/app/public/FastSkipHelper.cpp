#include "app/public/FastSkipHelper.h"

#include <utility>

#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Menu/MenuSceneLayer.h"
#include "app/MyApp.h"
#include "app/Pet/PetDetailLayer.h"
#include "app/Pet/PetSceneLayer.h"
#include "app/public/Alert.h"
#include "app/public/ComingSoon.h"
#include "app/public/HostScene.h"
#include "app/public/MoveMessage.h"
#include "app/texts/PetTexts.h"

namespace {

constexpr int menuTab = 2;  // of the management window

// What the main scene opens by itself.
using Opening = void (HostScene::*)();
Opening openingOf(int view_id) {
    switch (view_id) {
        case FastSkipHelperModule::UI_ID_CHAPTER:
            return &HostScene::TouchOpenAdorn;
        case FastSkipHelperModule::UI_ID_MANAG:
            return &HostScene::TouchOpenChapter;
        case FastSkipHelperModule::UI_ID_Decorate:
            return &HostScene::TouchOpenDecorate;
    }
    return nullptr;
}

int usualTarget(int view_id) {
    if (view_id == FastSkipHelperModule::UI_ID_MANAGEMENT_Menu) return menuTab;
    if (view_id == FastSkipHelperModule::UI_ID_LiBao_KJ) return LB_PINK;
    return 0;
}

}  // namespace

FastSkipHelperModule::FastSkipHelperModule() {
    const auto later = [](const char* what) { return [what](int) { comingSoon(what); }; };
    layers = {
        {UI_ID_Menu, [](int menu_id) { ScreenLayer::open<MenuSceneLayer>(menu_id); }},
        {UI_ID_GoldHand, later("모집")},
        {UI_ID_PET_BAG, [](int) { ScreenLayer::open<PetSceneLayer>(); }},
        {UI_ID_MANAGEMENT_Menu, later("경영")},
        {UI_ID_LEAGUE, later("리그")},
        {UI_ID_AD, later("광고")},
        {UI_ID_Menu_Produce, later("요리 개발")},
        {UI_ID_LiBao_KJ, later("선물 가게")},
        {UI_ID_PET_DETAIL,
         [](int pet_id) {
             if (!PetData->isOwnPet(pet_id)) return MoveMessage->show(Language->petui.not_pet);
             ScreenLayer::open<PetDetailLayer>(pet_id);
         }},
    };
}

void FastSkipHelperModule::skipView(int view_id, int target_id) {
    if (const auto opening = openingOf(view_id)) {
        if (view_id != UI_ID_MANAG && !RoleData->player_info.hasFinishedGuide())
            return MoveMessage->show(Language->wait_guke_find);
        HostScene* host = HostScene::of(MyApp->getCurrentView());
        if (!host) return;
        if (current_layer) std::exchange(current_layer, {})->removeFromParent();
        return (host->*opening)();
    }
    if (view_id == UI_ID_Menu_Produce && !MenuData->isUnlockMenuPass(target_id)) view_id = UI_ID_Menu;
    if (const auto layer = layers.find(view_id); layer != layers.end())
        layer->second(target_id ? target_id : usualTarget(view_id));
}

void FastSkipHelperModule::skipLB(std::string_view msgStr, int target_check) {
    Alert->show(msgStr, AlertModule::TYPE_YES_NO, [this, target_check](bool yes) {
        if (yes) skipView(UI_ID_LiBao_KJ, target_check);
    });
}
