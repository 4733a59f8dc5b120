#pragma once

#include "app/net/NetEngine.h"
#include "app/public/dialogs/ErrMessage.h"
#include "error_message.pb.h"

// The handlers of one domain's messages: they write what the server says into the state tables and tell the screens by
// events.
class MessageHandlers {
public:
    MessageHandlers() = default;
    MessageHandlers(const MessageHandlers&) = delete;
    MessageHandlers& operator=(const MessageHandlers&) = delete;
    virtual ~MessageHandlers() { clean(); }

    virtual void init() = 0;
    // Takes back what init has registered.
    void clean() {
        if (NetEngine) NetEngine->unregisterCallbacks(this);
    }

protected:
    template <class Message, class Handler>
    void on(Handler handler) {
        NetEngine->registerCallback<Message>(std::move(handler), this);
    }
    // Of a reply with a result code: the player is told of a refusal, the handler hears of the rest.
    template <class Reply, class Handler>
    void onSuccess(Handler handler) {
        on<Reply>([handler = std::move(handler)](const Reply& reply) {
            if (reply.ret() != wire::SUCCESS) return ErrMessage->show(reply.ret());
            handler(reply);
        });
    }
};
