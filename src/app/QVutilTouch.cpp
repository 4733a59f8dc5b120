#include <algorithm>
#include <cmath>

#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/ShaderEffect.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Button.h"

using namespace engine;

bool QVutilModule::checkWidgetHit(Vec2 point, const Node& node) const {
    return node.boundingBox().contains(node.parent() ? node.parent()->fromWorld(point) : point);
}

bool QVutilModule::checkMoveRangeAABB(Vec2 begin, Vec2 end, double range) const {
    return std::abs(end.x - begin.x) <= range && std::abs(end.y - begin.y) <= range;
}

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
        onTap(tapped, [&tapped, other = Weak<Widget>(&other), callback = std::move(callback)] {
            tapped.setVisible(false);
            if (other) other->setVisible(true);
            if (callback) callback();
        });
    };
    toggle(normal, chosen, std::move(callbacks.normalCallBack));
    toggle(chosen, normal, std::move(callbacks.chooseCallBack));
}

namespace {

constexpr Color grey{100, 100, 100}, white{255, 255, 255};

// Handles the presses on one widget, one after another. The widget's touch handler owns it, and its timer ends with it.
class Press : public std::enable_shared_from_this<Press> {
public:
    Press(Widget& target, QVutilModule::LongPress how)
        : target(target), how(std::move(how)), speed(this->how.interval) {}
    Press(const Press&) = delete;
    ~Press() { stopTicking(); }

    void handle(const TouchEvent& event) {
        if (event.name == TouchEvent::began) return begin(event);
        if (event.name == TouchEvent::moved && !how.moveEnds) return;
        end(event);
    }

private:
    void begin(const TouchEvent& event) {
        mayBeTap = true;
        begun = Loop::current()->time();
        // Each tick holds on to this object, since a callback may give the widget another handler, and so destroy it.
        if (!timer)
            timer = Loop::current()->scheduler.every(how.interval, [press = weak_from_this()] {
                if (const auto held = press.lock()) held->tick();
            });
        if (how.eventback) how.eventback(event, isLong);
    }

    void tick() {
        // A press becomes long at the first tick after the threshold; a tick takes at least a frame. This measures the
        // time instead of counting ticks, since a slow device has fewer of them and the press must not take longer
        // there.
        constexpr double frame = 1.0 / 60, tolerance = 1e-6;
        const double ticks = std::floor(how.threshold / how.interval + tolerance) + 1;
        if (Loop::current()->time() - begun < ticks * std::max(frame, how.interval) - tolerance) return;
        const bool isFirst = !std::exchange(isLong, true);
        if (isFirst) target.keepFinger();
        if (!how.longPressCallback) return;
        int count = 1;
        if (how.accelerates) {
            speed = std::min(speed + how.interval, 1.0);
            // At least 1 on the first tick, since the press no longer counts as a tap.
            count = std::max(static_cast<int>(speed * how.topCount), isFirst ? 1 : 0);
        }
        how.longPressCallback(count);
    }

    void end(const TouchEvent& event) {
        stopTicking();
        const bool wasLong = isLong;
        // A press that became long and was then ended by a move is no tap when the finger is lifted. Neither is one
        // that began on another entry, before the row was filled again under the finger.
        const bool tap = event.name == TouchEvent::ended && !wasLong && mayBeTap;
        mayBeTap = event.name == TouchEvent::moved && !wasLong && mayBeTap;
        isLong = false, speed = how.interval;
        if (tap && how.callback) how.callback();
        if (how.eventback) how.eventback(event, wasLong);
    }

    void stopTicking() {
        if (timer && Loop::current()) Loop::current()->scheduler.cancel(timer);
        timer = Scheduler::none;
    }

    Widget& target;
    QVutilModule::LongPress how;
    Scheduler::Handle timer = Scheduler::none;
    double begun = 0, speed;
    bool isLong = false, mayBeTap = false;
};

}  // namespace

void QVutilModule::onTouchLongPressAdd(Widget& target, LongPress press) const {
    target.setTouchEnabled(true);
    target.countEachTap();  // quick taps repeat the action, as a held finger does
    target.onTouch(
        [press = std::make_shared<Press>(target, std::move(press))](const TouchEvent& event) { press->handle(event); });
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
