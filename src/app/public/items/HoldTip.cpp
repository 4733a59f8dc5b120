#include "app/public/items/HoldTip.h"

#include <algorithm>

#include "app/QVutil.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr auto tipName = "holdTip";
constexpr double raised = 45, halfWidth = 120, height = 150;
constexpr std::int64_t tipZ = 100;

}  // namespace

void explainOnHold(Node& screen, Widget& widget, std::string text, double toTheRight) {
    widget.setTouchEnabled(true);
    widget.onTouch([&screen, text = std::move(text), toTheRight](const TouchEvent& event) {
        if (event.name == TouchEvent::moved) return;
        if (Node* shown = screen.child(tipName)) shown->removeFromParent();
        if (event.name != TouchEvent::began) return;
        const LayoutMap tip = QVutil->createCellNode("ChapterUI/Node_chapter_tip");
        tip.text("Text_desc").setText(text);
        fitText(tip.text("Text_desc"));
        const Vec2 place = screen.fromWorld(event.target.worldPosition()) + Vec2{toTheRight, raised};
        tip.root->setPosition(std::clamp(place.x, halfWidth, screen.size().width - halfWidth),
                              std::min(place.y, screen.size().height - height));
        tip.root->setName(tipName);
        screen.addChild(tip.root, tipZ);
    });
}

void showWhileHeld(Widget& widget, Node& bubble) {
    bubble.setVisible(false);
    widget.setTouchEnabled(true);
    widget.onTouch([&bubble](const TouchEvent& event) {
        if (event.name != TouchEvent::moved) bubble.setVisible(event.name == TouchEvent::began);
    });
}
