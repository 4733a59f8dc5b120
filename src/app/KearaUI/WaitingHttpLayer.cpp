#include "app/KearaUI/WaitingHttpLayer.h"

#include "app/DebugLog.h"
#include "app/ScreenLayer.h"
#include "app/public/dialogs/Alert.h"
#include "app/texts/LoginTexts.h"
#include "engine/Log.h"
#include "engine/net/Http.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {
constexpr std::int64_t z = 1313;
}

void WaitingHttpLayerModule::SendHttpRequest(const std::string& url, std::function<void(const Value&)> callfunc,
                                             std::function<void()> error_callfunc) {
    if (url.empty()) return log("HTTP request without an address");
    block();
    http.get(url, [callfunc = std::move(callfunc), error_callfunc = std::move(error_callfunc)](const HttpReply& reply) {
        debugLog("HTTP answer: {} {}, {} bytes", reply.status, reply.statusText, reply.body.size());
        WaitingHttpLayer->ended();
        if (reply.status == 200) {
            if (callfunc) callfunc(fromJson(reply.body).value_or(Value()));
        } else if (error_callfunc) {
            error_callfunc();
        }
    });
}

void WaitingHttpLayerModule::block() {
    ++WaitCount;
    if (!DisTouchLayer && Loop::current()->scene()) {
        const auto layer = make<ScreenLayer>(ScreenLayer::clear);
        onTap(*layer, [] { Alert->show(Language->loginui.WaitingHttp_Msg); });
        DisTouchLayer = layer;
        Loop::current()->scene()->addChild(layer, z);
    }
    if (DisTouchLayer) DisTouchLayer->setVisible(true);
}

void WaitingHttpLayerModule::ended() {
    if (WaitCount > 0) --WaitCount;
    if (WaitCount == 0 && DisTouchLayer) DisTouchLayer->setVisible(false);
}

void WaitingHttpLayerModule::Clean() {
    WaitCount = 0;
    if (DisTouchLayer) DisTouchLayer->removeFromParent();
}
