#pragma once

namespace engine {
class Label;
}

// Makes a text that wraps in a fixed area smaller, until all its lines fit.
void fitText(engine::Label& label, double smallest = 12);
// Makes a text of one line smaller if it is wider than `widest`.
void fitWidth(engine::Label& label, double widest);
