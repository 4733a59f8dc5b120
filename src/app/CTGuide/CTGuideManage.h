#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

class LayoutMap;
class MainScene;

// Leads a new player through the first steps. Not there yet.
class CTGuideManageModule {
public:
    void initGuideOnHomeScene(const LayoutMap&, MainScene&) {}
    // `entered`: the main scene has just come up, and nothing else is open.
    void checkGuide(bool /*entered*/ = false) { notThereYet("the tutorial"); }
};
inline Shared<CTGuideManageModule> CTGuideManage;
