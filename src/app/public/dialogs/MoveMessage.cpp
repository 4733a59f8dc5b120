#include "app/public/dialogs/MoveMessage.h"

#include <algorithm>

#include "app/QVutil.h"
#include "app/public/FlyThrough.h"
#include "app/public/QvSound.h"
#include "app/public/dialogs/Alert.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double widest = 560;      // of a line
constexpr double longSize = 24;     // of the letters, if one line isn't enough
constexpr Size margin{134, 48};     // around the text, both sides together
constexpr double tellerInset = 26;  // from the strip's left end
constexpr double rest = 1;          // seconds for each line
constexpr double lookTime = 0.2;    // seconds between checks whether a dialog is still open

}  // namespace

void MoveMessageModule::fly(const std::string& msg) {
    Loop& loop = *Loop::current();
    if (!loop.scene()) return;
    if (Alert && Alert->isUp())  // it would fly by behind the dialog
        return void(loop.scene()->after(lookTime, [msg] { MoveMessage->fly(msg); }));
    const LayoutMap map = QVutil->createCellNode("GonggongUI/Node_piaochuang");
    Label& text = map.text("Text_tip_M");
    text.setSpacing(0);
    text.setText(msg);
    if (text.size().width > widest) {
        text.change([](TextStyle& style) {
            style.size = longSize;
            style.area = {widest, 0};
            style.horizontal = TextStyle::Horizontal::Left;
            style.even = true;
        });
    }
    Image& strip = map.image("Image_baseMap_01");
    strip.setSize({std::max(strip.size().width, text.size().width + margin.width),
                   std::max(strip.size().height, text.size().height + margin.height)});

    Node& teller = map["Image_teller"];
    teller.setPosition(tellerInset - strip.size().width / 2, text.position().y);

    const double height = std::max(teller.boundingBox().height, strip.size().height);
    flyThrough(*map.root, {.height = height, .beyond = height / 2, .rest = rest * text.layout().lines()}, msg);
    std::erase_if(flying, [](const auto& toast) { return !toast; });
    flying.emplace_back(map.root.get());
    loop.scene()->addChild(map.root);
    QvSound->playUISound("UI_tishiying");
}

void MoveMessageModule::clean() {
    for (const auto& toast : std::exchange(flying, {})) {
        if (toast) toast->removeFromParent();
    }
}
