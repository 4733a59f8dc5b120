#include "app/PetManage/AmountControl.h"

#include <algorithm>
#include <utility>

#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double holdTime = 1, repeatTime = 0.1;
constexpr double bubbleTime = 6;  // seconds after the last touch of the amount

}  // namespace

AmountControl::AmountControl(Node& row)
    : number(QVutil->createMap(row).text("Text_pricenum")),
      bubble(QVutil->createMap(row).image("Image_suggest")),
      usualColor(number.style().color) {
    const LayoutMap map = QVutil->createMap(row);
    bind(map.widget("Button_minus"), -1);
    bind(map.widget("Button_plus"), 1);
    onTap(map["Image_pricebg"], [this] { showBubble(); });
    onTap(bubble, [this] {
        hideBubble();
        set(std::clamp(terms.suggested.value_or(shown), terms.least, terms.most));
    });
}

void AmountControl::show(Terms next) {
    const bool same = next.subject == terms.subject;
    if (same && next.isUnderWay) next.stored = terms.stored;
    terms = std::move(next);
    if (!same) hideBubble();
    if (!same || (held && !held->isHeld())) stop();
    QVutil->createMap(bubble).text("Text_suggestnum_M").setText(std::to_string(terms.suggested.value_or(0)));
    display(held ? shown : terms.stored);
}

void AmountControl::set(int amount) {
    stop();
    display(amount);
    commit();
}

// ---- minus and plus ----

void AmountControl::bind(Widget& button, int direction) {
    button.countEachTap();
    button.onTouch([this, direction](const TouchEvent& event) {
        if (event.name == TouchEvent::moved) return;
        if (event.name != TouchEvent::began) {
            if (held == &event.target) lift(event.name == TouchEvent::cancelled);
            return;
        }
        stop();
        held = &event.target;
        shownBefore = shown;
        step(direction);
        number.run(sequence(delay(holdTime), call([this, direction] { repeat(direction, 1); })));
    });
}

// Ends a press. If the finger has gone on to swipe the list, its first step is undone.
void AmountControl::lift(bool taken) {
    if (taken && !repeats) display(shownBefore);
    stop();
    commit();
}

void AmountControl::repeat(int direction, int size) {
    repeats = true;
    held->keepFinger();
    step(direction * size);
    number.run(sequence(delay(repeatTime), call([=, this] { repeat(direction, size + 1); })));
}

void AmountControl::step(int by) {
    showBubble();
    display(std::clamp(shown + by, terms.least, terms.most));
}

void AmountControl::stop() {
    held = nullptr;
    repeats = false;
    number.stopAllActions();
}

void AmountControl::commit() {
    if (shown == terms.stored || !terms.send) return;
    if (terms.send(shown))
        terms.stored = shown;
    else
        display(terms.stored);
}

// ---- what shows ----

void AmountControl::display(int amount) {
    shown = amount;
    number.setText(std::to_string(amount));
    number.setColor((terms.colorOf ? terms.colorOf(amount) : std::nullopt).value_or(usualColor));
}

// The bubble is beside the amount: above or below, it would catch taps that are meant for the next row.
void AmountControl::showBubble() {
    if (!terms.suggested) return;
    bubble.stopAllActions();
    bubble.setVisible(true);
    bubble.run(sequence(delay(bubbleTime), hide()));
}

bool AmountControl::hideBubble() {
    const bool wasShown = bubble.isVisible();
    bubble.setVisible(false);
    return wasShown;
}
