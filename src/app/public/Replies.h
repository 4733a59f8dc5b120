#pragma once

#include "app/ScreenLayer.h"
#include "app/net/NetEngine.h"
#include "app/public/dialogs/ErrMessage.h"
#include "error_message.pb.h"

// A screen may hear of a message while it stands in the running scene, to close, redraw or celebrate. The domain's
// handler has had it by then: that one writes the state, and tells the player of a refusal.

template <class Reply, class Handler>
void onReply(engine::Node& screen, Handler handler) {
    const auto owner = std::make_shared<char>();  // each counts, as with events
    whileRunning(
        screen,
        [owner, handler] { NetEngine->registerCallback<Reply>(handler, owner.get(), NetEngineModule::screens); },
        [owner] { NetEngine->unregisterCallback<Reply>(owner.get()); });
}

// Only of replies that say the request was granted. The handler may take the reply or leave it.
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
