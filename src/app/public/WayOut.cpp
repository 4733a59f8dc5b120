#include "app/public/WayOut.h"

#include "app/ScreenLayer.h"

namespace {
constexpr std::string_view mark = "wayOut";
}

void onWayOut(engine::Node& widget, std::function<void()> leave) {
    markWayOut(widget);
    onTap(widget, std::move(leave));
}

void markWayOut(engine::Node& widget, bool leaves) { widget.fields.set(mark, leaves); }

bool isWayOut(const engine::Node& widget) { return widget.fields.get(mark, false); }
