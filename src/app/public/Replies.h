#pragma once

#include "app/ScreenLayer.h"
#include "app/net/NetEngine.h"
#include "app/public/dialogs/ErrMessage.h"
#include "error_message.pb.h"

// Lets a screen listen to a reply while the screen is in the running scene, so that it can close, redraw or celebrate.
// The domain's handler gets the reply first: it writes the state, and tells the player if the request was refused.

template <class Reply, class Handler>
void onReply(engine::Node& screen, Handler handler) {
    // A new owner for each call, so that a screen can listen several times, as with events.
    const auto owner = std::make_shared<char>();
    whileRunning(
        screen,
        [owner, handler] { NetEngine->registerCallback<Reply>(handler, owner.get(), NetEngineModule::screens); },
        [owner] { NetEngine->unregisterCallback<Reply>(owner.get()); });
}

// Like onReply(), but only for replies that grant the request. The handler may take the reply, or no argument.
template <class Reply, class Handler>
void onSuccess(engine::Node& screen, Handler handler) {
    onReply<Reply>(screen, [handler = std::move(handler)](const Reply& reply) {
        if (reply.ret() != wire::SUCCESS) {
            if (!NetEngine->hasHandler<Reply>()) ErrMessage->show(reply.ret());
        } else if constexpr (std::is_invocable_v<const Handler&>) {
            handler();
        } else {
            handler(reply);
        }
    });
}
