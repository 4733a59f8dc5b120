#include "app/Chat/BarrageHelp.h"

#include <algorithm>

#include "app/DataCenter/DyChat.h"
#include "app/QVutil.h"
#include "app/events/ChatEvents.h"
#include "engine/Random.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double rowHeight = 100, fontSize = 28, outlineWidth = 3;
constexpr double backingEnd = 22, backingHeight = 44;
constexpr std::int64_t barrageZ = 3;
constexpr int fastest = 10, slowest = 12;  // seconds to cross the screen
constexpr Color outline{82, 27, 0};

Color colorOf(int vip_level) {
    if (vip_level >= 13) return {0xF0, 0x79, 0xF8};
    if (vip_level >= 9) return {0x5B, 0xF5, 0xFF};
    return vip_level >= 5 ? Color{0xB8, 0xEE, 0x36} : Color{255, 255, 255};
}

// A backing that keeps the text legible over all colours of the restaurant.
Ref<Node> backingOf(Size text) {
    const auto backing = make<Image>("UI/chatUI/LT_barrage.png");
    backing->setOwnSize(false);
    backing->setMiddle(Rect{22, 20, 16, 4});
    backing->setSize({text.width + 2 * backingEnd, backingHeight});
    backing->setPosition(text.width / 2, text.height / 2);
    return backing;
}

}  // namespace

BarrageHelpModule::BarrageHelpModule() {
    events.on(QvEvent::addBarrage, [this](const ChatMessage& msg) { addBarrage(msg); });
}

void BarrageHelpModule::addBarrage(const ChatMessage& msg) {
    Node* scene = Loop::current()->scene();
    if (!DyChat->is_show_barrage || !scene) return;
    const Size screen = Loop::current()->screenSize();
    if (++row * rowHeight > screen.height) row = 1;
    const double y = row * rowHeight;

    std::string oneLine = msg.talk;
    std::ranges::replace(oneLine, '\n', ' ');
    const auto line = make<Label>(oneLine, TextStyle{.font = std::string(DEFAULT_FONT),
                                                     .size = fontSize,
                                                     .color = colorOf(msg.vip_level),
                                                     .outlineColor = outline,
                                                     .outline = outlineWidth});
    line->setName("Text_barrage");
    line->setPosition(screen.width, y);
    line->addChild(backingOf(line->size()), -1);
    line->setOpacity(barrage_opacity);
    scene->addChild(line, barrageZ);
    line->run(sequence(moveTo(randomBetween(fastest, slowest), {-line->size().width / 2, y}),
                       call([flown = line.get()] { BarrageHelp->removeCache(*flown); }), remove()));
    barrage_cache.emplace_back(line.get());
}

// Forgets a line that has flown past, and all lines that were removed with their scene.
void BarrageHelpModule::removeCache(const Node& line) {
    std::erase_if(barrage_cache, [&](const auto& flown) { return !flown || flown.get() == &line; });
}

void BarrageHelpModule::setShown(bool shown) {
    for (const auto& line : barrage_cache)
        if (line) line->setVisible(shown);
}

void BarrageHelpModule::setBarrageOpacity(double opacity) {
    barrage_opacity = opacity;
    for (const auto& line : barrage_cache)
        if (line) line->setOpacity(opacity);
}
