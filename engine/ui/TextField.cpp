#include "engine/ui/TextField.h"

#include <cmath>

#include "engine/Strings.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Guard.h"
#include "engine/scene/Loop.h"

namespace engine {

namespace {
constexpr int beforeEverybody = -10000;
constexpr double caretWidth = 2.5;
constexpr Color selection{255, 205, 120};

std::size_t characterBefore(std::string_view text, std::size_t at) {
    do {
        if (at > 0) --at;
    } while (at > 0 && (text[at] & 0xC0) == 0x80);
    return at;
}
std::size_t characterAfter(std::string_view text, std::size_t at) {
    do {
        if (at < text.size()) ++at;
    } while (at < text.size() && (text[at] & 0xC0) == 0x80);
    return at;
}
}  // namespace

TextField::TextField() {
    setAnchor({0.5, 0.5});
    setTouchEnabled(true);
    how.vertical = TextStyle::Vertical::Center;
}

TextField::~TextField() {
    if (Loop* loop = Loop::current()) loop->keyboard.forget(*this);
}

// ---- text ----

std::string TextField::cut(std::string text) const {
    if (!limited || limit <= 0) return text;
    return std::string(utf8::part(text, 0, limit));
}

void TextField::setText(std::string text) {
    composed.clear();
    selected = false;
    string = cut(std::move(text));
    caret = string.size();
    refresh();
}

std::string TextField::text() const {
    return composed.empty() ? string : cut(string.substr(0, caret) + composed + string.substr(caret));
}

std::string TextField::shown(std::string_view text) const {
    if (!password) return std::string(text);
    std::string dots;
    for (std::size_t i = utf8::length(text); i > 0; --i) dots += "●";
    return dots;
}

void TextField::refresh() {
    TextStyle style = how;
    style.area = several ? size() : Size{};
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
    how.vertical = several ? TextStyle::Vertical::Top : TextStyle::Vertical::Center;
    refresh();
}

void TextField::report(Event event) {
    const auto callback = whenEdited;
    if (callback) guarded("a text handler", [&] { callback(event); });
}

void TextField::insert(const std::string& text) {
    const std::string next = cut(string.substr(0, caret) + text + string.substr(caret));
    if (next == string) return refresh();
    string = next;
    caret = std::min(caret + text.size(), string.size());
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
    if (!composed.empty()) {
        const std::string text = std::exchange(composed, "");
        insert(text);
    }
    report(Event::detached);
}

void TextField::typed(const std::string& utf8) {
    composed.clear();
    std::string text = utf8;
    if (!several) std::erase_if(text, [](char c) { return c == '\n' || c == '\r'; });
    if (!text.empty()) eraseSelected();
    insert(text);
}

void TextField::composing(const std::string& utf8) {
    const bool shorter = utf8.size() < composed.size();
    if (utf8 == composed) return;
    eraseSelected();
    composed = utf8;
    refresh();
    report(shorter ? Event::deleted : Event::inserted);
}

void TextField::pressed(Key key) {
    const bool replaces = key == Key::erase || key == Key::deleteForward || key == Key::enter;
    selected = selected && replaces;
    switch (key) {
        case Key::enter:
            if (several) return typed("\n");
            closeKeyboard();
            if (const auto callback = whenEnterPressed) guarded("a text handler", callback);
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

void TextField::released(const Touch&, bool on, const std::function<void()>& tell) {
    selected = false;
    if (on) openKeyboard();
    tell();
}

void TextField::onLeave() {
    Widget::onLeave();
    closeKeyboard();
}

void TextField::draw(Renderer& renderer, const Affine& world, double opacity) {
    const TextLayout& layout = text().empty() ? hintLines : lines;
    const std::size_t before =
        shown(std::string_view(text()).substr(0, std::min(text().size(), caret + composed.size()))).size();
    const Vec2 caretAt = lines.caret(before);
    Vec2 at;
    if (!several) {
        // A line longer than the field shows the end that is being typed.
        const double room = size().width, width = layout.size().width;
        at.y = (size().height - layout.size().height) / 2;
        if (how.horizontal == TextStyle::Horizontal::Center && width <= room) at.x = (room - width) / 2;
        if (how.horizontal == TextStyle::Horizontal::Right && width <= room) at.x = room - width;
        if (isTyping() && caretAt.x > room - caretWidth) at.x = room - caretWidth - caretAt.x;
    }
    renderer.pushClip(world, area());
    const Vec2 clearOfCaret{text().empty() && isTyping() ? 4 * caretWidth : 0, 0};
    if (selected) renderer.rectangle(world, {at.x, at.y, lines.size().width, lines.size().height}, selection, opacity);
    renderer.text(layout, world * Affine::translation(at + clearOfCaret), tint(), opacity);
    if (isTyping() && std::fmod(Loop::current()->time(), 1.0) < 0.6) {
        renderer.rectangle(world, {at.x + caretAt.x, at.y + caretAt.y, caretWidth, how.size * 1.1}, how.color, opacity);
    }
    renderer.popClip();
}

}  // namespace engine
