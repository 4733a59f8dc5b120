#include "app/CTXunLu/Overhead.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <vector>

#include "app/CTXunLu/CTPersonCircle.h"
#include "app/DataCenter/CTTileData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/MapTile/MainMapListener.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/public/MapFrame.h"
#include "engine/Log.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double bubbleHigh = 86, commentHigh = 94, vipHigh = 104, floatHigh = 76;
constexpr double seatedLower = 10;
constexpr double bubbleTime = 1, commentTime = 3, popTime = 0.18;
constexpr double riseBy = 70, riseTime = 0.7, riseGap = 0.3, queueTime = 0.05;
constexpr Size lineRoom{170, 38};
constexpr double plateMargin = 14;  // behind the last digit
constexpr double commentRim = 18;   // above and below its text
constexpr double tailLong = 26, tailInside = 4;
constexpr auto lineName = "Node_earnings";
constexpr double tappableScale = 1.25;  // of a bubble that a finger has to hit
constexpr double dishScale = 1.3;       // the picture of a dish has a margin that the other icons lack
enum Z { vipZ = -1, bubbleZ, floatZ, commentZ };

// Bubbles are small because neighbours at a table sit 40 units apart. In Japan they are larger, as they hold words.
double bubbleScale() { return edition().wordsInBubbles ? 0.6 : 0.56; }
Size bubbleRoom() { return edition().wordsInBubbles ? Size{67, 45} : Size{44, 40}; }

enum class Mark { none, tick, cross };
struct Look {
    GuestBubble code;
    const char *back, *icon;
    Mark mark;
    const char* wordPart;  // what replaces the background in the layout with words
};
constexpr const char *plain = "putongqipao", *bad = "bad", *task = "renwuqipao";
constexpr Look looks[] = {
    {GuestBubble::noTable, bad, "full", Mark::cross, "QP_13_14"},
    {GuestBubble::tooExpensive, bad, "expensive", Mark::cross, "QP_12_13"},
    {GuestBubble::environmentGood, plain, "environment_good", Mark::tick, "QP_06_7"},
    {GuestBubble::environmentBad, bad, "environment_good", Mark::cross, "QP_10_11"},
    {GuestBubble::ordering, plain, "order", Mark::none, nullptr},
    {GuestBubble::comfortGood, plain, "comfort_good", Mark::tick, "QP_05_6"},
    {GuestBubble::comfortBad, bad, "comfort_good", Mark::cross, "QP_09_10"},
    {GuestBubble::waiting, plain, "wait", Mark::none, nullptr},
    {GuestBubble::paying, plain, "pay", Mark::none, "QP_04_5"},
    {GuestBubble::story, task, "task", Mark::none, nullptr},
    {GuestBubble::storyAgain, task, "task_ok", Mark::none, nullptr},
    {GuestBubble::refused, plain, "charm", Mark::none, nullptr},
};

std::string picture(const char* name) { return formatted("UI/QpUI/QP_{}.png", name); }
bool stays(GuestBubble code) {
    return code == GuestBubble::waiting || code == GuestBubble::story || code == GuestBubble::storyAgain;
}

void popUp(Node& node, double scale) {
    node.stopAllActions();
    node.stopAllTimers();
    node.setVisible(true);
    node.setScale(scale / 2);
    node.run(eased(backOut, scaleTo(popTime, scale)));
}

// Where the note with the main mission is on the screen; nothing while it is hidden.
std::optional<Rect> missionNote() {
    const Node* mission = Loop::current()->scene()->descendant("mainMission");
    if (!mission || !mission->isShown()) return {};
    return mission->toWorld().apply(mission->children().front()->boundingBox());
}

// Creates one of the lines that rise above a guest who pays. The digit pictures of its label show "/" as a plus and "."
// as a minus sign.
Ref<Node> lineOf(const char* layout, const char* label, std::int64_t amount, bool gained) {
    const LayoutMap line = QVutil->createCellNode(layout);
    auto& digits = line.get<DigitLabel>(label);
    digits.setText((gained ? "/" : ".") + std::to_string(std::abs(amount)));
    Node& plate = line["Image_plate"];
    plate.setSize({digits.boundingBox().right() + plateMargin - plate.position().x, plate.size().height});
    line.root->setName(lineName);
    return line.root;
}

}  // namespace

// Holds the Overheads of all figures, and moves them after the figures have moved.
class Overhead::Layer : public Node {
public:
    static Layer& on(Node& map) {
        constexpr const char* name = "Overheads";
        if (Node* known = map.fields.get<Node*>(name, nullptr)) return static_cast<Layer&>(*known);
        const auto layer = make<Layer>();
        map.addChild(layer, TileMap_Zorde::Circle - 1);
        map.fields.set<Node*>(name, layer.get());
        return *layer;
    }

    void visit(Renderer& renderer, const Affine& parent, double opacity) override {
        for (const auto& child : children()) static_cast<Overhead&>(*child).follow();
        Node::visit(renderer, parent, opacity);
    }

    void animate(double dt) override {
        bubbles.clear();
        for (const auto& child : children()) {
            auto& overhead = static_cast<Overhead&>(*child);
            overhead.follow();
            if (overhead.isVisible() && overhead.shown != GuestBubble::none)
                bubbles.push_back({&overhead, overhead.position()});
        }
        moveApart();
        for (const auto& [overhead, place] : bubbles) {
            overhead->aside += (place.x - overhead->position().x - overhead->aside) * std::min(1.0, dt * 12);
            overhead->QiPaoUI.root->setPosition(overhead->aside, bubbleHigh);
        }
    }

private:
    void onEnter() override { Loop::current()->startAnimating(*this); }

    // Bubbles that would overlap push each other sideways, a few times over, so that a whole row makes room.
    void moveApart() {
        const Size room = bubbleRoom();
        for (int round = 0; round < 6; ++round) {
            for (auto a = bubbles.begin(); a != bubbles.end(); ++a) {
                for (auto b = a + 1; b != bubbles.end(); ++b) {
                    const Vec2 between = b->place - a->place;
                    const double overlap = room.width - std::abs(between.x);
                    if (overlap <= 0 || std::abs(between.y) >= room.height) continue;
                    a->place.x -= std::copysign(overlap / 2, between.x);
                    b->place.x += std::copysign(overlap / 2, between.x);
                }
            }
        }
    }

    struct Placed {
        Overhead* overhead;
        Vec2 place;
    };
    std::vector<Placed> bubbles;
};

Ref<Overhead> Overhead::over(Node& figure) {
    if (!figure.isRunning() || !CTTileData->TileMapUI) return nullptr;
    const auto overhead = make<Overhead>(figure);
    Layer::on(*CTTileData->TileMapUI).addChild(overhead);
    overhead->follow();
    return overhead;
}

void Overhead::follow() {
    setVisible(figure && figure->isVisible());
    if (!isVisible()) return;
    const Node* map = parent()->parent();
    Vec2 place = figure->position();
    for (const Node* node = figure->parent(); node && node != map; node = node->parent())
        place = node->toParent().apply(place);
    const bool inFurniture = figure->parent() != map;
    setPosition(place - Vec2{0, inFurniture ? seatedLower : 0});
    setOpacity(figure->opacity());
    const bool speaks = TalkUI && TalkUI.root->isVisible();  // then it is drawn over all others
    setZ(speaks ? long{TileMap_Zorde::Circle} : std::lround(-place.y));
    if (speaks) placeComment();
}

// Places the comment over the speaker's head, or beside the ring around him, which would hide it.
void Overhead::placeComment() {
    const Size bubble = TalkUI["Image_1"].size();
    Vec2 foot{0, commentHigh}, toSpeaker{0, -1};
    const auto* ring = dynamic_cast<const CTPersonCircle*>(CTTileData->CirclePerson.get());
    if (ring && ring->standsRound(*figure)) {
        // The comment has this size on the screen at any zoom.
        if (const auto place = MapFrame->besideRing({bubble.width + 2 * tailLong, bubble.height + 2 * tailLong})) {
            const Vec2 middle{place->x + place->width / 2, place->y + place->height / 2};
            const Vec2 way = ring->worldPosition() - middle;
            foot = fromWorld(middle - Vec2{0, bubble.height / 2});
            toSpeaker =
                std::abs(way.x) > std::abs(way.y) ? Vec2{std::copysign(1, way.x), 0} : Vec2{0, std::copysign(1, way.y)};
        }
    }
    TalkUI.root->setPosition(foot);
    Node& tail = TalkUI["Image_tail"];
    tail.setPosition(toSpeaker.x * (bubble.width / 2 - tailInside),
                     bubble.height / 2 + toSpeaker.y * (bubble.height / 2 - tailInside));
    tail.setRotation(std::atan2(-toSpeaker.x, -toSpeaker.y) * 180 / std::numbers::pi);
}

// ---- the bubble and the comment: one takes the other's place ----

void Overhead::showBubble(GuestBubble code, int menu_id, std::function<void()> tapped) {
    hideComment();
    const Look* look = std::ranges::find(looks, code, &Look::code);
    if (look == std::end(looks)) return hideBubble();
    if (!QiPaoUI) {
        QiPaoUI =
            QVutil->createCellNode(edition().wordsInBubbles ? "JapanUI/Node_bubble_JP" : "GonggongUI/Node_bubble");
        addChild(QiPaoUI.root, bubbleZ);
        iconPlace = QiPaoUI["Image_icon"].position();
    }
    if (shown == GuestBubble::none) QiPaoUI.root->setPosition(aside = 0, bubbleHigh);
    const bool isNew = std::exchange(shown, code) != code;

    const bool hasWord = edition().wordsInBubbles && look->wordPart;
    for (const auto& part : QiPaoUI.root->children()) {
        if (part->name().starts_with("QP_")) part->setVisible(hasWord && part->name() == look->wordPart);
    }
    Image& back = QiPaoUI.image("Image_bg");
    back.setVisible(!hasWord);
    back.load(picture(look->back));
    const bool invites = tapped != nullptr;
    back.setTouchEnabled(invites);
    if (invites) onTap(back, std::move(tapped));

    const std::string dish = code == GuestBubble::waiting && menu_id ? IconPath->getSmallMenuIcon(menu_id) : "";
    Image& icon = QiPaoUI.image("Image_icon");
    icon.load(dish.empty() ? picture(look->icon) : dish);
    const bool fills = edition().wordsInBubbles && !hasWord;  // the icon takes the room of the word as well
    icon.setScale((dish.empty() ? 1 : dishScale) * (fills ? 1.5 : 1));
    icon.setPosition(iconPlace - Vec2{0, fills ? 22.0 : 0.0});
    QiPaoUI["Image_gou"].setVisible(look->mark == Mark::tick);
    QiPaoUI["Image_x"].setVisible(look->mark == Mark::cross);

    if (isNew || !stays(code)) popUp(*QiPaoUI.root, bubbleScale() * (invites ? tappableScale : 1));
    if (!stays(code)) QiPaoUI.root->after(bubbleTime, [this] { hideBubble(); });
}

void Overhead::hideBubble() {
    if (std::exchange(shown, GuestBubble::none) == GuestBubble::none) return;
    QiPaoUI.root->stopAllTimers();
    QiPaoUI.root->setVisible(false);
}

void Overhead::showComment(const std::string& text) {
    hideBubble();
    if (!TalkUI) {
        TalkUI = QVutil->createCellNode("GonggongUI/Node_qipao");
        addChild(TalkUI.root, commentZ);
    }
    Label& words = TalkUI.text("Text_1_M");
    words.setText(text);
    TalkUI["Image_1"].setSize({TalkUI["Image_1"].size().width, words.size().height + commentRim});
    placeComment();
    popUp(*TalkUI.root, 1 / MainMapListener->getMapScale());  // to be read at any zoom
    TalkUI.root->after(commentTime, [this] { hideComment(); });
}

void Overhead::hideComment() {
    if (!TalkUI) return;
    TalkUI.root->stopAllTimers();
    TalkUI.root->setVisible(false);
}

// ---- the VIP, and the takings ----

void Overhead::showVipSign() {
    const LayoutMap sign = QVutil->createCellNode("VipcustomerUI/Node_VIPtip");
    sign.root->setPosition(0, vipHigh);
    addChild(sign.root, vipZ);
}

void Overhead::showEarnings(std::int64_t res_exp, std::int64_t player_exp, std::int64_t gold) {
    earnings = {lineOf("MainUI/Node_income_resexp", "AtlasLabel_res_exp", res_exp, true),
                lineOf("MainUI/Node_income_playerexp", "AtlasLabel_player_exp", player_exp, true),
                lineOf("MainUI/Node_income_gold", "AtlasLabel_gold", gold, gold > 0)};
    riseWhenFree();
}

double Overhead::lineScale() { return edition().earningsSize / MainMapListener->getMapScale(); }

// Makes the guest's earnings rise as soon as no neighbour's are rising: a party pays all at once, and the lines would
// overlap.
void Overhead::riseWhenFree() {
    const auto isInTheWay = [this](const Ref<Node>& node) {
        const auto* other = dynamic_cast<const Overhead*>(node.get());
        const Vec2 between = node->position() - position();
        return other && other->rising && std::abs(between.x) < lineRoom.width * lineScale() &&
               std::abs(between.y) < riseBy + lineRoom.height * lineScale();
    };
    if (std::ranges::any_of(parent()->children(), isInTheWay))
        return void(after(queueTime, [this] { riseWhenFree(); }));
    rising = true;
    riseInTurn();
}

// Returns how far to the right a line has to start so as not to rise behind the note with the main mission, which hangs
// over the leftmost tables.
double Overhead::besideMission(const Node& line) const {
    const auto note = missionNote();
    if (!note) return 0;
    const Vec2 end = toWorld({line.children().front()->position().x * lineScale(), floatHigh + riseBy});
    const bool isClear = end.y < note->y - lineRoom.height || end.x > note->right();
    return isClear ? 0 : (note->right() - end.x) / MainMapListener->getMapScale();
}

void Overhead::riseInTurn() {
    if (earnings.empty()) return void(after(riseTime - riseGap, [this] { rising = false; }));
    const Ref<Node> line = earnings.front();
    earnings.erase(earnings.begin());
    line->setPosition(besideMission(*line), floatHigh);
    line->setScale(lineScale());
    addChild(line, floatZ);
    line->run(sequence(moveBy(riseTime, {0, riseBy}), remove()));
    after(riseGap, [this] { riseInTurn(); });
}
