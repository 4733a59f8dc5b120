#pragma once

#include <set>
#include <vector>

#include "app/ScreenLayer.h"

struct UnlockMenuData;

// The recipe book, with a card for every recipe and a tab for every cuisine. Here the player learns recipes, looks at
// them and develops dishes.
class MenuSceneLayer : public ScreenLayer {
public:
    // `menu_id` serves only the tutorial: it is the recipe that the lesson is about.
    explicit MenuSceneLayer(int menu_id = 0);

    // ---- for the tutorial ----
    // The card of the tutorial's recipe, or of its second one. Empty while that card is on another tab.
    LayoutMap CheckGuide(bool two_guide = false) const;
    void TouchOpenProduce(int menu_id);
    void slideOut();

    void dismiss() override { slideOut(); }

private:
    void place();
    void makeTabs();
    void initMenuUI(int cuisine);
    void setMenuCellData(const LayoutMap& card, int menu_id);
    void showLearned(const LayoutMap& card, int menu_id, const UnlockMenuData& menu);
    void refresh(int menu_id);
    void learn(int menu_id);
    void openDetail(int menu_id);
    void updateCallBack();
    void setRedPoint(int cuisine);
    std::vector<int> ownMenuData() const;

    int guideMenu;
    std::set<int> learning;    // the recipes that the server was asked to teach
    std::vector<int> menuIds;  // in the order of the cards
    std::vector<engine::Ref<engine::Image>> checkBoxRedPoints;
    bool leaving = false;
};
