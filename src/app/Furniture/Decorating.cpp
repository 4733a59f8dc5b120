// One session of editing the restaurant, from the main screen and back. It keeps the furniture shop and the arrange
// screen in the scene, and shows one of them at a time.
#include "app/CTAdorn/CTDressUpLayer.h"
#include "app/DataCenter/FriendData.h"
#include "app/Furniture/FurnitureLayer.h"
#include "app/Ways.h"
#include "app/events/FurnitureEvents.h"
#include "app/public/QvSound.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

class Decorating : public Node {
public:
    static constexpr const char* ownName = "Decorating";

    Decorating(int furniture_id, int tab) : shop(make<FurnitureLayer>(furniture_id, tab)) {
        setName(ownName);
        addChild(shop, 1);
        listenTo(*this, QvEvent::OpenDressUpLayerForFurniture, [this] { showArranging(); });
        listenTo(*this, QvEvent::OpenFurnitureForDressUpLayer, [this] { shop->exitPreViewState(); });
        listenTo(*this, QvEvent::hidePreViewLayer, [this] { showShop(); });
        listenTo(*this, QvEvent::closeFurnitureLayer, [this] {
            removeFromParent();
            QvEventCenter->DispichEvent(QvEvent::makeWayForEditing, false);
            QvSound->PlayBgmForMain();
        });
    }

    // The shop stays in the scene, hidden, as it saves for both screens.
    void showArranging() {
        shop->stepAside();
        if (!arranging) addChild(arranging = make<CTDressUpLayer>(), 0);
        arranging->setVisible(true);
        QvEventCenter->DispichEvent(QvEvent::UpdataDressUpLayer);  // the cart has changed in the shop
    }
    void showShop() { arranging && arranging->isVisible() ? arranging->TouchOpenZxLayer() : shop->exitPreViewState(); }

private:
    Ref<FurnitureLayer> shop;
    Ref<CTDressUpLayer> arranging;
};

// Returns the current session, or starts one. Null in a friend's restaurant.
Decorating* decorate(int furniture_id, int tab) {
    Node* scene = Loop::current()->scene();
    if (!scene || FriendData->isVisiting()) return nullptr;
    if (!scene->child(Decorating::ownName)) {
        scene->addChild(make<Decorating>(furniture_id, tab));
        QvEventCenter->DispichEvent(QvEvent::makeWayForEditing, true);
    }
    return dynamic_cast<Decorating*>(scene->child(Decorating::ownName));
}

const Offer toArranging(Ways::arranging, [](int furniture_id) {
    if (Decorating* editing = decorate(furniture_id, 0)) editing->showArranging();
});
const Offer toShop(Ways::furnitureShop, [](int furniture_id, int tab) {
    if (Decorating* editing = decorate(furniture_id, tab)) editing->showShop();
});

}  // namespace
