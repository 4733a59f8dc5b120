#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/LayoutMap.h"
#include "engine/animation/Skeleton.h"

// Returns where on the screen the thing is that the tutorial points at; nothing while it is hidden. Called in every
// frame, as screens slide, rows are refilled and the map moves.
using GuideTarget = std::function<std::optional<engine::Rect>()>;

// The area that a node covers on the screen; for a node without a size, that of its pictures.
std::optional<engine::Rect> placeOf(const engine::Node* node);
GuideTarget targetOf(std::function<const engine::Node*()> find);
// Taps the widget, as a finger would.
void press(engine::Node* widget);
// Creates a hand that taps on its origin, over and over.
engine::Ref<engine::Node> makeHand();
// Points a hand at the thing, from the lower right unless the edge of the screen is too close.
void pointAt(engine::Node& hand, engine::Rect thing);
inline constexpr double handReach = 100;

// A screen that has registered with the tutorial. Null while it is closed.
template <class Screen = engine::Node>
class Registered {
public:
    void set(const LayoutMap& map, Screen& known) { root = map.root, screen = &known; }

    Screen* get() const { return root && root->isRunning() ? screen : nullptr; }
    Screen* operator->() const { return get(); }
    explicit operator bool() const { return get(); }

    engine::Node* find(std::string_view name) const { return get() ? root->descendant(name) : nullptr; }
    GuideTarget operator[](std::string name) const {
        return targetOf([this, name] { return find(name); });
    }

private:
    engine::Weak<engine::Node> root;  // of the screen's layout, which is destroyed with the screen
    Screen* screen = nullptr;
};
