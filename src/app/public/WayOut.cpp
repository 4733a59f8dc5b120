#include "app/public/WayOut.h"

#include "app/MyApp.h"
#include "app/ScreenLayer.h"

using namespace engine;

namespace {

constexpr std::string_view mark = "wayOut", holdersOnScene = "backKeyHolders";

void countHolders(Node& layer, int more) {
    Node* scene = &layer;
    while (scene->parent()) scene = scene->parent();
    const int holders = scene->fields.get<int>(holdersOnScene, 0) + more;
    scene->fields.set(holdersOnScene, holders);
    MyApp->isFinshClose = holders <= 0;
}

}  // namespace

void onWayOut(Node& widget, std::function<void()> leave) {
    markWayOut(widget);
    onTap(widget, std::move(leave));
}

void markWayOut(Node& widget, bool leaves) { widget.fields.set(mark, leaves); }

bool isWayOut(const Node& widget) { return widget.fields.get(mark, false); }

void holdBackKey(Node& layer) {
    whileRunning(layer, [&layer] { countHolders(layer, 1); }, [&layer] { countHolders(layer, -1); });
}
