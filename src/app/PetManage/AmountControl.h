#pragma once

#include <functional>
#include <optional>

#include "app/LayoutMap.h"
#include "app/public/QuickTaps.h"
#include "engine/Geometry.h"

// Sets a salary or a price: minus and plus, which go faster while they are held, and a bubble with a suggestion.
class AmountControl {
public:
    struct Terms {
        int subject = 0;  // the pet or the dish that the amount belongs to
        int stored = 0, least = 0, most = 0;
        std::optional<int> suggested = {};
        std::function<std::optional<engine::Color>(int amount)> colorOf = {};  // nothing: that of the layout
        std::function<bool(int amount)> send =
            {};  // without keeping the player waiting; false when it may not be changed
    };

    explicit AmountControl(engine::Node& row);
    AmountControl(const AmountControl&) = delete;

    // An amount that is being entered stays, as long as it is for the same subject. One that was entered for another
    // is sent.
    void show(Terms terms);
    // As if the player had entered it.
    void set(int amount);
    // Answers whether it was shown.
    bool hideBubble();

private:
    void bind(engine::Widget& button, int direction);
    void repeat(int direction, int size);
    void step(int by);
    void stop();
    void commit();
    void display(int amount);
    void showBubble();

    engine::Label& number;
    engine::Image& bubble;
    const engine::Color usualColor;
    Terms terms;
    int shown = 0;
    engine::Widget* held = nullptr;
    FingerRest rest;  // after which the amount is sent
};
