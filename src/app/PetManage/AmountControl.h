#pragma once

#include <functional>
#include <optional>

#include "app/LayoutMap.h"
#include "engine/Geometry.h"

// Sets a salary or a price: minus and plus, which go faster while they are held, and a bubble with a suggestion.
class AmountControl {
public:
    struct Terms {
        int subject = 0;  // the pet or the dish that the amount belongs to
        int stored = 0, least = 0, most = 0;
        bool isUnderWay = false;  // an amount that was sent: what is stored is older
        std::optional<int> suggested = {};
        std::function<std::optional<engine::Color>(int amount)> colorOf = {};  // nothing: that of the layout
        std::function<bool(int amount)> send =
            {};  // without keeping the player waiting; false when it may not be changed
    };

    explicit AmountControl(engine::Node& row);
    AmountControl(const AmountControl&) = delete;

    // An amount that is being entered or under way stays, as long as it is for the same subject.
    void show(Terms terms);
    // As if the player had entered it.
    void set(int amount);
    // Answers whether it was shown.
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
    int shown = 0, shownBefore = 0;  // the finger came down
    engine::Widget* held = nullptr;
    bool repeats = false;
};
