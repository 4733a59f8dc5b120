#pragma once

namespace engine {
class Label;
}

// Makes a text that wraps in a fixed area smaller, until all its lines fit.
void fitText(engine::Label& label, double smallest = 12);
// Draws a text of one line smaller when it is wider than this.
void fitWidth(engine::Label& label, double widest);
