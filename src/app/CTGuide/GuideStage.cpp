#include "app/CTGuide/GuideStage.h"

#include "app/CTGuide/CTGuideLayer.h"
#include "app/CTGuide/HandLayer.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

constexpr double talkShade = 96;

void keepApart(HandLayer& frame, CTGuideLayer& dialogue, GuideTarget inSight = {}) {
    frame.whenMoved = [dialogue = Weak<CTGuideLayer>(&dialogue), inSight](Rect area) {
        std::vector<Rect> areas{area};
        if (const auto other = inSight ? inSight() : std::nullopt) areas.push_back(*other);
        if (dialogue) dialogue->keepClearOf(areas);
    };
}

}  // namespace

template <class Layer>
Layer& GuideStage::show(Ref<Layer> layer, std::int64_t z) {
    layers.push_back(layer.get());
    Loop::current()->scene()->addChild(layer, z);
    return *layer;
}

void GuideStage::clear() {
    for (const auto& layer : std::exchange(layers, {}))
        if (layer) layer->removeFromParent();
}

CTGuideLayer& GuideStage::say(int key, Then then, bool typed) {
    Then read;
    if (then) read = [this, then] { clear(), then(); };
    CTGuideLayer& dialogue = show(make<CTGuideLayer>(lines.of(key), std::move(read), !typed), CTGuideLayer::z);
    dialogue.setBackgroundOpacity(ScreenLayer::clear);
    return dialogue;
}

void GuideStage::talk(int key, Then then) {
    clear();
    if (lines.of(key).empty()) return then();
    CTGuideLayer& dialogue = say(key, std::move(then));
    dialogue.setBackgroundOpacity(talkShade);
    dialogue.setFrosted(false);  // the restaurant that it talks of is to be seen
}

void GuideStage::note(int key, GuideTarget target, Then then, double delay) {
    clear();
    if (lines.of(key).empty()) return then();
    HandLayer& frame = show(make<HandLayer>(std::move(target), nullptr, delay), HandLayer::z);
    keepApart(frame, say(key, std::move(then)));
}

void GuideStage::hand(GuideTarget target, Then tapped, Pointing how) {
    clear();
    const auto done = [this, tapped] { clear(), tapped(); };
    HandLayer& frame = show(make<HandLayer>(std::move(target), done, how.delay), HandLayer::z);
    frame.whenLost = how.otherwise ? [this, goOn = how.otherwise] { clear(), goOn(); } : whenLost;
    frame.tapsAnywhere = how.tapsAnywhere;
    if (how.caption) keepApart(frame, say(how.caption, nullptr, how.typed), how.inSight);
    if (how.unseen <= 0) return;
    for (const auto& layer : layers) {
        layer->setOpacity(0);
        layer->run(sequence(delay(how.unseen), fadeTo(0.2, 255)));
    }
}

void GuideStage::wait(std::function<bool()> happened, Then then, double seconds, int caption) {
    clear();
    if (happened()) return then();
    Node& blocker = show(make<ScreenLayer>(ScreenLayer::clear), HandLayer::z);
    blocker.setName("GuideWait");
    blocker.eachFrame([this, happened, then](double) {
        if (happened()) clear(), then();
    });
    if (seconds > 0) blocker.after(seconds, whenLost);
    if (caption) say(caption, nullptr).standAbove();
}

void GuideStage::hint(GuideTarget target, Then touched) {
    clear();
    auto& layer = show(make<ScreenLayer>(ScreenLayer::clear), HandLayer::z);
    layer.setSwallow(false);
    layer.setTouchEnabled(touched != nullptr);
    layer.onTouch([&layer, touched](const TouchEvent& event) {
        if (event.name == TouchEvent::ended) layer.after(0, touched);  // widgets below get the touch first
    });
    const auto hand = makeHand();
    hand->setVisible(false);
    layer.addChild(hand);
    layer.eachFrame([hand = hand.get(), target](double) {
        const auto thing = target();
        hand->setVisible(thing.has_value());
        if (thing) pointAt(*hand, *thing);
    });
}
