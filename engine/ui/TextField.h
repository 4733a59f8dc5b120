#pragma once

#include "engine/scene/Keyboard.h"
#include "engine/ui/Text.h"

namespace engine {

// A line or an area to type in. A tap opens the keyboard; Enter (in one line) or a tap elsewhere closes it. A real one
// comes back once nothing lies in front of the field: one types on after a line was sent, or a notice was read.
// Text set by code sends no event, also inside the field's own handler.
//
// The smallest picture round the field is its box, and feels a finger as the field does.
class TextField : public Widget, public TextReceiver {
public:
    enum class Event { attached, detached, inserted, deleted };

    TextField();
    ~TextField() override;

    void setText(std::string text);
    // What is typed so far, text still being composed included.
    std::string text() const;
    void setPlaceholder(std::string text);
    const std::string& placeholder() const { return hint; }
    void setPlaceholderColor(Color color);
    void setStyle(const TextStyle& style);  // its area is the field's own
    const TextStyle& style() const { return how; }
    void setSize(Size size) override;
    void setPassword(bool on);
    void setLines(bool several);  // an area whose lines break anywhere
    // The limit counts characters. It is kept apart from its switch, which is off by default.
    void setLimit(int characters) { limit = characters, refresh(); }
    void setLimited(bool on) { limited = on, setText(text()); }

    void onEdit(std::function<void(Event)> callback) { whenEdited = std::move(callback); }
    // Enter was pressed in a field of one line; the keyboard is closed by then.
    void onEnterKey(std::function<void()> callback) { whenEnterPressed = std::move(callback); }
    void openKeyboard();
    void closeKeyboard();
    bool isTyping() const;
    // The next key replaces the text.
    void selectAll();
    void paste(const std::string& utf8);
    // On the screen: an input method shows its candidates beside it.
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
    // As much as there is room for, beside so many characters.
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
    Vec2 caretInText() const;
    Vec2 placeOfText() const;

    TextStyle how;
    TextLayout lines, hintLines;
    std::string string, hint;
    std::string composed;  // what an input method is putting together, however little room there is
    Color hintColor{150, 130, 112};
    std::size_t caret = 0;  // bytes before it
    std::function<void(Event)> whenEdited;
    std::function<void()> whenEnterPressed;
    Dispatcher::ListenerRef elsewhere;
    int limit = 0;
    bool limited = false, password = false, several = false;
    bool selected = false;  // the whole text
};

}  // namespace engine
