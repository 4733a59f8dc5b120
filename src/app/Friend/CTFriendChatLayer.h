#pragma once

#include <optional>

#include "app/Chat/InputHelper.h"
#include "app/ScreenLayer.h"

// The conversation with one friend. Messages that arrive while it is open count as read.
class CTFriendChatLayer : public ScreenLayer {
public:
    explicit CTFriendChatLayer(int friend_id);

private:
    void sendContentMessage();

    const int friend_id;
    std::optional<InputHelper> inputer;
};
