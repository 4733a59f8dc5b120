#pragma once

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Shared.h"
#include "engine/scene/Node.h"

struct ChatMessage;

// Flies what players say to the world through a lane at the top of the screen, while the switch of the chat window is
// on.
class BarrageHelpModule {
public:
    BarrageHelpModule();

    void addBarrage(const ChatMessage& msg);
    // Of the lines in flight, which fly on unseen.
    void hideMsg() { setShown(false); }
    void showMsg() { setShown(true); }
    void setBarrageOpacity(double opacity);

private:
    void openLane(engine::Node& scene);
    void setShown(bool shown);

    engine::Weak<engine::Node> lane;  // there while lines fly
    double barrage_opacity = 255;
    Listening events;
};
inline Shared<BarrageHelpModule> BarrageHelp;
