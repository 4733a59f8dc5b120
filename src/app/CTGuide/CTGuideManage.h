#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

class LayoutMap;
class MainScene;
class MenuSceneLayer;

// Leads a new player through the first steps. Not there yet.
class CTGuideManageModule {
public:
    // How far the player has come: from here on the restaurant opens, the second level is taught, and has been.
    enum : int { OpenCT_Guide = 100, UpLevel_Guide = 800, TwoLevel_Guide = 5000, Finished = 10000 };
    int Preview_Guide = 110;                    // the step that puts a table on the map
    static constexpr int Guide_MenuID = 20002;  // the recipe on which the player learns to develop

    void initGuideOnHomeScene(const LayoutMap&, MainScene&) {}
    void initGuideOnMenuSceneLayer(const LayoutMap&, MenuSceneLayer&) {}
    // A little film that explains what the level brings.
    void addGuideSpineLayer(int /*level*/) { notThereYet("the tutorial"); }
    // `entered`: the main scene has just come up, and nothing else is open.
    void checkGuide(bool /*entered*/ = false) { notThereYet("the tutorial"); }
    // The lesson about recipes, in Japan.
    void menuCheckGuide(int /*step*/) {}
};
inline Shared<CTGuideManageModule> CTGuideManage;
