#pragma once

#include <memory>
#include <optional>

#include "app/Chat/InputHelper.h"
#include "app/ScreenLayer.h"
#include "app/Spare/DyGuildWar.h"

// A drawer at the left edge during a guild war: its reports on one tab, the guild's chat on the other. It begins
// hidden.
class GuildBattleChatLayer : public ScreenLayer {
public:
    explicit GuildBattleChatLayer(std::shared_ptr<DyGuildWar> war);

    void showIn();
    void hideOut();

private:
    void updateUI(bool chatting);
    void sendChatMsg();

    std::optional<InputHelper> inputer;
    engine::Ref<engine::Node> reports, chat;
};
