#include "app/QVutil.h"

#include <algorithm>
#include <cmath>

#include "app/DebugLog.h"
#include "app/Edition.h"
#include "app/QvFixEngineBug.h"
#include "app/ScreenLayer.h"
#include "app/ShaderEffect.h"
#include "app/public/text/BodyFont.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/draw/Graphics.h"
#include "engine/files/Files.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"

using namespace engine;

namespace {

constexpr double kerning = -4;
constexpr double outlineWidth = 2;
constexpr Color outlineColor{58, 33, 20};
constexpr double effectTime = 0.3;
constexpr Color grey{100, 100, 100}, white{255, 255, 255};

template <class Kind>
void eachBelow(Node& node, const Kind& visit) {
    visit(node);
    for (const auto& child : node.children()) eachBelow(*child, visit);
}

}  // namespace

QVutilModule::QVutilModule() : screen(Loop::current()->screenSize()) {}

// ---- layouts ----

LayoutMap QVutilModule::createSceneNode(std::string_view layout) const {
    debugLog("createSceneNode begin {}", layout);
    LayoutMap map(layouts.build(std::string(layout)));
    if (!map) return map;
    map.root->setSize(screen);
    Layouts::arrange(*map.root);
    setAllTextOutLine(*map.root);
    map.root->fields.set("animation", map.animation);
    if (Node* center = map.find("Node_center")) center->setPosition(screen.width / 2, screen.height / 2);
    debugLog("createSceneNode end {}", layout);
    return map;
}

LayoutMap QVutilModule::createCellNode(std::string_view layout) const {
    LayoutMap map(layouts.build(std::string(layout)));
    if (!map) return map;
    setAllTextOutLine(*map.root);
    changeRootNodeToWidget(map);
    map.root->fields.set("animation", map.animation);
    return map;
}

LayoutMap QVutilModule::createNoneOutLineNode(std::string_view layout) const {
    LayoutMap map(layouts.build(std::string(layout)));
    if (!map) return map;
    setAllTextOutLine(*map.root, true);
    map.root->fields.set("animation", map.animation);
    return map;
}

void QVutilModule::setAllTextOutLine(Node& root, bool skipOutline) const {
    eachBelow(root, [&](Node& node) {
        auto* label = dynamic_cast<Label*>(&node);
        if (QV_COUNTRY == Country::Korea) {
            if (dynamic_cast<Text*>(label) && label->style().font != bodyFont) label->setFont(getFontString());
            if (auto* field = dynamic_cast<TextField*>(&node)) {
                TextStyle style = field->style();
                style.font = getFontString();
                field->setStyle(style);
            }
            if (auto* button = dynamic_cast<Button*>(&node); button && button->hasTitle())
                button->titleLabel().setFont(getFontString());
        }
        const bool outlined = node.name().ends_with("_N");
        if (!label || skipOutline || !(outlined || node.name().ends_with("_M"))) return;
        label->change([&](TextStyle& style) {
            style.spacing = kerning;
            if (outlined) style.outlineColor = outlineColor, style.outline = outlineWidth;
        });
    });
}

void QVutilModule::changeRootNodeToWidget(LayoutMap& map) const { map.root = changeNodeToWidget(*map.root); }

Ref<Widget> QVutilModule::changeNodeToWidget(Node& node) const {
    auto widget = make<Widget>();
    const auto children = node.children();
    for (const auto& child : children) child->changeParent(*widget);
    if (Node* parent = node.parent()) {
        parent->addChild(widget);
        node.removeFromParent();
    }
    return widget;
}

void QVutilModule::setUIMargin(Node& node, const Margins& margins) const {
    if (!node.parent()) return;
    const Size room = node.parent()->size(), size = node.size();
    const Vec2 anchor = node.anchor();
    Vec2 place = node.position();
    if (margins.top)
        place.y = room.height - (*margins.top + (1 - anchor.y) * size.height);
    else if (margins.bottom)
        place.y = *margins.bottom + anchor.y * size.height;
    if (margins.left)
        place.x = *margins.left + anchor.x * size.width;
    else if (margins.right)
        place.x = room.width - (*margins.right + (1 - anchor.x) * size.width);
    node.setPosition(place);
}

void QVutilModule::displayAdaptation(Node& node, int direction) const {
    const double designHeight = QV_COUNTRY == Country::Korea ? 740 : 800;
    const double more = screen.height - designHeight;
    if (more > 0) node.setPosition(node.position() + Vec2{0, more * direction});
}

void QVutilModule::ignoreContentSizeImg(Node& node) const {
    if (auto* image = dynamic_cast<Image*>(&node)) image->setOwnSize(true);
    for (const auto& child : node.children()) {
        if (!child->fields.get("notIgnoreSize", false)) ignoreContentSizeImg(*child);
    }
}

// ---- layers and effects ----

Ref<Panel> QVutilModule::createUILayer() const { return make<ScreenLayer>(ScreenLayer::darkened); }

Ref<Panel> QVutilModule::createUILayerClearColorBackGround() const { return make<ScreenLayer>(ScreenLayer::clear); }

void QVutilModule::windowShowEff(Node& node) {
    const TouchLock lock = lockTouch();
    node.setScale(0);
    // The lock goes with the action, also when the node leaves before it stands.
    node.run(sequence(eased(backOut, scaleTo(effectTime, 1)), call([held = lock]() mutable { held.reset(); })));
}

void QVutilModule::windowEffCloseToRemove(Node& node, Node* toRemove, std::function<void()> done) {
    const TouchLock lock = lockTouch();
    node.run(sequence(eased(backIn, scaleTo(effectTime, 0)),
                      call([held = lock, layer = Weak<Node>(toRemove), done = std::move(done)]() mutable {
                          held.reset();
                          if (layer) layer->removeFromParent();
                          if (done) done();
                      })));
}

void QVutilModule::Locks::take() {
    if (++count == 1) Loop::current()->dispatcher.setEnabled(false);
    debugLog("disable touch {}", count);
}

void QVutilModule::Locks::giveBack() {
    if (--count == 0 && Loop::current()) Loop::current()->dispatcher.setEnabled(true);
    debugLog("enable touch {}", count);
}

void QVutilModule::disableTouch() { locks->take(); }

void QVutilModule::enableTouch() { locks->giveBack(); }

QVutilModule::TouchLock QVutilModule::lockTouch() {
    locks->take();
    return TouchLock(locks.get(), [held = std::weak_ptr(locks)](void*) {
        if (const auto locks = held.lock()) locks->giveBack();
    });
}

void QVutilModule::clearCache() const {
    if (QvFixEngineBug) QvFixEngineBug->clearArmatureCache();
    // Pictures stay for the next time: the engine drops the oldest when it needs their room.
    if (platform.name == "windows") files.forgetFoundPaths();
}

bool QVutilModule::checkWidgetHit(Vec2 point, const Node& node) const {
    return node.boundingBox().contains(node.parent() ? node.parent()->fromWorld(point) : point);
}

bool QVutilModule::checkMoveRangeAABB(Vec2 begin, Vec2 end, double range) const {
    return std::abs(end.x - begin.x) <= range && std::abs(end.y - begin.y) <= range;
}

void QVutilModule::pauseAll(Node& root) const {
    eachBelow(root, [](Node& node) { node.pause(); });
}

void QVutilModule::resumeAll(Node& root) const {
    eachBelow(root, [](Node& node) { node.resume(); });
}

// ---- buttons ----

void QVutilModule::onButtonTouch(Widget& button, Node& cover, std::function<void()> tapped) const {
    cover.setVisible(false);
    button.onTouch([cover = Weak<Node>(&cover), tapped = std::move(tapped)](const TouchEvent& event) {
        if (cover && event.name != TouchEvent::moved) cover->setVisible(event.name == TouchEvent::began);
        if (event.name == TouchEvent::ended) tapped();
    });
}

void QVutilModule::onButtonTwoImagTouch(Widget& button, Node& normal, Node& pressed, TouchHandler handler,
                                        bool all) const {
    const auto show = [normal = Weak<Node>(&normal), pressed = Weak<Node>(&pressed)](bool down) {
        if (normal) normal->setVisible(!down);
        if (pressed) pressed->setVisible(down);
    };
    show(false);
    button.onTouch([show, all, handler = std::move(handler)](const TouchEvent& event) {
        if (event.name != TouchEvent::moved) show(event.name == TouchEvent::began);
        if (handler && (all || event.name == TouchEvent::ended)) handler(event);
    });
}

void QVutilModule::onButtonTwoImagTouchNormal(Widget& button, TouchHandler handler, bool all, std::string_view normal,
                                              std::string_view pressed) const {
    const LayoutMap map = createMap(button);
    map.image(normal).setOwnSize(true);
    map.image(pressed).setOwnSize(true);
    onButtonTwoImagTouch(button, map[normal], map[pressed], std::move(handler), all);
}

void QVutilModule::onTwoTextureClick(Widget& normal, Widget& chosen, bool state, TwoTextures callbacks) const {
    normal.setVisible(!state);
    chosen.setVisible(state);
    const auto toggle = [](Widget& tapped, Widget& other, std::function<void()> callback) {
        tapped.onTap([&tapped, other = Weak<Widget>(&other), callback = std::move(callback)] {
            tapped.setVisible(false);
            if (other) other->setVisible(true);
            if (callback) callback();
        });
    };
    toggle(normal, chosen, std::move(callbacks.normalCallBack));
    toggle(chosen, normal, std::move(callbacks.chooseCallBack));
}

namespace {

// One press after another on one widget. It ends with the widget's handler, and its timer with it.
class Press : public std::enable_shared_from_this<Press> {
public:
    explicit Press(QVutilModule::LongPress how) : how(std::move(how)), speed(this->how.interval) {}
    Press(const Press&) = delete;
    ~Press() { stopTicking(); }

    void handle(const TouchEvent& event) {
        if (event.name == TouchEvent::began) return begin(event);
        if (event.name == TouchEvent::moved && !how.moveEnds) return;
        end(event);
    }

private:
    void begin(const TouchEvent& event) {
        over = false;
        // Kept while it ticks: what it calls may give the widget another handler.
        if (!timer)
            timer = Loop::current()->scheduler.every(how.interval, [press = weak_from_this()] {
                if (const auto held = press.lock()) held->tick();
            });
        if (how.eventback) how.eventback(event, isLong);
    }

    void tick() {
        pressed += how.interval;
        if (pressed <= how.threshold) return;
        isLong = true;
        if (!how.longPressCallback) return;
        int count = 1;
        if (how.accelerates) {
            speed = std::min(speed + how.interval, 1.0);
            count = static_cast<int>(speed * how.topCount);
        }
        how.longPressCallback(count);
    }

    void end(const TouchEvent& event) {
        stopTicking();
        const bool wasLong = isLong;
        // A press that had become long and was ended by a move is no tap when the finger is lifted.
        const bool tap = event.name == TouchEvent::ended && !wasLong && !over;
        over = (over || wasLong) && event.name == TouchEvent::moved;
        pressed = 0, isLong = false, speed = how.interval;
        if (tap && how.callback) how.callback();
        if (how.eventback) how.eventback(event, wasLong);
    }

    void stopTicking() {
        if (timer && Loop::current()) Loop::current()->scheduler.cancel(timer);
        timer = Scheduler::none;
    }

    QVutilModule::LongPress how;
    Scheduler::Handle timer = Scheduler::none;
    double pressed = 0, speed;
    bool isLong = false, over = false;
};

}  // namespace

void QVutilModule::onTouchLongPressAdd(Widget& target, LongPress press) const {
    target.setTouchEnabled(true);
    target.onTouch(
        [press = std::make_shared<Press>(std::move(press))](const TouchEvent& event) { press->handle(event); });
}

Ref<Image> QVutilModule::createCheckBoxGraySprite(const CheckBox& box) const {
    auto sprite = make<Image>();
    sprite->load(box.shownFrame());
    ShaderEffect::addGrayNode(*sprite);
    return sprite;
}

void QVutilModule::setImageState(Widget& widget, scale9sprite_state state, bool tints) const {
    const bool dim = state == scale9sprite_state::GRAY;
    if (tints || dynamic_cast<Button*>(&widget)) return widget.setTint(dim ? grey : white);
    if (auto* image = dynamic_cast<PictureWidget*>(&widget))
        dim ? ShaderEffect::addGrayNode(*image) : ShaderEffect::removeGrayNode(*image);
}
