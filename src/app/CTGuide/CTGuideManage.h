#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

class LayoutMap;
class MainScene;
class MenuSceneLayer;

// Leads a new player through the first steps. Not there yet.
class CTGuideManageModule {
public:
    static constexpr int Guide_MenuID = 20002;  // the recipe on which the player learns to develop

    void initGuideOnHomeScene(const LayoutMap&, MainScene&) {}
    void initGuideOnMenuSceneLayer(const LayoutMap&, MenuSceneLayer&) {}
    // `entered`: the main scene has just come up, and nothing else is open.
    void checkGuide(bool /*entered*/ = false) { notThereYet("the tutorial"); }
    // The lesson about recipes, in Japan.
    void menuCheckGuide(int /*step*/) {}
};
inline Shared<CTGuideManageModule> CTGuideManage;
