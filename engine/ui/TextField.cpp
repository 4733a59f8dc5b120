#include "engine/ui/TextField.h"

#include <algorithm>
#include <cmath>

#include "engine/Platform.h"
#include "engine/Strings.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Guard.h"
#include "engine/scene/Loop.h"
#include "engine/text/Fonts.h"
#include "engine/ui/Image.h"

namespace engine {

namespace {
constexpr int beforeEverybody = -10000;
constexpr double caretWidth = 2.5, caretHigh = 1.1;  // the height is a multiple of the font size
constexpr Color selection{255, 205, 120};

// Whether a character begins here, as the player sees it: modifiers belong to the character before them.
bool isBetween(std::string_view text, std::size_t at) {
    if (at == 0 || at >= text.size()) return true;
    std::string_view rest = text.substr(at);
    return (text[at] & 0xC0) != 0x80 && !isModifier(utf8::next(rest));
}
std::size_t characterBefore(std::string_view text, std::size_t at) {
    if (at > 0) --at;
    while (!isBetween(text, at)) --at;
    return at;
}
std::size_t characterAfter(std::string_view text, std::size_t at) {
    if (at < text.size()) ++at;
    while (!isBetween(text, at)) ++at;
    return at;
}

bool isAscii(std::string_view text) {
    return std::ranges::all_of(text, [](char c) { return static_cast<unsigned char>(c) < 0x80; });
}

const Image* boxOf(const Node& field) {
    const Image* box = nullptr;
    if (!field.parent()) return box;
    const Rect own = field.boundingBox();
    double smallest = 0;
    for (const auto& sibling : field.parent()->children()) {
        const auto* image = dynamic_cast<const Image*>(sibling.get());
        if (!image || !image->isVisible()) continue;
        const Rect around = image->boundingBox();
        const double room = around.width * around.height;
        const bool holds = around.contains({own.x, own.y}) && around.contains({own.right(), own.top()});
        if (holds && (!box || room < smallest)) box = image, smallest = room;
    }
    return box;
}
}  // namespace

TextField::TextField() {
    setAnchor({0.5, 0.5});
    setTouchEnabled(true);
}

TextField::~TextField() {
    if (Loop* loop = Loop::current()) loop->keyboard.forget(*this);
}

// ---- text ----

std::string TextField::cut(std::string text, std::size_t beside) const {
    if (!limited || limit <= 0) return text;
    const auto most = static_cast<std::size_t>(limit);
    return std::string(utf8::part(text, 0, most - std::min(most, beside)));
}

void TextField::setText(std::string text) {
    endComposing();
    selected = false;
    string = cut(std::move(text), 0);
    caret = string.size();
    refresh();
}

std::string TextField::shownComposed() const { return cut(composed, utf8::length(string)); }

std::string TextField::text() const {
    return composed.empty() ? string : string.substr(0, caret) + shownComposed() + string.substr(caret);
}

std::string TextField::shown(std::string_view text) const {
    if (!password) return std::string(text);
    std::string dots;
    for (std::size_t i = utf8::length(text); i > 0; --i) dots += "●";
    return dots;
}

void TextField::refresh() {
    TextStyle style = how;
    style.area = {several ? size().width : 0, 0};
    style.breakAnywhere = several;
    lines = TextLayout(shown(text()), style);
    style.color = hintColor;
    hintLines = TextLayout(hint, style);
}

void TextField::setPlaceholder(std::string text) {
    hint = std::move(text);
    refresh();
}

void TextField::setPlaceholderColor(Color color) {
    hintColor = color;
    refresh();
}

void TextField::setStyle(const TextStyle& style) {
    how = style;
    refresh();
}

void TextField::setSize(Size size) {
    Widget::setSize(size);
    refresh();
}

void TextField::setPassword(bool on) {
    password = on;
    refresh();
}

void TextField::setLines(bool several) {
    this->several = several;
    refresh();
}

void TextField::report(Event event) {
    const auto callback = whenEdited;
    if (callback) guarded("a text handler", [&] { callback(event); });
}

void TextField::insert(const std::string& text) {
    const std::string added = cut(text, utf8::length(string));
    if (added.empty()) return refresh();
    string.insert(caret, added);
    caret += added.size();
    refresh();
    report(Event::inserted);
}

void TextField::selectAll() {
    selected = !string.empty();
    caret = string.size();
}

bool TextField::eraseSelected() {
    if (!std::exchange(selected, false)) return false;
    string.clear();
    caret = 0;
    return true;
}

void TextField::erase(bool forward) {
    if (eraseSelected()) {
        refresh();
        return report(Event::deleted);
    }
    const std::size_t from = forward ? caret : characterBefore(string, caret);
    const std::size_t to = forward ? characterAfter(string, caret) : caret;
    if (from == to) return;
    string.erase(from, to - from);
    caret = from;
    refresh();
    report(Event::deleted);
}

// ---- keyboard ----

bool TextField::isTyping() const { return Loop::current()->keyboard.receiver() == this; }

void TextField::openKeyboard() {
    if (isTyping()) return;
    Loop& loop = *Loop::current();
    loop.keyboard.attach(*this);
    TouchListener outside;
    outside.began = [this](const Touch& touch) {
        if (!hits(touch.position)) closeKeyboard();
        return false;
    };
    elsewhere = loop.dispatcher.listen(beforeEverybody, std::move(outside));
    report(Event::attached);
}

void TextField::closeKeyboard() {
    if (isTyping()) Loop::current()->keyboard.detach();
}

void TextField::detached() {
    selected = false;
    Loop::current()->dispatcher.remove(std::exchange(elsewhere, nullptr));
    if (!composed.empty()) insert(endComposing());
    report(Event::detached);
}

void TextField::offered() {
    const Dispatcher& touch = Loop::current()->dispatcher;
    if (!platform.isPhone() && !touch.isTouched() && touch.reaches(*this)) openKeyboard();
}

std::string TextField::endComposing() {
    if (!composed.empty()) Loop::current()->keyboard.expectLate(composed);
    return std::exchange(composed, "");
}

// In Korean, the key that ends a syllable can arrive before the finished syllable. So this inserts the syllable first,
// where it belongs.
void TextField::settleSyllable() {
    if (utf8::isHangul(composed)) insert(endComposing());
}

void TextField::typed(const std::string& utf8) {
    if (isAscii(utf8)) settleSyllable();
    take(utf8);
}

void TextField::paste(const std::string& utf8) {
    settleSyllable();
    take(utf8);
}

void TextField::take(std::string text) {
    composed.clear();
    if (!several) std::erase_if(text, [](char c) { return c == '\n' || c == '\r'; });
    if (!text.empty()) eraseSelected();
    insert(text);
}

void TextField::composing(const std::string& utf8) {
    if (!utf8.empty()) eraseSelected();
    const std::string before = shownComposed();
    composed = utf8;
    refresh();
    const std::string now = shownComposed();
    if (now != before) report(now.size() < before.size() ? Event::deleted : Event::inserted);
}

void TextField::pressed(Key key) {
    if (key != Key::erase) settleSyllable();
    if (!composed.empty() && key != Key::enter) return;  // the key belongs to the input method
    if (key == Key::enter && text().empty() && !Loop::current()->dispatcher.reaches(*this)) {
        closeKeyboard();
        return Loop::current()->keyboard.pressed(key);  // so that what covers the field gets it
    }
    const bool replaces = key == Key::erase || key == Key::deleteForward || key == Key::enter;
    selected = selected && replaces;
    switch (key) {
        case Key::enter:
            if (several) return typed("\n");
            closeKeyboard();
            if (const auto callback = whenEnterPressed) guarded("a text handler", callback);
            Loop::current()->keyboard.offer();  // the next letter may come in this very frame
            break;
        case Key::erase:
            erase(false);
            break;
        case Key::deleteForward:
            erase(true);
            break;
        case Key::left:
            caret = characterBefore(string, caret);
            break;
        case Key::right:
            caret = characterAfter(string, caret);
            break;
        case Key::home:
            caret = 0;
            break;
        case Key::end:
            caret = string.size();
            break;
    }
}

// ---- touch and drawing ----

bool TextField::hits(Vec2 point) const {
    if (Widget::hits(point)) return true;
    const Image* box = boxOf(*this);
    return box && box->hits(point);
}

void TextField::released(const Touch&, bool on, const std::function<void()>& tell) {
    selected = false;
    if (on) openKeyboard();
    tell();
}

void TextField::onLeave() {
    Widget::onLeave();
    closeKeyboard();
    Loop::current()->keyboard.forget(*this);  // a list may reuse the field for another entry
}

const TextLayout& TextField::shownLines() const { return lines.text().empty() ? hintLines : lines; }

Vec2 TextField::caretInText() const {
    return shownLines().caret(shown(std::string_view(text()).substr(0, caret + shownComposed().size())).size());
}

// Returns where the text begins. If a line is longer than the field, the text moves to the left until the caret shows;
// if several lines are higher than the field, it moves up.
Vec2 TextField::placeOfText() const {
    const double room = size().width, width = shownLines().size().width, end = caretInText().x;
    const double spareHeight = size().height - shownLines().size().height;
    if (several) return {0, std::max(spareHeight, -caretInText().y)};
    Vec2 at{0, spareHeight / 2};
    if (how.horizontal == TextStyle::Horizontal::Center && width <= room) at.x = (room - width) / 2;
    if (how.horizontal == TextStyle::Horizontal::Right && width <= room) at.x = room - width;
    if ((isTyping() || endInSight) && end > room - caretWidth) at.x = room - caretWidth - end;
    return at;
}

Rect TextField::caretArea() const {
    const Vec2 at = placeOfText() + caretInText();
    return toWorld().apply(Rect{at.x, at.y, caretWidth, how.size * caretHigh});
}

void TextField::draw(Renderer& renderer, const Affine& world, double opacity) {
    const Vec2 at = placeOfText(), caretAt = at + caretInText();
    renderer.pushClip(world, area());
    const Vec2 clearOfCaret{text().empty() && isTyping() ? 4 * caretWidth : 0, 0};
    if (selected) renderer.rectangle(world, {at.x, at.y, lines.size().width, lines.size().height}, selection, opacity);
    renderer.text(shownLines(), world * Affine::translation(at + clearOfCaret), tint(), opacity);
    if (isTyping() && std::fmod(Loop::current()->time(), 1.0) < 0.6) {
        renderer.rectangle(world, {caretAt.x, caretAt.y, caretWidth, how.size * caretHigh}, how.color, opacity);
    }
    renderer.popClip();
}

}  // namespace engine
