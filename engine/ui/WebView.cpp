#include "engine/ui/WebView.h"

#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/draw/Graphics.h"
#include "engine/scene/Loop.h"

namespace engine {
namespace {

bool ask(const WebView& view, const char* method, std::vector<Value> arguments = {}) {
    arguments.insert(arguments.begin(), static_cast<std::int64_t>(reinterpret_cast<std::intptr_t>(&view)));
    return platform.callStatic({"WebView", method, std::move(arguments)}).has_value();
}

Rect inWindow(const Rect& area) {
    const Screen& screen = graphics().window.screen();
    const double scale = screen.pixelsPerUnit();
    return {std::round(screen.viewport.x + area.x * scale),
            std::round(screen.windowHeight - screen.viewport.y - area.top() * scale), std::round(area.width * scale),
            std::round(area.height * scale)};
}

}  // namespace

bool WebView::isOffered() { return platform.isPhone() && platform.bridge; }

WebView::WebView(std::string address, Size size) : address(std::move(address)) {
    setAnchor({0.5, 0.5});
    setSize(size);
}

// A restart drops the scene without calling onLeave() of its nodes.
WebView::~WebView() { WebView::onLeave(); }

void WebView::onEnter() {
    if (!address.starts_with("https://") && !address.starts_with("http://")) return log("not a web page: {}", address);
    open = ask(*this, "open", {address});
    Loop::current()->startAnimating(*this);
}

void WebView::onLeave() {
    placed.reset();
    if (std::exchange(open, false)) ask(*this, "close");
}

void WebView::follow() {
    const auto now = isShown() ? std::optional(inWindow(toWorld().apply(area()))) : std::nullopt;
    if (!open || std::exchange(placed, now) == now) return;
    now ? ask(*this, "place", {now->x, now->y, now->width, now->height}) : ask(*this, "hide");
}

}  // namespace engine
