#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

class LayoutMap;
class MainScene;
class MenuSceneLayer;
class PetSceneLayer;

// What screens tell the tutorial, which leads a new player through the first steps. The tutorial itself steers screens
// and scenes, so it stands above them, in CTGuide/, and derives from this.
class CTGuideManageModule {
public:
    virtual ~CTGuideManageModule() = default;

    // How far the player has come: from here on the restaurant opens, the second level is taught, and has been.
    enum : int { OpenCT_Guide = 100, UpLevel_Guide = 800, TwoLevel_Guide = 5000, Finished = 10000 };
    int Preview_Guide = 110;                    // the step that puts a table on the map
    static constexpr int Guide_MenuID = 20002;  // the recipe on which the player learns to develop

    virtual void initGuideOnHomeScene(const LayoutMap&, MainScene&) {}
    virtual void initGuideOnMenuSceneLayer(const LayoutMap&, MenuSceneLayer&) {}
    virtual void initGuideOnPetSceneLayer(const LayoutMap&, PetSceneLayer&) {}
    // A little film that explains what the level brings.
    virtual void addGuideSpineLayer(int /*level*/) { notThereYet("the tutorial"); }
    // `entered`: the main scene has just come up, and nothing else is open.
    virtual void checkGuide(bool /*entered*/ = false) { notThereYet("the tutorial"); }
    // The lessons about recipes and about pets, in Japan.
    virtual void menuCheckGuide(int /*step*/) {}
    virtual void petCheckGuide(int /*step*/) {}
};
inline Shared<CTGuideManageModule> CTGuideManage;
