#pragma once

#include <string_view>

#include "app/DataCenter/DyPersent.h"
#include "app/Shared.h"
#include "engine/scene/Node.h"

// Opens a screen by its number. Missions use these numbers for the screens that help to complete them, and shortcut
// buttons use them too.
class FastSkipHelperModule {
public:
    enum UI_ID : int {
        UI_ID_NO_Skip = 0,
        UI_ID_Menu = 1,      // the recipe book, at a recipe
        UI_ID_GoldHand = 2,  // recruitment
        UI_ID_PET_BAG = 3,
        UI_ID_CHAPTER = 4,  // arranging the decorations, whatever the name says
        UI_ID_MANAGEMENT_Menu = 5,
        UI_ID_MANAG = 6,  // where the player chooses the restaurant's place
        UI_ID_LEAGUE = 7,
        UI_ID_AD = 8,
        UI_ID_Menu_Produce = 9,  // developing a recipe; while that is locked, the recipe book
        UI_ID_LiBao_KJ = 100,    // the gift shop
        UI_ID_PET_DETAIL = 101,
        UI_ID_Decorate = 102,  // the furniture shop
    };

    // `target_id` is a recipe, a pet or a tab, depending on the screen; 0 = none in particular.
    void skipView(int view_id, int target_id = 0);
    // Asks the player, who is short of a currency, whether to open the gift shop.
    void skipLB(std::string_view msgStr, int target_check = LB_CORGI);

    // The screen that a jump starts from. It is closed if the target opens on the main scene, which this screen would
    // hide.
    engine::Weak<engine::Node> current_layer;

private:
    // Prepares a jump to something that opens on the main scene. False if the jump can't go on.
    bool returnToMainScene(bool afterTutorial);
};
inline Shared<FastSkipHelperModule> FastSkipHelper;
