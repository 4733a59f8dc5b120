#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/LayoutMap.h"
#include "engine/animation/Skeleton.h"

// Where on the screen the thing is that the tutorial means; nothing while it doesn't show. It is asked in every frame:
// screens slide, rows are filled anew, the map moves.
using GuideTarget = std::function<std::optional<engine::Rect>()>;

// What a node covers; for one without a size, what its pictures do.
std::optional<engine::Rect> placeOf(const engine::Node* node);
GuideTarget targetOf(std::function<const engine::Node*()> find);
// Does what a finger on the widget does.
void press(engine::Node* widget);
// Taps on its origin, over and over.
engine::Ref<engine::Node> makeHand();
// It comes from the lower right, except at those edges of the screen.
void pointAt(engine::Node& hand, engine::Rect thing);
inline constexpr double handReach = 100;

// A screen that has made itself known. It counts only while it is open.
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
    engine::Weak<engine::Node> root;  // of its layout, which lives in it
    Screen* screen = nullptr;
};
