#include "app/public/text/NameField.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/Edition.h"
#include "engine/Platform.h"
#include "engine/Random.h"
#include "engine/scene/Loop.h"
#include "engine/ui/TextField.h"
#include "rules/formulas/Player.h"

using namespace engine;

namespace {

constexpr double mostRaised = 100;  // how far the panel rises at most, while the keyboard covers the lower half
constexpr double moveTime = 1.0 / 60;

// Returns how far to move the panel up: only so far that its close button stays on the screen. In the coordinates of
// the panel's parent.
Vec2 raise(const Node& panel, const Node& close) {
    const double above = Loop::current()->screenSize().height - close.toWorld().apply(close.area()).top();
    const Node& stage = *panel.parent();
    return stage.fromWorld(Vec2{0, std::clamp(above, 0.0, mostRaised)}) - stage.fromWorld(Vec2{});
}

// Stops only the panel's move for the keyboard, since the panel may be popping up or closing meanwhile.
void makeRoomForKeyboard(TextField& field, Node& panel, const Node& close) {
    panel.eachFrame(
        [&field, &panel, &close, home = panel.position(), raised = false, move = ActionRunner::none](double) mutable {
            // The tap that ends the typing may be one on a button, which must not slip away from below the finger.
            if (field.isTyping() == raised || Loop::current()->dispatcher.isTouched()) return;
            raised = !raised;
            panel.stop(move);
            move = panel.run(moveTo(moveTime, raised ? home + raise(panel, close) : home));
        });
}

}  // namespace

void focusOnDesktop(TextField& field) {
    if (!platform.isPhone()) field.whenEntered([&field] { field.openKeyboard(); });
}

void initNameField(const LayoutMap& dialog, std::function<void()> confirm) {
    auto& field = dialog.get<TextField>("TextField_name");
    field.setLimit(player::longestName);
    field.setLimited(true);
    if (Node* rule = dialog.find("Text_rule")) rule->setVisible(edition().restrictsNames);
    if (platform.isPhone()) return makeRoomForKeyboard(field, *dialog.root, dialog["Button_guanbi"]);
    focusOnDesktop(field);
    field.onEnterKey([&button = dialog.widget("Button_exchange"), confirm = std::move(confirm)] {
        if (button.isEnabled()) confirm();
    });
}

void rollName(TextField& field) {
    field.closeKeyboard();  // so unfinished letters of an input method go into the old name
    field.setText(player::drawName(ConfigData->st_player_name, randomBetween));
}
