#pragma once

#include <optional>

#include "app/Chat/InputHelper.h"
#include "app/ScreenLayer.h"

// The world's chat, and the switch for the barrage: the lines that fly across the screen. The tab of groups is not open
// yet.
class ChatLayer : public ScreenLayer {
public:
    ChatLayer();
    void dismiss() override;

private:
    void selectTab(bool world);
    void toggleBarrage();
    void sendContentWorld();
    void talkCd();
    void updatePlaceHolder();

    std::optional<InputHelper> inputer;
    engine::Ref<engine::Node> worldNode, societyNode;
    bool isWroldLayer = true;
};
