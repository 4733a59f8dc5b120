#include "app/ScreenLayer.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <typeinfo>

#include "app/MyApp.h"
#include "app/QVutil.h"
#include "app/net/NetEngine.h"
#include "app/public/ScreenShape.h"
#include "app/public/WayOut.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

constexpr Color dusk{20, 13, 46};  // behind a window: cool, so that its warm frame stands out
constexpr std::string_view closeSign = "Button_closeSign";

bool isAnswerAwaited() { return NetEngine && !NetEngine->checkWaitingCount(); }

void bindTap(Node& node, Weak<Node> normal, Weak<Node> pressed, std::function<void()> callback) {
    const auto show = [normal, pressed](bool down) {
        if (normal) normal->setVisible(!down);
        if (pressed) pressed->setVisible(down);
    };
    show(false);
    auto& widget = dynamic_cast<Widget&>(node);
    widget.setTouchEnabled(true);
    widget.onTouch([&widget, show, callback = std::move(callback), wasFree = false](const TouchEvent& event) mutable {
        if (event.name == TouchEvent::moved) return;
        show(event.name == TouchEvent::began);
        if (event.name == TouchEvent::began) wasFree = !isAnswerAwaited();
        // The wait overlay keeps new touches away, but not a finger that was already down when another one sent a
        // request.
        if (event.name != TouchEvent::ended || (wasFree && isAnswerAwaited())) return;
        Clicks& clicks = Loop::current()->dispatcher.clicks;
        clicks.meet(&widget);
        callback();
        if (isAnswerAwaited()) clicks.awaitAnswer();
    });
}

std::string classOf(const Node& node) {
    const std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(typeid(node).name(), nullptr, nullptr, nullptr), &std::free);
    return name ? name.get() : typeid(node).name();
}

bool showsPictureAt(const Node& node, Vec2 point) {
    if (!node.isVisible() || node.cutsOff(point)) return false;
    if (const auto* picture = dynamic_cast<const PictureWidget*>(&node); picture && picture->hits(point)) return true;
    return std::ranges::any_of(node.children(), [&](const auto& child) { return showsPictureAt(*child, point); });
}

// Finds how far the pictures inside a node reach from its origin, to either side.
void reachOf(const Node& node, const Affine& place, Size& reach) {
    for (const auto& child : node.children()) {
        if (!child->isVisible()) continue;
        const Affine inner = place * child->toParent();
        if (dynamic_cast<const PictureWidget*>(child.get())) {
            const Rect area = inner.apply(child->area());
            reach.width = std::max({reach.width, -area.x, area.right()});
            reach.height = std::max({reach.height, -area.y, area.top()});
        }
        if (!child->isClipping()) reachOf(*child, inner, reach);
    }
}

// Returns the scale of a window. Windows are drawn for a long phone, and grow on higher screens as long as a margin
// remains.
double growthOf(const Node& window, Size screen) {
    constexpr double filled = 0.94;
    Size reach{1, 1};
    reachOf(window, window.toParent(), reach);
    const double room = filled / 2 * std::min(screen.width / reach.width, screen.height / reach.height);
    constexpr double nearer = 1.15;  // a window may fill 15% more of a higher screen than of a long phone's
    return std::clamp(room, 1.0, screen.height > phoneHeight ? nearer * screen.height / phoneHeight : 1.0);
}

}  // namespace

void whileRunning(Node& node, const std::function<void()>& begin, std::function<void()> end) {
    if (node.isRunning()) begin();
    node.whenEntered(begin);
    node.whenLeft(std::move(end));
}

void onTap(Node& widget, std::function<void()> callback) {
    constexpr std::string_view button = "Button_";
    const std::string own = widget.name().starts_with(button) ? widget.name().substr(button.size()) : "word";
    for (const std::string& caption : {std::string("Image_word"), "Image_" + own}) {
        auto* normal = dynamic_cast<Image*>(widget.child(caption + "1"));
        auto* pressed = dynamic_cast<Image*>(widget.child(caption + "2"));
        if (normal && pressed) return bindTap(widget, normal, pressed, std::move(callback));
    }
    bindTap(widget, {}, {}, std::move(callback));
}

void onTapOnce(Node& widget, std::function<void()> callback) {
    onTap(widget, [callback = std::move(callback)] {
        if (Loop::current()->dispatcher.clicks.isMeant()) callback();
    });
}

void onEachTap(Node& widget, std::function<void()> callback) {
    dynamic_cast<Widget&>(widget).countEachTap();
    onTap(widget, std::move(callback));
}

void onTap(Node& widget, Node& normal, Node& pressed, std::function<void()> callback) {
    bindTap(widget, &normal, &pressed, std::move(callback));
}

void onBackKey(Node& node, std::string layerName, std::function<void()> callback) {
    const auto pressed = [callback = std::move(callback)](const MyAppModule::SecondClose& decided) {
        callback();
        decided(false);  // the node stays registered until it leaves the scene
        return true;
    };
    whileRunning(
        node, [layerName, pressed] { MyApp->pushTopCloseLayer(layerName, pressed); },
        [layerName] { MyApp->popTopCloseLayer(layerName); });
}

ScreenLayer::ScreenLayer(double shade) {
    setSize(Loop::current()->screenSize());
    setTouchEnabled(true);
    setBackground(dusk, shade);
    setFrosted(true);
}

void ScreenLayer::load(std::string_view layout) {
    uimap = QVutil->createSceneNode(layout);
    addChild(uimap.root);
}

void ScreenLayer::loadCentered(std::string_view layout) {
    uimap = QVutil->createSceneNode(layout);
    addCentered();
}

void ScreenLayer::addCentered() {
    const auto stage = make<Node>();  // holds the scale, since the popup effect overwrites the window's
    stage->setPosition(size().width / 2, size().height / 2);
    stage->setScale(growthOf(*uimap.root, size()));
    stage->addChild(uimap.root);
    addChild(stage);
}

void ScreenLayer::showEffect() {
    Node* center = uimap.find("Node_center");
    QVutil->windowShowEff(center ? *center : *uimap.root);
}

void ScreenLayer::closeOn(std::string_view button) {
    onWayOut(uimap[button], [this] { dismiss(); });
}

void ScreenLayer::closeOn(Closing cause) {
    if (cause == atOnce) withEffect = false;
    if (cause == backKey) onBackKey(*this, classOf(*this), [this] { dismiss(); });
    if (cause == tapAnywhere) onWayOut(*this, [this] { dismiss(); });
    if (cause != tapOutside) return;
    if (uimap.find(closeSign)) closeOn(closeSign);
    onTouch([this](const TouchEvent& event) {
        const auto isOutside = [this](Vec2 point) { return !showsPictureAt(*uimap.root, point); };
        if (event.name == TouchEvent::ended && isOutside(event.touch.start) && isOutside(event.touch.position))
            dismiss();
    });
}

void ScreenLayer::dismiss() { withEffect ? close() : removeFromParent(); }

void ScreenLayer::close(std::function<void()> done) {
    if (std::exchange(closing, true)) return;
    Node* center = uimap.find("Node_center");
    QVutil->windowEffCloseToRemove(center ? *center : *uimap.root, this, std::move(done));
}

void ScreenLayer::addToScene(const Ref<Node>& screen, std::int64_t z) {
    if (Node* scene = Loop::current()->scene()) scene->addChild(screen, z);
}
