#pragma once

#include <memory>
#include <vector>

#include "app/net/NetEngine.h"
#include "app/public/dialogs/ErrMessage.h"
#include "error_message.pb.h"

// The handlers of one domain's messages: they write what the server says into the state tables, and notify the screens
// by events. Each class registers itself with one constant in its own file:
//
//     const MessageHandlers::Offer offer(makes<MailCtrl>);
class MessageHandlers {
public:
    using Maker = std::unique_ptr<MessageHandlers> (*)();
    struct Offer {
        explicit Offer(Maker maker) { all().push_back(maker); }
    };
    // Filled before main() begins.
    static std::vector<Maker>& all() {
        static std::vector<Maker> makers;
        return makers;
    }

    MessageHandlers() = default;
    MessageHandlers(const MessageHandlers&) = delete;
    MessageHandlers& operator=(const MessageHandlers&) = delete;
    virtual ~MessageHandlers() { clean(); }

    virtual void init() = 0;
    // Unregisters what init() has registered.
    void clean() {
        if (NetEngine) NetEngine->unregisterCallbacks(this);
    }

protected:
    template <class Message, class Handler>
    void on(Handler handler) {
        NetEngine->registerCallback<Message>(std::move(handler), this);
    }
    // For a reply with a result code: a refusal is shown to the player, and the handler is called only on success.
    template <class Reply, class Handler>
    void onSuccess(Handler handler) {
        on<Reply>([handler = std::move(handler)](const Reply& reply) {
            if (reply.ret() != wire::SUCCESS) return ErrMessage->show(reply.ret());
            handler(reply);
        });
    }
};

template <class Handlers>
std::unique_ptr<MessageHandlers> makes() {
    return std::make_unique<Handlers>();
}
