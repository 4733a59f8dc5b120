#include "app/QVutil.h"

#include "app/DebugLog.h"
#include "app/Edition.h"
#include "app/QvFixEngineBug.h"
#include "app/ScreenLayer.h"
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
        if (edition().hasOneFont) {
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
    const double more = screen.height - edition().designHeight;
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
    // The action holds the lock, so touches return even if the node is removed before it has popped up.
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
    QvFixEngineBug->clearArmatureCache();
    // Pictures stay in memory for the next time: the engine drops the oldest ones when it needs room.
    if (platform.name == "windows") files.forgetFoundPaths();
}

void QVutilModule::pauseAll(Node& root) const {
    eachBelow(root, [](Node& node) { node.pause(); });
}

void QVutilModule::resumeAll(Node& root) const {
    eachBelow(root, [](Node& node) { node.resume(); });
}
