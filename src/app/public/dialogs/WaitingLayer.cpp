#include "app/public/dialogs/WaitingLayer.h"

#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/MyApp.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/events/RestaurantEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/ScreenShape.h"
#include "engine/Random.h"
#include "engine/animation/Armature.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

constexpr std::int64_t z = 1314;
constexpr double windowWidth = 680;
constexpr double unseen = 2;             // seconds that a wait may last before a sign shows
constexpr int soonest = 6, latest = 14;  // seconds until a way out is offered

}  // namespace

class WaitingLayerUI : public ScreenLayer {
public:
    using Type = WaitingLayerModule::Type;
    using Callback = std::function<void()>;

    WaitingLayerUI(Type type, Callback callback) : ScreenLayer(clear) {
        load("GonggongUI/Node_connect");
        uimap.root->setPosition(size().width / 2, size().height / 2);
        uimap.root->setScale(windowGrowth(size(), windowWidth));
        onTap(uimap["Button_reconnect"], [] { MyApp->restart(); });
        onTap(uimap["Button_relogin_01"], [] { MyApp->restart(); });
        onTap(uimap["Button_relogin"], [this] {
            if (const Callback reconnect = this->callback) reconnect();
        });
        become(type, std::move(callback));
    }

    void become(Type now, Callback whenReconnecting) {
        type = now;
        callback = std::move(whenReconnecting);
        const bool waits = type == WaitingLayerModule::TYPE_CONNECT_ING;
        uimap.get<Armature>("ArmatureNode_connect").play(waits ? "loading1" : "loading2", Armature::Run::Looping);
        for (const char* sign : {"Image_glow", "ArmatureNode_connect", "Image_cook", "Text_wait"})
            uimap[sign].setVisible(waits);
        uimap["Node_trouble"].setVisible(!waits);
        const bool slow = type == WaitingLayerModule::TYPE_SLOW, final = type == WaitingLayerModule::TYPE_RELOGIN;
        for (const char* sign : {"Text_cut_title", "Image_cut", "Text_cut"}) uimap[sign].setVisible(!slow);
        for (const char* sign : {"Text_slow_title", "Image_slow", "Text_slow"}) uimap[sign].setVisible(slow);
        for (const char* choice : {"Text_retry", "Button_reconnect", "Button_relogin"})
            uimap[choice].setVisible(!waits && !final);
        for (const char* end : {"Text_relogin", "Button_relogin_01"}) uimap[end].setVisible(final);
    }

    void appear(bool noDelay) {
        stopAllActions();
        setVisible(true);
        if (type != WaitingLayerModule::TYPE_CONNECT_ING || !NetEngine->isNetConnected()) return;
        if (!noDelay) showContentLater();
        offerWayOutLater();
    }
    void disappear() {
        stopAllActions();
        setVisible(false);
    }

    bool asksPlayer() const {
        return isVisible() && uimap.root->isVisible() && type != WaitingLayerModule::TYPE_CONNECT_ING;
    }
    bool isFinal() const { return type == WaitingLayerModule::TYPE_RELOGIN; }

private:
    void showContentLater() {
        Node& content = *uimap.root;
        content.stopAllActions();
        content.setVisible(false);
        content.run(sequence(delay(unseen), engine::show()));
    }

    void offerWayOutLater() {
        run(sequence(delay(static_cast<double>(randomBetween(soonest, latest))), call([this] {
                         // While the connection is being renewed there is nothing better to do than to wait.
                         if (!NetEngine->isNetConnected()) return offerWayOutLater();
                         become(WaitingLayerModule::TYPE_SLOW, [this] { reconnect(); });
                     })));
    }

    void reconnect() {
        become(WaitingLayerModule::TYPE_CONNECT_ING, {});
        appear(true);
        NetEngine->reconnect();
    }

    Type type;
    Callback callback;
};

void WaitingLayerModule::followConnection() {
    NetEngine->onWait = [](NetEngineModule::Wait wait) {
        using enum NetEngineModule::Wait;
        if (!WaitingLayer) return;
        WaitingLayer->showOffline(wait == offline);
        switch (wait) {
            case none:
            case offline:
                return WaitingLayer->hide();
            case reply:
                return WaitingLayer->show(TYPE_CONNECT_ING);
            case stuck:
                return WaitingLayer->show(TYPE_RECONNECT_RELOGIN, [] { NetEngine->reconnect(); });
            case lost:
                return WaitingLayer->show(TYPE_RELOGIN);
        }
    };
}

void WaitingLayerModule::showOffline(bool shown) {
    if (offline) offline->removeFromParent();
    if (!shown || !Loop::current()->scene()) return;
    const Ref<Node> sign = QVutil->createSceneNode("GonggongUI/Node_offline").root;
    offline = sign;
    Loop::current()->scene()->addChild(sign, z);
}

WaitingLayerUI* WaitingLayerModule::overlay() const {
    if (layer) return layer.get();
    return WaitingLayer ? WaitingLayer->layer.get() : nullptr;
}

WaitingLayerUI* WaitingLayerModule::make(Type type, std::function<void()> callback) {
    const auto made = engine::make<WaitingLayerUI>(type, std::move(callback));
    layer = made;
    Loop::current()->scene()->addChild(made, z);
    return made.get();
}

void WaitingLayerModule::initLayer() {
    if (overlay() || !Loop::current()->scene()) return;
    make(TYPE_CONNECT_ING, {})->disappear();
}

void WaitingLayerModule::show(Type type, std::function<void()> callback, bool noDelay) {
    WaitingLayerUI* shown = overlay();
    if (!shown && !Loop::current()->scene()) return;
    if (!shown)
        shown = make(type, std::move(callback));
    else if (shown->isFinal())
        type = TYPE_RELOGIN;
    else
        shown->become(type, std::move(callback));
    shown->appear(noDelay);

    const auto& player = RoleData->player_info;
    if (type == TYPE_RELOGIN) QvEventCenter->DispichEvent(QvEvent::CloseBusiness, true);
    // Before the tutorial has begun touches may be off, and the buttons need them.
    if (type != TYPE_CONNECT_ING && player.guide < 1) Loop::current()->dispatcher.setEnabled(true);
}

void WaitingLayerModule::hide() {
    Dispatcher& dispatcher = Loop::current()->dispatcher;
    dispatcher.clicks.answerShown(dispatcher.nextPicture());
    if (WaitingLayerUI* shown = overlay()) shown->disappear();
}

void WaitingLayerModule::RemoveLayer() {
    if (WaitingLayerUI* shown = overlay()) shown->removeFromParent();
}

bool WaitingLayerModule::getVisible() const {
    return !edition().lineQuestionComesFirst || !layer || !layer->asksPlayer();
}
