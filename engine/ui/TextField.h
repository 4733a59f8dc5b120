#pragma once

#include "engine/scene/Keyboard.h"
#include "engine/ui/Text.h"

namespace engine {

// A line or an area to type in. A tap opens the keyboard; Enter (in one line) or a tap elsewhere closes it. On a
// desktop the field gets the keyboard back as soon as nothing covers it, so that the player can type on after sending a
// line or reading a notice. Text set by code sends no event, not even from the field's own handler.
//
// The smallest picture around the field is its box; touching that counts as touching the field.
class TextField : public Widget, public TextReceiver {
public:
    enum class Event { attached, detached, inserted, deleted };

    TextField();
    ~TextField() override;

    void setText(std::string text);
    // Returns what has been typed, including text that is still being composed.
    std::string text() const;
    void setPlaceholder(std::string text);
    const std::string& placeholder() const { return hint; }
    void setPlaceholderColor(Color color);
    void setStyle(const TextStyle& style);  // `area` is ignored: the field's own size counts
    const TextStyle& style() const { return how; }
    void setSize(Size size) override;
    void setPassword(bool on);
    // Makes a line that is too long for the field show its end while the keyboard is closed, too.
    void keepEndInSight() { endInSight = true; }
    void setLines(bool several);  // `several`: an area whose lines break anywhere
    // The limit counts characters. It works only while setLimited() is on, which it isn't by default.
    void setLimit(int characters) { limit = characters, refresh(); }
    void setLimited(bool on) { limited = on, setText(text()); }

    void onEdit(std::function<void(Event)> callback) { whenEdited = std::move(callback); }
    // Called when Enter was pressed in a field of one line. The keyboard is closed by then.
    void onEnterKey(std::function<void()> callback) { whenEnterPressed = std::move(callback); }
    void openKeyboard();
    void closeKeyboard();
    bool isTyping() const;
    // Selects the whole text, so that typing replaces it.
    void selectAll();
    void paste(const std::string& utf8);
    // The caret's place on the screen, beside which an input method shows its candidates.
    Rect caretArea() const;

    bool hits(Vec2 point) const override;
    void typed(const std::string& utf8) override;
    void composing(const std::string& utf8) override;
    void pressed(Key key) override;
    void detached() override;
    void offered() override;

protected:
    void released(const Touch& touch, bool on, const std::function<void()>& tell) override;
    void onLeave() override;
    void draw(Renderer& renderer, const Affine& world, double opacity) override;

private:
    std::string shown(std::string_view text) const;
    // Shortens the text to what the limit allows next to `beside` other characters.
    std::string cut(std::string text, std::size_t beside) const;
    void take(std::string text);
    void insert(const std::string& text);
    std::string shownComposed() const;
    std::string endComposing();
    void settleSyllable();
    void erase(bool forward);
    bool eraseSelected();
    void refresh();
    void report(Event event);
    const TextLayout& shownLines() const;
    Vec2 caretInText() const;
    Vec2 placeOfText() const;

    TextStyle how;
    TextLayout lines, hintLines;
    std::string string, hint;
    std::string composed;  // text that an input method is composing; may exceed the limit
    Color hintColor{150, 130, 112};
    std::size_t caret = 0;  // bytes before it
    std::function<void(Event)> whenEdited;
    std::function<void()> whenEnterPressed;
    Dispatcher::ListenerRef elsewhere;
    int limit = 0;
    bool limited = false, password = false, several = false, endInSight = false;
    bool selected = false;  // the whole text
};

}  // namespace engine
