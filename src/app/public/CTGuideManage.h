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

// The functions by which screens talk to the tutorial, which leads a new player through the first steps. The tutorial
// itself controls screens and scenes, so it is on a higher floor (see CONTRIBUTING.md), in CTGuide/, and derives from
// this class.
class CTGuideManageModule {
public:
    virtual ~CTGuideManageModule() = default;

    // Values of the player's `guide`, which tells how far he has come in the tutorial.
    enum : int {
        OpenCT_Guide = tutorial::restaurantOpens,  // from here on, the restaurant is open
        UpLevel_Guide = tutorial::firstStepsDone,  // from here on, the player learns what restaurant level 2 brings
        TwoLevel_Guide = tutorial::petLesson,      // the player has learnt what level 2 brings
        Finished = tutorial::finished,
    };
    int Preview_Guide = 110;                    // the step that puts a table on the map
    static constexpr int Guide_MenuID = 20002;  // the recipe with which the player learns to develop recipes

    // Each screen that the tutorial may control calls its function while it is built.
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
    // On these screens, the tutorial only presses tabs and buttons, so it needs just the layout.
    virtual void initGuideOnCTRankLayer(const LayoutMap&) {}
    virtual void initGuideOnPresentSceneLayer(const LayoutMap&) {}
    virtual void initGuideOnPresentLayer(const LayoutMap&) {}

    // `entered`: the main scene has just come up, and nothing else is open.
    virtual void checkGuide(bool /*entered*/ = false) {}
    // Called when the player saves his changes in the furniture shop. `verdict` is the FurnitureDataModule::Verdict on
    // his cart.
    virtual void CheckSaveGuide(int /*verdict*/) {}
    // After the tutorial, a hand shows the way to the furniture shop.
    virtual void checkRuanGuide() {}

    // Only in the Japan edition: a short film about what a new level brings, and a lesson on the first visit to some
    // screens.
    virtual void addGuideSpineLayer(int /*level*/) {}
    virtual void petCheckGuide(int /*step*/) {}
    virtual void rankCheckGuide(int /*step*/) {}
    virtual void presentCheckGuide(int /*step*/) {}
    virtual void missionCheckGuide(int /*step*/) {}
    virtual void menuCheckGuide(int /*step*/) {}
    virtual void furnitureCheckGuide(int /*step*/) {}
};
inline Shared<CTGuideManageModule> CTGuideManage;
