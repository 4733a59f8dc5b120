#include "../Sample.h"
#include "../Screens.h"
#include "app/CTGuide/CTGuide.h"
#include "app/CTGuide/GuideFilms.h"
#include "app/DataCenter/RoleData.h"
#include "app/MyApp.h"
#include "engine/files/Settings.h"

namespace {

const Sample taughtPlayer{[](Sample::Kind) {
    for (const char* lesson : CTGuide::lessons) engine::settings.set(lesson, int{CTGuide::Finished});
}};

void enterAt(int value) {
    RoleData->player_info.guide = value;
    MyApp->enterScene("MainScene");
}

const Screens guide{
    {"CTGuide/opening", [] { enterAt(0); }},
    {"CTGuide/talk", [] { enterAt(2); }},
    {"CTGuide/colours", [] { enterAt(2030); }},
    {"CTGuide/hand", [] { enterAt(33); }},
    {"CTGuide/waiting", [] { RoleData->player_info.ct_level = 1, enterAt(800); }},
    {"CTGuide/explainer1", [] { playExplainer(1); }},
    {"CTGuide/explainer2", [] { playExplainer(2); }},
    {"CTGuide/explainer3", [] { playExplainer(3); }},
};

}  // namespace
