#pragma once

#include <string_view>

#include "app/DataCenter/DyPersent.h"
#include "app/Shared.h"
#include "engine/scene/Node.h"

// Opens a screen by its number. Missions name the screen that helps to complete them by such a number, and shortcut
// buttons use the same ones.
class FastSkipHelperModule {
public:
    enum UI_ID : int {
        UI_ID_NO_Skip = 0,
        UI_ID_Menu = 1,      // the recipe book, at a recipe
        UI_ID_GoldHand = 2,  // recruitment
        UI_ID_PET_BAG = 3,
        UI_ID_CHAPTER = 4,  // arranging the decorations, whatever the name says
        UI_ID_MANAGEMENT_Menu = 5,
        UI_ID_MANAG = 6,  // the choice of a place
        UI_ID_LEAGUE = 7,
        UI_ID_AD = 8,
        UI_ID_Menu_Produce = 9,  // developing a recipe; the recipe book while it is locked
        UI_ID_LiBao_KJ = 100,    // the gift shop
        UI_ID_PET_DETAIL = 101,
        UI_ID_Decorate = 102,  // the furniture shop
    };

    // `target_id` is a recipe, a pet or a tab, by the screen; 0 = none in particular.
    void skipView(int view_id, int target_id = 0);
    // Asks whether to go to the gift shop, where a currency is short.
    void skipLB(std::string_view msgStr, int target_check = LB_CORGI);

    // The screen from which a jump starts. It goes when the main scene opens something of its own, which it would hide.
    engine::Weak<engine::Node> current_layer;

private:
    // For what the main scene opens by itself. False when the jump ends here.
    bool returnToMainScene(bool afterTutorial);
};
inline Shared<FastSkipHelperModule> FastSkipHelper;
