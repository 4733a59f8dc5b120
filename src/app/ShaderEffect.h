#pragma once

#include "engine/ui/Button.h"

// The grey look of what cannot be used, and its end.
namespace ShaderEffect {

void addGrayNode(engine::PictureWidget& node);
void addDarkGrayNode(engine::PictureWidget& node);
void removeGrayNode(engine::PictureWidget& node);
// A whole button with the pictures it carries. Taking the look away reaches the button alone.
void addGrayButton(engine::Button* button);
void removeGrayButton(engine::Button* button);
// The pictures below a node; `onlyChildren` leaves out what lies deeper.
void setGrayAndChild(engine::Node* node, bool onlyChildren = false);
void AddBlur(engine::PictureWidget& node, double width, double height);

}  // namespace ShaderEffect
