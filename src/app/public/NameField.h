#pragma once

#include <string>

namespace engine {
class Node;
class TextField;
}  // namespace engine

// Where a player types a name: no longer than a name may be, and the panel makes room for the keyboard.
void initNameField(engine::TextField& field, engine::Node& panel);

// Drawn from three lists of syllables.
std::string randomName();
