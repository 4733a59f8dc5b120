#pragma once

#include <functional>
#include <string>

#include "app/LayoutMap.h"

namespace engine {
class TextField;
}

// With a real keyboard one can type as soon as the field is there.
void focusOnDesktop(engine::TextField& field);

// The dialogs where a player types a name into TextField_name: no longer than a name may be. On a phone the panel makes
// room for the keyboard; on a desktop the field has the focus from the start, and Enter stands for Button_exchange.
void initNameField(const LayoutMap& dialog, std::function<void()> confirm);

// By the dice in the field's box: a name drawn from three lists of syllables. One can go on typing at once.
void rollName(engine::TextField& field);
