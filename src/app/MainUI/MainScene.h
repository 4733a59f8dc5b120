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

// The main screen: the restaurant, and over it the controls that lead everywhere. At a friend's restaurant others take
// their place.
class MainScene : public View {
public:
    MainScene();

    // ---- the row of features ----
    void ManageBtnTouchFunc();
    std::optional<engine::Vec2> getManageBtnPos() const { return row.position(); }

    // ---- what the controls open; the tutorial asks for it too ----
    void TouchOpenAdorn(int adorn_id = 0);
    void TouchOpenChapter();
    void TouchOpenDecorate();
    void TouchOpenMenu(int menu_id = 0);
    void TouchOpenMission();
    void TouchOpenPetScene();
    void OpenPetManage(int tab = 0);

    // Keeps every touch from the screen.
    void setDisTouchLayer(bool on);

    // What comes up by itself never breaks into a lesson, an editing, a visit or whatever else the player is doing.
    bool isBare() const;

private:
    void bindControls();
    void listen();

    // Beside the player's card, as large as the screen allows.
    void avoidNotches();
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
    std::vector<engine::Vec2> homes;  // of the groups that can be put away
    engine::Ref<engine::Widget> blocker;
    int nextNews = 0;
    int bareLooks = 0;       // in a row
    bool mapSeen = false;    // it has been built once since the scene came up
    bool hintGiven = false;  // where the furniture is, since the first of these
};
