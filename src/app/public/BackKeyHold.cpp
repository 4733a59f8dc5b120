#include "app/public/BackKeyHold.h"

#include "app/MyApp.h"
#include "app/ScreenLayer.h"

using namespace engine;

namespace {

constexpr std::string_view field = "backKeyHolders";

void count(Node& layer, int more) {
    Node* scene = &layer;
    while (scene->parent()) scene = scene->parent();
    const int holders = scene->fields.get<int>(field, 0) + more;
    scene->fields.set(field, holders);
    if (MyApp) MyApp->isFinshClose = holders <= 0;
}

}  // namespace

void holdBackKey(Node& layer) {
    whileRunning(
        layer, [&layer] { count(layer, 1); }, [&layer] { count(layer, -1); });
}
