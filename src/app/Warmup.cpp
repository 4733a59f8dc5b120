#include "app/Warmup.h"

#include "engine/draw/Graphics.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Layout.h"

using namespace engine;

namespace {

// The layouts that the player needs first. The last one is the business report, which opens by itself while guests walk
// about.
constexpr const char* firstNeeded[] = {"GonggongUI/Node_crossmap", "MainUI/MainScene", "MenuUI/menuUI_bag",
                                       "PetUI/petUI", "MainUI/Node_briefing"};
constexpr double apart = 0.1;

}  // namespace

void warmUp() {
    double delay = 0;
    for (const char* layout : firstNeeded) {
        Loop::current()->scheduler.after(delay += apart, [layout] {
            if (graphics().textures.decodesAhead()) layouts.build(layout);
        });
    }
}
