#include "app/EscapeKey.h"

#include <algorithm>
#include <ranges>

#include "app/DataCenter/RoleData.h"
#include "app/MainUI/CTJianBaoLayer.h"
#include "app/MainUI/GukeVipTipLayer.h"
#include "app/Menu/MaterialExistsShowLayer.h"
#include "app/Pet/PetQuickBuyLayer.h"
#include "app/QvExitTip.h"
#include "app/ScreenLayer.h"
#include "engine/Platform.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Button.h"

using namespace engine;

namespace {

// What leaves a screen and does nothing else.
constexpr std::string_view closers[] = {"Button_NO",    "Button_OK", "Button_guanbi",
                                        "Button_close", "Button_X",  "Text_close"};
constexpr int escapeFinger = 1;
constexpr Vec2 besidePopups{1, 1};

Vec2 middleOf(const Node& node) { return node.toWorld({node.size().width / 2, node.size().height / 2}); }

// Collects what takes touches, from the front, up to the first that takes them all; and answers that one.
Node* collectInFront(Node& node, std::vector<Node*>& found) {
    if (!node.isVisible()) return nullptr;
    for (const auto& child : node.inDrawingOrder() | std::views::reverse)
        if (Node* cover = collectInFront(*child, found)) return cover;
    const Size screen = Loop::current()->screenSize();
    if (node.swallowsAt({1, 1}) && node.swallowsAt({screen.width - 1, screen.height - 1})) return &node;
    if (node.swallowsAt(middleOf(node))) found.push_back(&node);
    return nullptr;
}

Node* closerAmong(const std::vector<Node*>& widgets) {
    // Beside another button these agree to something; alone they only acknowledge.
    const auto buttons = std::ranges::count_if(widgets, [](Node* widget) { return dynamic_cast<Button*>(widget); });
    const bool onlyTells = buttons == 1 && RoleData->has_login;
    const auto found = std::ranges::find_if(widgets, [onlyTells](const Node* widget) {
        const std::string& name = widget->name();
        return std::ranges::count(closers, name) > 0 || (onlyTells && (name == "Button_sure" || name == "Button_YES"));
    });
    return found == widgets.end() ? nullptr : *found;
}

// These are left by a button whose name means something else on other screens.
bool hidesItsCloser(const Node* cover) {
    return dynamic_cast<const CTJianBaoLayer*>(cover) || dynamic_cast<const MaterialExistsShowLayer*>(cover) ||
           dynamic_cast<const PetQuickBuyLayer*>(cover) || dynamic_cast<const GukeVipTipLayer*>(cover);
}

// By a touch, so that whatever keeps a finger away keeps the key away too.
void tapAt(Vec2 point) {
    Dispatcher& dispatcher = Loop::current()->dispatcher;
    dispatcher.fingerDown(escapeFinger, point);
    dispatcher.fingerUp(escapeFinger);
}

}  // namespace

void pressEscape() {
    Loop& loop = *Loop::current();
    if (!loop.scene() || loop.dispatcher.isTouched()) return;
    std::vector<Node*> inFront;
    Node* cover = collectInFront(*loop.scene(), inFront);
    const bool covered = dynamic_cast<ScreenLayer*>(cover);
    if (hidesItsCloser(cover)) return static_cast<ScreenLayer*>(cover)->dismiss();
    if (const Node* closer = closerAmong(inFront)) return tapAt(middleOf(*closer));
    if (covered && RoleData->has_login && !QvExitTip::isShown()) return tapAt(besidePopups);
    platform.call("android_back");
}
