#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace engine {
class Label;
class Node;
}  // namespace engine

// Counts down to a time of the server's clock, which it reads at every tick: neither a slow frame nor a sleeping device
// makes it late. `show` hears of the seconds left at once and whenever they change; `ended` comes once, after the 0 has
// been shown, and never before this call has returned. A node has one countdown: a later one takes its place.
void countDown(engine::Node& owner, std::int64_t end, std::function<void(std::int64_t left)> show,
               std::function<void()> ended = {});
// In a text, as "01:02:03".
void showCountdown(engine::Label& text, std::int64_t end, std::function<void()> ended = {});
void stopCountdown(engine::Node& owner);
