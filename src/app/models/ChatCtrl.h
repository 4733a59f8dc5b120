#pragma once

#include "app/models/MessageHandlers.h"

// Chat lines and bans.
class ChatCtrl : public MessageHandlers {
public:
    void init() override;
    // Has the server forget what was said with a friend; the client does so when it has.
    static void removeFriendChat(int friend_id);
};
