#pragma once

#include <map>

#include "app/CTGuide/GuideStage.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/public/CTGuideManage.h"

class AdornNode;

// The tutorial. How far the player has come is one number, the guide's value. Each value has its step, which talks or
// points at something, does for the player what he has tapped, and leads to the next value. Some values are
// checkpoints: the server saves them, and the tutorial can lead from the bare main screen to their steps.
//
// It never locks the player out. If he has furnished the room himself, what a step points at may be missing; then the
// tutorial goes on to the next step. If a screen has gone, it goes back to a checkpoint. If that doesn't help, it gives
// up and opens the restaurant.
class CTGuide : public CTGuideManageModule {
public:
    // Japan's lessons, by the keys under which the device remembers them.
    static constexpr const char* lessons[] = {"petGuide",     "rankGuide", "presentGuide",
                                              "missionGuide", "menuGuide", "furnitureGuide"};
    CTGuide();

    void checkGuide(bool entered = false) override;
    void CheckSaveGuide(int verdict) override;
    void checkRuanGuide() override;
    void addGuideSpineLayer(int level) override;

    void petCheckGuide(int step) override;
    void rankCheckGuide(int step) override;
    void presentCheckGuide(int step) override;
    void missionCheckGuide(int step) override;
    void menuCheckGuide(int step) override;
    void furnitureCheckGuide(int step) override;

private:
    using Then = GuideStage::Then;
    using Pointing = GuideStage::Pointing;
    using Map = const LayoutMap&;

    void initGuideOnHomeScene(Map map, MainScene& screen) override { home.set(map, screen); }
    void initGuideOnPetManage(Map map, PetManageLayer& screen) override { management.set(map, screen); }
    void initGuideOnPetChoose(Map map, PetChooseLayer& screen) override { petPicker.set(map, screen); }
    void initGuideOnMenuLayer(Map map, MenuLayer& screen) override { dishPicker.set(map, screen); }
    void initGuideOnMissionLayer(Map map, MissionLayer& screen) override { missions.set(map, screen); }
    void initGuideOnMenuSceneLayer(Map map, MenuSceneLayer& screen) override { book.set(map, screen); }
    void initGuideOnMenuProduceLayer(Map map, MenuProduceLayer& screen) override { kitchen.set(map, screen); }
    void initGuideOnMenuProduceSetLayer(Map map, MenuProduceSetLayer& screen) override { result.set(map, screen); }
    void initGuideOnMenuProduceSaveLayer(Map map, MenuProduceSaveLayer& screen) override { slots.set(map, screen); }
    void initGuideOnDressLayer(Map map, CTDressUpLayer& screen) override { arranging.set(map, screen); }
    void initGuideOnFurnitureLayer(Map map, FurnitureLayer& screen) override { shop.set(map, screen); }
    void initGuideOnChapterLayer(Map map, ChapterLayer& screen) override { chapters.set(map, screen); }
    void initGuideOnPetSceneLayer(Map map, PetSceneLayer& screen) override { pets.set(map, screen); }
    void initGuideOnPetDetailLayer(Map map, PetDetailLayer& screen) override { pet.set(map, screen); }
    void initGuideOnPetfavourLayer(Map map, PetfavourLayer& screen) override { favour.set(map, screen); }
    void initGuideOnCTRankLayer(Map map) override { ranking.set(map, *map.root); }
    void initGuideOnPresentSceneLayer(Map map) override { gifts.set(map, *map.root); }
    void initGuideOnPresentLayer(Map map) override { giftShop.set(map, *map.root); }

    // ---- the course: CTGuide.cpp ----
    static int& value();
    static void report(int checkpoint);
    Then to(int next);          // returns a callback that goes on with the step `next`
    Then checkpoint(int next);  // the same, and the server saves `next`
    void lead(GuideTarget target, Then action, Then next, Pointing how = {});
    // Points at a button of an open screen, and presses it when the player has tapped there.
    template <class Screen>
    void leadToButton(const Registered<Screen>& screen, const char* name, Then next, Pointing how = {}) {
        const auto tap = [&screen, name] { press(screen.find(name)); };
        lead(screen[name], tap, std::move(next), std::move(how));
    }
    void leadIntoRow(const char* button, Then open, Then next, int caption = 0);
    void runStep();
    bool wasRefused();
    void replay();
    void repeatFrom(int checkpoint);
    void closeScreens();
    void finish(int last);
    void awaitSecondLevel();
    static void endAtLastTaughtLevel();

    // ---- at level 1: FirstSteps.cpp ----
    void staffingStep(int step);
    void developmentStep(int step);
    void priceStep(int step);
    void appoint(int place);
    void putOnMenu(int menu_id, int gird_id, int next);
    void season(int material_id, int caption);
    void saveDish();
    void openMenuTab(Then next);
    GuideTarget missionBox();

    // ---- at level 2: DecorationSteps.cpp ----
    void decorationStep(int step);
    void chapterStep(int step);
    void openArranging(int furniture_id, Then next);
    static GuideTarget onRing(int button);
    // Points at a piece in the room, which a tap selects. Without such a piece, goes on at once with `how.otherwise`.
    using FindPiece = std::function<AdornNode*()>;
    void leadToPiece(FindPiece find, Then next, Pointing how);
    void previewTable();
    void openUpgrade(FindPiece find, int next);
    Then withoutUpgrade(int next);

    // Under this key, the device remembers the player who has decorated and saved without the tutorial.
    static constexpr const char* hasDecoratedKey = "hasDecorated";
    static bool hasDecorated();

    // ---- in Japan: Lessons.cpp ----
    bool teaches(const char* lesson);
    void fillCart();
    void emptyCart();

    GuideStage stage;
    bool Close_On_Login = false;  // the step's screen has yet to be opened
    bool saving = false;          // a step of the tutorial is saving what was arranged
    std::map<int, int> repeats;   // by checkpoint
    int inCart = 0;               // id of what a lesson has put into the cart, and takes out again

    Registered<MainScene> home;
    Registered<PetManageLayer> management;
    Registered<PetChooseLayer> petPicker;
    Registered<MenuLayer> dishPicker;
    Registered<MissionLayer> missions;
    Registered<MenuSceneLayer> book;
    Registered<MenuProduceLayer> kitchen;
    Registered<MenuProduceSetLayer> result;
    Registered<MenuProduceSaveLayer> slots;
    Registered<CTDressUpLayer> arranging;
    Registered<FurnitureLayer> shop;
    Registered<ChapterLayer> chapters;
    Registered<PetSceneLayer> pets;
    Registered<PetDetailLayer> pet;
    Registered<PetfavourLayer> favour;
    Registered<> ranking, gifts, giftShop;
    Listening listening;
};

// The pets, dishes, mission and table that the tutorial uses.
namespace taught {
inline constexpr int pets[] = {6001, 6005, 6007};  // manager, chef and waiter, by their places in the staff
inline constexpr int firstDish = CTGuideManageModule::Guide_MenuID, secondDish = 20005;
inline constexpr int developedSlot = 2;
inline constexpr int mission = 10001;
inline constexpr int table = 1010202;
}  // namespace taught
