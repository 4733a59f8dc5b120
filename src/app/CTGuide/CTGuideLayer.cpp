#include "app/CTGuide/CTGuideLayer.h"

#include <algorithm>

#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/public/ScreenShape.h"
#include "app/public/WayOut.h"
#include "app/public/story/StoryText.h"
#include "app/public/text/UTF8String.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "engine/ui/RichText.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double portraitFromEdge = 220, feetAboveEdge = 14, boxFromEdge = 640, boxBesideCentre = 360;
constexpr double mouthAboveFeet = 330;      // where the middle of the box is
constexpr double sunk = 60, overHand = 36;  // while something is pointed at: speaker lower, box higher
constexpr Size portraitSize{340, 500};
constexpr double boxScale = 1.2, typingTime = 0.01, wordsSize = 26;
constexpr Color silent{100, 100, 100}, speaking{255, 255, 255};

constexpr Size wordsRoom{336, 132};
constexpr double boxWidth = 430, lowestBox = 116, boxRim = 60;
constexpr Vec2 nextFromCorner{-44, 12};  // the arrow that asks for a tap
constexpr Vec2 headFromTop{198, 17};     // the speaker's head, where there is no room for his portrait

// A caption that standAbove() has turned into a strip hangs between the note with the main mission and the buttons at
// the right.
constexpr double stripLeft = 400, stripRight = 200, purseBar = 66, headRoom = 88, head = 30;
constexpr Size stripRim{headRoom + 30, 46};
constexpr Rect stripMiddle{40, 32, 280, 70};

// Shows or hides the hints on the main screen: they wait until the tutorial has spoken.
void setHintsSeen(bool seen) {
    Node* scene = Loop::current()->scene();
    if (Node* hints = scene ? scene->descendant("FileNode_qipao") : nullptr) hints->setOpacity(seen ? 255 : 0);
}

// Breaks a text in several colours into the same lines as if it had only one. Returns the width of the lines.
double breakEvenly(std::vector<ColorTextRun>& runs, const TextStyle& style) {
    std::string text;
    for (const ColorTextRun& run : runs) text += run.s;
    const TextLayout words(text, style);
    for (std::size_t line = words.lines() - 1; line > 0; --line) {
        auto end = std::size_t(words.line(line).data() - words.text().data());
        auto run = runs.begin();
        while (end > run->s.size()) end -= run++->s.size();
        const bool isSpace = run->s[end - 1] == ' ';
        run->s.replace(end - isSpace, isSpace, "\n");
    }
    return words.size().width;
}

}  // namespace

CTGuideLayer::CTGuideLayer(std::vector<GuideLine> lines, std::function<void()> whenRead, bool open_key)
    : Talk_Data(std::move(lines)),
      callfunc(std::move(whenRead)),
      open_key(open_key),
      growth(std::max(1.0, size().height / phoneHeight)),
      zoom(boxScale * growth) {
    setName("CTGuideLayer");
    holdBackKey(*this);
    whileRunning(*this, [] { setHintsSeen(false); }, [] { setHintsSeen(true); });
    uimap = QVutil->createCellNode("GonggongUI/Node_guide_dialogue");
    uimap.root->setVisible(!Talk_Data.empty());
    addChild(uimap.root, 1);
    uimap["Image_next"].setVisible(callfunc != nullptr);
    onTap(*this, [this] { next(); });
    setTouchEnabled(callfunc != nullptr);
    UpdataLayer();
}

void CTGuideLayer::next() {
    if (++Talk_Index < Talk_Data.size()) return UpdataLayer();
    if (const auto done = std::exchange(callfunc, nullptr)) done();
    removeFromParent();
}

void CTGuideLayer::UpdataLayer() {
    if (Talk_Data.empty()) return;
    const GuideLine& line = Talk_Data[Talk_Index];
    const int side = std::clamp<int>(line.type_id, left, centre);
    Portrait& speaker = FixData[side];
    if (!speaker.figure || speaker.pet_id != line.pet_id) {
        if (speaker.figure) speaker.figure->removeFromParent();
        const auto figure = IconPath->PetIconBig(line.pet_id);
        IconPath->changeAction(*figure);
        addChild(figure);
        speaker = {line.pet_id, figure};
    }
    speaker.figure->setTint(speaking);
    if (const auto& opposite = FixData[side == left ? right : left].figure) opposite->setTint(silent);
    stand = {side};
    showText(line);
    place();
}

// ---- the words ----

void CTGuideLayer::showText(const GuideLine& line) {
    if (Node* former = uimap.root->child("desTxt")) former->removeFromParent();
    Label& label = uimap.text("Text_word");
    label.stopAllActions();
    label.setVisible(!line.text_color_key);
    const double widest = isStrip ? size().width - stripLeft - stripRight - stripRim.width : wordsRoom.width * zoom;
    const double highest = wordsRoom.height * zoom, fontSize = wordsSize * zoom;
    TextStyle style = label.style();
    style.size = fontSize;
    style.area = {widest, 0};
    style.even = true;
    if (!line.text_color_key) {
        const TextLayout words(line.des, style);
        style.area = {words.size().width, std::min(words.size().height, highest)};
        fitBox(style.area);
        // So that no letter moves while others are typed, the line breaks are fixed now, and the first line stays where
        // it is.
        style.even = false;
        style.vertical = TextStyle::Vertical::Top;
        label.setStyle(style);
        return open_key ? label.setText(words.broken()) : OpenDaziji(label, words.broken());
    }

    auto runs = StoryText::coloredRunsOf(line.des);
    auto block = StoryText::lay(runs, fontSize);
    if (block && block->size().width > widest) {
        const double width = breakEvenly(runs, style);
        block = StoryText::lay(runs, fontSize, width);
    }
    if (!block) return;
    const double scale = std::min(1.0, highest / block->size().height);
    fitBox({block->size().width * scale, block->size().height * scale});
    block->setName("desTxt");
    block->setAnchor(label.anchor());
    block->setPosition(label.position());
    block->setScale(scale);
    uimap.root->addChild(block, 10);
}

// Makes the box as high as its words, and a strip also as long. The words are in its middle.
void CTGuideLayer::fitBox(Size words) {
    const Size box = isStrip ? Size{words.width + stripRim.width, words.height + stripRim.height}
                             : Size{boxWidth, std::max(lowestBox, words.height / zoom + boxRim)};
    boxSize = {box.width * zoom, box.height * zoom};
    const auto put = [this](const char* name, Vec2 place) {
        uimap[name].setScale(zoom);
        uimap[name].setPosition(place * zoom);
    };
    uimap["Image_kuang"].setSize(box);
    put("Image_teller", {head - box.width / 2, 0});
    uimap["Text_word"].setPosition(isStrip ? headRoom - box.width / 2 : -words.width / 2, 3);

    Node& arrow = uimap["Image_next"];
    arrow.stopAllActions();
    put("Image_next", Vec2{box.width / 2, -box.height / 2} + nextFromCorner);
    arrow.run(forever(sequence(moveBy(0.4, {0, -6}), moveBy(0.4, {0, 6}))));
}

void CTGuideLayer::OpenDaziji(Label& label, const std::string& text) {
    label.setText("");
    const auto typeOne = [&label, text, typed = 0]() mutable { label.setText(UTF8String::sub(text, 1, ++typed)); };
    label.run(times(UTF8String::len(text), sequence(delay(typingTime), call(typeOne))));
}

// ---- the places ----

void CTGuideLayer::keepClearOf(std::vector<Rect> areas) {
    avoided = std::move(areas);
    if (!Talk_Data.empty()) place();
}

void CTGuideLayer::standAbove() {
    if (Talk_Data.empty()) return;
    isStrip = true;
    zoom = 1;
    Image& box = uimap.image("Image_kuang");
    box.load("UI/gonggong/JQ_duihuakuang.png");
    box.setMiddle(stripMiddle);
    uimap["Image_teller"].setVisible(true);
    showText(Talk_Data[Talk_Index]);
    place();
}

// Returns how high the speaker's feet are. While he speaks of a button, they are below the screen, as they would hide
// other buttons.
double CTGuideLayer::footing() const { return avoided.empty() ? feetAboveEdge : -sunk; }

Vec2 CTGuideLayer::feetOf(Stand where) const {
    const double fromEdge = portraitFromEdge * where.portraitScale;
    return {where.side == left    ? fromEdge
            : where.side == right ? size().width - fromEdge
                                  : size().width / 2,
            footing() * where.portraitScale};
}

Vec2 CTGuideLayer::boxOf(Stand where) const {
    const double wider = boxWidth * boxScale * (growth - 1) / 2;
    const double fromEdge = boxFromEdge + wider - portraitSize.width * (1 - where.portraitScale);
    const double x = where.side == left    ? fromEdge
                     : where.side == right ? size().width - fromEdge
                                           : size().width / 2 + boxBesideCentre;
    const double mouth = footing() + mouthAboveFeet + (avoided.empty() ? 0 : overHand);
    const double beside = where.portraitScale > 0 ? mouth * where.portraitScale : size().height / 2;
    return {x, std::clamp(beside + where.boxLift, boxSize.height / 2, size().height - boxSize.height / 2)};
}

bool CTGuideLayer::isClear(Stand where) const {
    const Vec2 box = boxOf(where);
    const double width = portraitSize.width * where.portraitScale, height = portraitSize.height * where.portraitScale;
    const Vec2 feet = feetOf(where);
    const Rect figure{feet.x - width / 2, feet.y, width, height};
    const Rect words{box.x - boxSize.width / 2, box.y - boxSize.height / 2, boxSize.width, boxSize.height};
    return std::ranges::none_of(
        avoided, [&](const Rect& area) { return area.intersects(words) || (width > 0 && area.intersects(figure)); });
}

// Places the speaker and his box so that they cover none of the `avoided` areas, with the least change: the other side,
// the box a little higher or lower, a smaller portrait. Only if that is not enough, the box moves away from its
// speaker, and in the end it stands without his portrait.
void CTGuideLayer::place() {
    const int wanted = std::clamp<int>(Talk_Data[Talk_Index].type_id, left, centre);
    if (isStrip) {
        FixData[wanted].figure->setVisible(false);
        uimap["Image_kuang"].setScale(1);
        return uimap.root->setPosition((stripLeft + size().width - stripRight) / 2,
                                       size().height - purseBar - boxSize.height / 2);
    }
    const double most = size().height;
    const auto firstClear = [&]() -> Stand {
        for (const auto& lifts : {std::vector{0.0, -80.0, 80.0}, {-160.0, 160.0, -most, most}})
            for (const double scale : {1.0, 0.7, 0.45})
                for (const double lift : lifts)
                    for (const int side : {wanted, wanted == left ? int{right} : int{left}})
                        if (isClear({side, lift, scale})) return {side, lift, scale};
        for (const double lift : {0.0, -80.0, 80.0, -160.0, 160.0, -most, most})
            for (const int side : {wanted, wanted == left ? int{right} : int{left}})
                if (isClear({side, lift, 0})) return {side, lift, 0};
        return {wanted, -most, 0};
    };
    if (!isClear(stand)) stand = firstClear();

    Node& figure = *FixData[wanted].figure;
    figure.setVisible(stand.portraitScale > 0);
    figure.setScale(stand.portraitScale);
    figure.setPosition(feetOf(stand));
    uimap.root->setPosition(boxOf(stand));
    const double towardsSpeaker = stand.side == right ? 1 : -1;
    uimap["Image_kuang"].setScale(-towardsSpeaker * zoom, zoom);
    uimap["Image_teller"].setVisible(!figure.isVisible());
    uimap["Image_teller"].setPosition(towardsSpeaker * headFromTop.x * zoom, boxSize.height / 2 + headFromTop.y * zoom);
}
