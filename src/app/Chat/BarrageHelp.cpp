#include "app/Chat/BarrageHelp.h"

#include <algorithm>

#include "app/DataCenter/DyChat.h"
#include "app/QVutil.h"
#include "app/events/ChatEvents.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double fontSize = 22, gap = 48;
constexpr double usualSpeed = 90;     // units a second
constexpr double longestFlight = 12;  // seconds; a crowded lane hurries
constexpr std::int64_t barrageZ = 3;

Color colorOf(int vip_level) {
    if (vip_level >= 13) return {0xE2, 0xB4, 0xFF};
    if (vip_level >= 9) return {0x9C, 0xD4, 0xFF};
    return vip_level >= 5 ? Color{0xA8, 0xEE, 0x8C} : Color{0xFF, 0xF8, 0xEC};
}

// Out of the lane, which goes with its last line.
void fly(Node& line, double speed, Node& lane) {
    const double way = std::max(0.0, line.boundingBox().right());
    line.stopAllActions();
    line.run(sequence(moveBy(way / speed, {-way, 0}), call([&line, &lane] {
                          if (line.parent()->children().size() == 1) lane.removeFromParent();
                      }),
                      remove()));
}

}  // namespace

BarrageHelpModule::BarrageHelpModule() {
    events.on(QvEvent::addBarrage, [this](const ChatMessage& msg) { addBarrage(msg); });
}

// Each line follows the one before it.
void BarrageHelpModule::addBarrage(const ChatMessage& msg) {
    Node* scene = Loop::current()->scene();
    if (!DyChat->is_show_barrage || !scene) return;
    if (!lane || !lane->isRunning()) openLane(*scene);
    Node& track = *lane->descendant("Panel_lane");
    const auto [width, height] = track.size();
    const double start =
        track.children().empty() ? width : std::max(width, track.children().back()->boundingBox().right() + gap);

    const auto line = make<Label>(
        msg.talk, TextStyle{.font = QVutil->getFontString(), .size = fontSize, .color = colorOf(msg.vip_level)});
    line->setName("Text_barrage");
    line->setAnchor({0, 0.5});
    line->setPosition(start, height / 2);
    track.addChild(line);
    const double speed = std::max(usualSpeed, line->boundingBox().right() / longestFlight);
    for (const auto& flying : track.children()) fly(*flying, speed, *lane.get());
}

void BarrageHelpModule::openLane(Node& scene) {
    const LayoutMap map = QVutil->createSceneNode("ChatUI/Node_barrage");
    map.root->setOpacity(barrage_opacity);
    scene.addChild(map.root, barrageZ);
    lane = map.root.get();
}

void BarrageHelpModule::setShown(bool shown) {
    if (lane) lane->setVisible(shown);
}

void BarrageHelpModule::setBarrageOpacity(double opacity) {
    barrage_opacity = opacity;
    if (lane) lane->setOpacity(opacity);
}
