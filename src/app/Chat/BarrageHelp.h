#pragma once

#include <vector>

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Shared.h"
#include "engine/scene/Node.h"

struct ChatMessage;

// Flies the lines of the world's chat across the screen, while the switch of the chat window is on.
class BarrageHelpModule {
public:
    BarrageHelpModule();

    void addBarrage(const ChatMessage& msg);
    void removeCache(const engine::Node& line);
    // Hide and show the lines in flight. Hidden ones fly on.
    void hideMsg() { setShown(false); }
    void showMsg() { setShown(true); }
    void setBarrageOpacity(double opacity);

private:
    void setShown(bool shown);

    std::vector<engine::Weak<engine::Node>> barrage_cache;  // the lines in flight, in their order
    double barrage_opacity = 255;
    int row = 0;  // of the last line, from 1
    Listening events;
};
inline Shared<BarrageHelpModule> BarrageHelp;
