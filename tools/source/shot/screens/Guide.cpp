#include "../Business.h"
#include "../Sample.h"
#include "../Screens.h"
#include "app/CTGuide/CTGuide.h"
#include "app/CTGuide/GuideFilms.h"
#include "app/DataCenter/RoleData.h"
#include "app/MyApp.h"
#include "engine/files/Settings.h"
#include "engine/scene/Loop.h"

namespace {

const Sample taughtPlayer{[](Sample::Kind) {
    for (const char* lesson : CTGuide::lessons) engine::settings.set(lesson, int{CTGuide::Finished});
}};

void enterAt(int value) {
    RoleData->player_info.guide = value;
    MyApp->enterScene("MainScene");
}

// Waits until the figure with the key stands at the door.
void walkUp() {
    engine::Loop& loop = *engine::Loop::current();
    for (int tries = 0; tries < 200 && !loop.scene()->descendant("Opening"); ++tries) loop.advance(0.05);
    loop.advance(1.7);
}

// Plays an explainer over the restaurant, and waits until all its cards have come.
Screens::Open explain(int index) {
    return Screens::onlyWhere(&Edition::explainsByFilm, [index] {
        MyApp->enterScene("MainScene");
        engine::Loop::current()->advance(4);
        playExplainer(index);
        engine::Loop::current()->advance(3);
    });
}

const Screens guide{
    {"CTGuide/opening", [] { enterAt(0), walkUp(); }},
    {"CTGuide/talk", [] { enterAt(2); }},
    {"CTGuide/colours", [] { enterAt(2030); }},
    {"CTGuide/hand", [] { enterAt(33); }},
    {"CTGuide/waiting",
     [] {
         RoleData->player_info.ct_level = 1;
         RoleData->player_info.guide = 800;
         furnish(1010101, 1010501,
                 {{1010801, 0, 0, 4},
                  {1010301, 1, 1, 2},
                  {1010401, 1, 4, 1},
                  {1010201, 4, 1, 2},
                  {1010201, 4, 3, 1},
                  {1010201, 6, 5, 1},
                  {1010201, 3, 6, 2},
                  {1010703, 6, 1, 1},
                  {1010601, 0, 2, 1},
                  {1010601, 0, 5, 1},
                  {1010601, 2, 0, 2},
                  {1010601, 5, 0, 2}});
         inBusiness(24);
     }},
    {"CTGuide/explainer1", explain(1)},
    {"CTGuide/explainer2", explain(2)},
    {"CTGuide/explainer3", explain(3)},
};

}  // namespace
