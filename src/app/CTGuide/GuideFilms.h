#pragma once

#include <functional>

namespace engine {
class Node;
}

// How the game begins: night, a dark restaurant, and the story that lights it. `told` comes when the story has been
// read, `done` when the film has gone. Without the film both come at once.
void playOpening(engine::Node& scene, std::function<void()> told, std::function<void()> done);

// One of Japan's three films about the game. It can be closed when it has run once.
void playExplainer(int index, std::function<void()> closed = {});
