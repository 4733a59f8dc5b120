#include "app/public/FastSkipHelper.h"

#include <utility>

#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Language.h"
#include "app/MyApp.h"
#include "app/Ways.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"

void FastSkipHelperModule::skipView(int view_id, int target_id) {
    switch (view_id) {
        case UI_ID_Menu:
            return Ways::recipeBook(target_id);
        case UI_ID_GoldHand:
            return Ways::recruitment();
        case UI_ID_PET_BAG:
            return Ways::petCollection();
        case UI_ID_MANAGEMENT_Menu:
            return Ways::management(target_id ? target_id : ManageTab::menu);
        case UI_ID_LEAGUE:
            return Ways::league();
        case UI_ID_AD:
            return Ways::adverts();
        case UI_ID_Menu_Produce:
            if (!MenuData->isUnlockMenuPass(target_id)) return Ways::recipeBook(target_id);
            return Ways::recipeDevelopment(target_id);
        case UI_ID_LiBao_KJ:
            return Ways::giftShop(target_id ? target_id : LB_PINK);
        case UI_ID_PET_DETAIL:
            return Ways::petDetail(target_id);
        case UI_ID_CHAPTER:
            if (returnToMainScene(true)) Ways::arranging();
            return;
        case UI_ID_MANAG:
            if (returnToMainScene(false)) Ways::chapters();
            return;
        case UI_ID_Decorate:
            if (returnToMainScene(true)) Ways::furnitureShop();
            return;
    }
}

bool FastSkipHelperModule::returnToMainScene(bool afterTutorial) {
    if (afterTutorial && !RoleData->player_info.hasFinishedGuide()) {
        MoveMessage->show(Language->wait_guke_find);
        return false;
    }
    const View* view = MyApp->getCurrentView();
    if (!view || view->name() != "MainScene") return false;
    if (current_layer) std::exchange(current_layer, {})->removeFromParent();
    return true;
}

void FastSkipHelperModule::skipLB(std::string_view msgStr, int target_check) {
    ask(msgStr, [this, target_check] { skipView(UI_ID_LiBao_KJ, target_check); });
}
