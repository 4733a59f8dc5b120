#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

class LayoutMap;
class MainScene;
class PetSceneLayer;

// Leads a new player through the first steps. Not there yet.
class CTGuideManageModule {
public:
    void initGuideOnHomeScene(const LayoutMap&, MainScene&) {}
    void initGuideOnPetSceneLayer(const LayoutMap&, PetSceneLayer&) {}
    // `entered`: the main scene has just come up, and nothing else is open.
    void checkGuide(bool /*entered*/ = false) { notThereYet("the tutorial"); }
    // The lesson about pets, in Japan.
    void petCheckGuide(int /*step*/) {}
};
inline Shared<CTGuideManageModule> CTGuideManage;
