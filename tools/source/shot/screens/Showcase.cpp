#include "../Screens.h"
#include "../showcase/ShowPopups.h"
#include "../showcase/ShowRestaurant.h"
#include "engine/files/Files.h"
#include "engine/scene/Loop.h"

namespace {

void openRestaurant() {
    engine::files.addSearchPathInFront(SHOWCASE "/layouts");
    engine::Loop::current()->scene()->addChild(engine::make<ShowRestaurant>());
}

const Screens showcase{
    {"ShowRestaurant", openRestaurant},
    {"ShowPopups", [] { openRestaurant(), ScreenLayer::open<ShowPopups>(); }},
};

}  // namespace
