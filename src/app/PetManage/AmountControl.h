#pragma once

#include <functional>
#include <optional>

#include "app/LayoutMap.h"
#include "engine/Geometry.h"

// Lets the player set a salary or a price with minus and plus, which count faster while they are held, or by tapping a
// bubble with a suggestion.
class AmountControl {
public:
    struct Terms {
        int subject = 0;  // the pet or the dish that the amount belongs to
        int stored = 0, least = 0, most = 0;
        bool isUnderWay = false;  // an amount is being sent, so `stored` is out of date
        std::optional<int> suggested = {};
        std::function<std::optional<engine::Color>(int amount)> colorOf = {};  // nothing means the layout's colour
        std::function<bool(int amount)> send =
            {};  // must not block the screen; returns false if the amount may not be changed
    };

    explicit AmountControl(engine::Node& row);
    AmountControl(const AmountControl&) = delete;

    // Shows the amount of a pet or a dish. An amount that is being entered or sent stays, as long as the subject is the
    // same.
    void show(Terms terms);
    // Sets the amount as if the player had entered it.
    void set(int amount);
    // Returns whether the bubble was visible.
    bool hideBubble();

private:
    void bind(engine::Widget& button, int direction);
    void repeat(int direction, int size);
    void step(int by);
    void lift(bool taken);
    void stop();
    void commit();
    void display(int amount);
    void showBubble();

    engine::Label& number;
    engine::Image& bubble;
    const engine::Color usualColor;
    Terms terms;
    int shown = 0, shownBefore = 0;  // `shownBefore`: when the finger came down
    engine::Widget* held = nullptr;
    bool repeats = false;
};
