#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "app/LayoutMap.h"
#include "app/MainUI/FeatureRow.h"
#include "app/MainUI/VisitHud.h"
#include "app/View.h"

// The main screen: the restaurant, and over it the controls that lead to all other screens. At a friend's restaurant,
// the controls for visits replace them.
class MainScene : public View {
public:
    MainScene();

    // ---- the row of features ----
    void ManageBtnTouchFunc();
    std::optional<engine::Vec2> getManageBtnPos() const { return row.position(); }

    // ---- what the controls open; the tutorial calls these too ----
    void TouchOpenAdorn(int adorn_id = 0);
    void TouchOpenChapter();
    void TouchOpenDecorate();
    void TouchOpenMenu(int menu_id = 0);
    void TouchOpenMission();
    void TouchOpenPetScene();
    void OpenPetManage(int tab = 0);

    // While on, the screen takes no touches.
    void setDisTouchLayer(bool on);

    // Whether a popup may open by itself: the player has his own restaurant before him, and no lesson, editing, visit,
    // ring of buttons or other screen that it would interrupt.
    bool isBare() const;

private:
    void bindControls();
    void listen();

    void avoidNotches();
    // Puts the currency bar beside the player's card, as large as the screen allows.
    void placeCurrency();
    void showHud(bool shown);
    void showNews();

    void refresh();
    void refreshCard();
    void refreshMail();
    void refreshDot(int kind);
    void showEffect(std::string_view armature);

    void announceNext();
    void celebrate(int level);

    void showVisit(bool visiting);
    void endVisit();

    LayoutMap uimap;
    FeatureRow row;
    VisitHud visitHud;
    std::vector<engine::Vec2> homes;  // positions of the groups that can slide away
    engine::Ref<engine::Widget> blocker;
    int nextNews = 0;
    int bareLooks = 0;       // checks in a row that found the screen bare
    bool mapSeen = false;    // the map has been built since the scene opened
    bool hintGiven = false;  // the way to the furniture was pointed out since the screen was last covered
};
