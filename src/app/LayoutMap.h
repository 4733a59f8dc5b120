#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/ui/Layout.h"

namespace engine {
class Button;
class CheckBox;
class DigitLabel;
class Image;
class Label;
class LoadingBar;
class Panel;
class ScrollView;
class Slider;
class TextField;
class Widget;
}  // namespace engine

// A built layout: its root, and every named widget in it. If several widgets have the same name, the map finds the one
// nearest to the root.
class LayoutMap {
public:
    LayoutMap() = default;
    explicit LayoutMap(engine::Layouts::Built built) : root(built.root), animation(built.animation) {}
    explicit LayoutMap(const engine::Ref<engine::Node>& root) : root(root) {}

    engine::Ref<engine::Node> root;
    engine::Ref<engine::Timeline> animation;

    explicit operator bool() const { return static_cast<bool>(root); }

    // Returns null if the layout has no such widget.
    engine::Node* find(std::string_view name) const;
    // For widgets that the layout must have. Throws an error with the name if the widget is missing or of another kind.
    engine::Node& operator[](std::string_view name) const;
    template <class Kind>
    Kind& get(std::string_view name) const {
        if (auto* widget = dynamic_cast<Kind*>(&(*this)[name])) return *widget;
        wrongKind(name);
    }
    engine::Widget& widget(std::string_view name) const;
    engine::Label& text(std::string_view name) const;
    engine::Image& image(std::string_view name) const;
    engine::Button& button(std::string_view name) const;
    engine::ScrollView& scroll(std::string_view name) const;

    // Makes find() return this node for the name.
    void bind(std::string name, engine::Node& node);

private:
    [[noreturn]] void wrongKind(std::string_view name) const;

    std::map<std::string, engine::Weak<engine::Node>, std::less<>> bound;
};

// Returns the name of one of several widgets: "Image_star" and 2 give "Image_star2".
inline std::string numbered(std::string_view name, int number) { return std::string(name) + std::to_string(number); }
