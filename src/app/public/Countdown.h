#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace engine {
class Label;
class Node;
}  // namespace engine

// Counts down to `end` on the server's clock. It reads that clock at every tick, so neither a slow frame nor a sleeping
// device makes it late. `show` is called with the seconds left, at once and whenever they change. `ended` is called
// once, after the 0 has been shown, and never before this function has returned. A node has one countdown; a later one
// replaces it.
void countDown(engine::Node& owner, std::int64_t end, std::function<void(std::int64_t left)> show,
               std::function<void()> ended = {});
// Shows the countdown in a label, as "01:02:03".
void showCountdown(engine::Label& text, std::int64_t end, std::function<void()> ended = {});
void stopCountdown(engine::Node& owner);
