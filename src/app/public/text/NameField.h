#pragma once

#include <functional>
#include <string>

#include "app/LayoutMap.h"

namespace engine {
class TextField;
}

// On a desktop, focuses the field as soon as it appears, so that the player can type at once.
void focusOnDesktop(engine::TextField& field);

// Prepares a dialog where the player types a name into TextField_name, and limits the name's length. On a phone, the
// panel makes room for the keyboard. On a desktop, the field has the focus from the start, and Enter does what
// Button_exchange does.
void initNameField(const LayoutMap& dialog, std::function<void()> confirm);

// Enters a random name, put together from three lists of words. For the dice in the field's box. On a desktop, the
// player can go on typing at once.
void rollName(engine::TextField& field);
