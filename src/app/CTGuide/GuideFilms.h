#pragma once

#include <functional>

namespace engine {
class Node;
}

// Plays the opening of the game: night, a dark restaurant, and the story that lights it. Calls `told` when the story
// has been read, and `done` when the film has gone. If there is no film, both are called at once.
void playOpening(engine::Node& scene, std::function<void()> told, std::function<void()> done);

// Plays one of Japan's three films about the game. The player can close it when it has run once.
void playExplainer(int index, std::function<void()> closed = {});
