#pragma once

#include "engine/ui/Button.h"

// Greys out what can't be used, and takes the grey away again.
namespace ShaderEffect {

void addGrayNode(engine::PictureWidget& node);
void addDarkGrayNode(engine::PictureWidget& node);
void removeGrayNode(engine::PictureWidget& node);
// Greys a button with the pictures on it. Taking the grey away affects only the button itself.
void addGrayButton(engine::Button* button);
void removeGrayButton(engine::Button* button);
// Greys the pictures inside a node; with `onlyChildren` only those directly in it.
void setGrayAndChild(engine::Node* node, bool onlyChildren = false);
void AddBlur(engine::PictureWidget& node, double width, double height);

}  // namespace ShaderEffect
