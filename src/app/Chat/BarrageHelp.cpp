#include "app/Chat/BarrageHelp.h"

#include "app/DataCenter/DyChat.h"
#include "app/QVutil.h"
#include "app/events/ChatEvents.h"
#include "engine/Random.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double rowHeight = 58, fontSize = 24;
constexpr double lowestRow = 330, keptClear = 190;  // between the main screen's controls below and above
constexpr Size stripMargin{24, 10};
constexpr std::int64_t barrageZ = 3;
constexpr int fastest = 10, slowest = 12;  // seconds
constexpr Color outline{82, 27, 0};

Color colorOf(int vip_level) {
    if (vip_level >= 13) return {0xE9, 0xC2, 0xFF};
    if (vip_level >= 9) return {0xAE, 0xE0, 0xFF};
    return vip_level >= 5 ? Color{0xC9, 0xF0, 0x9A} : Color{255, 255, 255};
}

// Keeps a line legible over the busy room.
Ref<Image> stripBehind(Size text) {
    const auto strip = make<Image>("UI/chatUI/LT_danmu_di.png");
    strip->setOwnSize(false);
    strip->setMiddle(Rect{24, 20, 12, 4});
    strip->setSize({text.width + 2 * stripMargin.width, text.height + 2 * stripMargin.height});
    strip->setPosition(text.width / 2, text.height / 2);
    return strip;
}

}  // namespace

BarrageHelpModule::BarrageHelpModule() {
    events.on(QvEvent::addBarrage, [this](const ChatMessage& msg) { addBarrage(msg); });
}

void BarrageHelpModule::addBarrage(const ChatMessage& msg) {
    Node* scene = Loop::current()->scene();
    if (!DyChat->is_show_barrage || !scene) return;
    const Size screen = Loop::current()->screenSize();
    if (lowestRow + row++ * rowHeight > screen.height - keptClear) row = 1;
    const double y = lowestRow + (row - 1) * rowHeight;
    const auto line = make<Label>(msg.talk, TextStyle{.font = std::string(DEFAULT_FONT),
                                                      .size = fontSize,
                                                      .color = colorOf(msg.vip_level),
                                                      .outlineColor = outline,
                                                      .outline = 2});
    line->setName("Text_barrage");
    line->addChild(stripBehind(line->size()), -1);
    line->setPosition(screen.width + line->size().width / 2 + stripMargin.width, y);
    line->setOpacity(barrage_opacity);
    scene->addChild(line, barrageZ);
    line->run(
        sequence(moveTo(randomBetween(fastest, slowest), {-line->size().width / 2 - stripMargin.width, y}), remove()));
    std::erase_if(barrage_cache, [](const auto& flown) { return !flown; });
    barrage_cache.emplace_back(line.get());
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
