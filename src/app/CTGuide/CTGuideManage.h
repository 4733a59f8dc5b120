#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

class LayoutMap;
class MainScene;

// Leads a new player through the first steps. Not there yet.
class CTGuideManageModule {
public:
    // How far the player has come: from here on the restaurant opens, the second level is taught, and has been.
    enum : int { OpenCT_Guide = 100, UpLevel_Guide = 800, TwoLevel_Guide = 5000, Finished = 10000 };
    int Preview_Guide = 110;  // the step that puts a table on the map

    void initGuideOnHomeScene(const LayoutMap&, MainScene&) {}
    // A little film that explains what the level brings.
    void addGuideSpineLayer(int /*level*/) { notThereYet("the tutorial"); }
    // `entered`: the main scene has just come up, and nothing else is open.
    void checkGuide(bool /*entered*/ = false) { notThereYet("the tutorial"); }
};
inline Shared<CTGuideManageModule> CTGuideManage;
