#pragma once

#include "app/Shared.h"
#include "rules/formulas/Tutorial.h"

class ChapterLayer;
class CTDressUpLayer;
class FurnitureLayer;
class LayoutMap;
class MainScene;
class MenuLayer;
class MenuProduceLayer;
class MenuProduceSaveLayer;
class MenuProduceSetLayer;
class MenuSceneLayer;
class MissionLayer;
class PetChooseLayer;
class PetDetailLayer;
class PetfavourLayer;
class PetManageLayer;
class PetSceneLayer;

// What screens tell the tutorial, which leads a new player through the first steps. The tutorial itself steers screens
// and scenes, so it stands above them, in CTGuide/, and derives from this.
class CTGuideManageModule {
public:
    virtual ~CTGuideManageModule() = default;

    // How far the player has come: from here on the restaurant opens, the second level is taught, and has been.
    enum : int {
        OpenCT_Guide = tutorial::restaurantOpens,
        UpLevel_Guide = tutorial::firstStepsDone,
        TwoLevel_Guide = tutorial::petLesson,
        Finished = tutorial::finished,
    };
    int Preview_Guide = 110;                    // the step that puts a table on the map
    static constexpr int Guide_MenuID = 20002;  // the recipe on which the player learns to develop

    // A screen that the tutorial may steer says so while it is built.
    virtual void initGuideOnHomeScene(const LayoutMap&, MainScene&) {}
    virtual void initGuideOnPetManage(const LayoutMap&, PetManageLayer&) {}
    virtual void initGuideOnPetChoose(const LayoutMap&, PetChooseLayer&) {}
    virtual void initGuideOnMenuLayer(const LayoutMap&, MenuLayer&) {}
    virtual void initGuideOnMissionLayer(const LayoutMap&, MissionLayer&) {}
    virtual void initGuideOnMenuSceneLayer(const LayoutMap&, MenuSceneLayer&) {}
    virtual void initGuideOnMenuProduceLayer(const LayoutMap&, MenuProduceLayer&) {}
    virtual void initGuideOnMenuProduceSetLayer(const LayoutMap&, MenuProduceSetLayer&) {}
    virtual void initGuideOnMenuProduceSaveLayer(const LayoutMap&, MenuProduceSaveLayer&) {}
    virtual void initGuideOnDressLayer(const LayoutMap&, CTDressUpLayer&) {}
    virtual void initGuideOnFurnitureLayer(const LayoutMap&, FurnitureLayer&) {}
    virtual void initGuideOnChapterLayer(const LayoutMap&, ChapterLayer&) {}
    virtual void initGuideOnPetSceneLayer(const LayoutMap&, PetSceneLayer&) {}
    virtual void initGuideOnPetDetailLayer(const LayoutMap&, PetDetailLayer&) {}
    virtual void initGuideOnPetfavourLayer(const LayoutMap&, PetfavourLayer&) {}
    // Of these it only presses the tabs and buttons.
    virtual void initGuideOnCTRankLayer(const LayoutMap&) {}
    virtual void initGuideOnPresentSceneLayer(const LayoutMap&) {}
    virtual void initGuideOnPresentLayer(const LayoutMap&) {}

    // `entered`: the main scene has just come up, and nothing else is open.
    virtual void checkGuide(bool /*entered*/ = false) {}
    // The player saves an editing; `verdict` is FurnitureData's of the cart.
    virtual void CheckSaveGuide(int /*verdict*/) {}
    // After the tutorial, a hand shows the way to the furniture shop.
    virtual void checkRuanGuide() {}

    // Japan has a little film about what a level brings, and a lesson on the first visit of some screens.
    virtual void addGuideSpineLayer(int /*level*/) {}
    virtual void petCheckGuide(int /*step*/) {}
    virtual void rankCheckGuide(int /*step*/) {}
    virtual void presentCheckGuide(int /*step*/) {}
    virtual void missionCheckGuide(int /*step*/) {}
    virtual void menuCheckGuide(int /*step*/) {}
    virtual void furnitureCheckGuide(int /*step*/) {}
};
inline Shared<CTGuideManageModule> CTGuideManage;
