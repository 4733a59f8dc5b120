#include "app/CTXunLu/RestaurantNews.h"

#include "app/CTXunLu/CTPersonCircle.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/CTXunLu/CTSearchPath.h"
#include "app/DataCenter/CTTileData.h"
#include "app/Define.h"
#include "app/MapTile/MainMapListener.h"
#include "app/events/PetEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/events/StaffEvents.h"
#include "scene.pb.h"

namespace {

void onMapCreated() {
    engine::Node& map = *CTTileData->TileMapUI;
    CTSearchCenter->init(map);
    CTTileData->CirclePerson = engine::make<CTPersonCircle>();
    map.addChild(CTTileData->CirclePerson, TileMap_Zorde::Circle);
}

}  // namespace

RestaurantNewsModule::RestaurantNewsModule() {
    events.on(QvEvent::MapCreated, onMapCreated);
    events.on(QvEvent::OpenBusiness, [] { CTSearchCenter->OpenSearchPath(); });
    events.on(QvEvent::CloseBusiness, [](bool quietly) { CTSearchCenter->CloseSearchPath(quietly); });
    events.on(QvEvent::CustomerPaid, [](const wire::CustomerReply& reply) { CTSearchPath->UpdataGukeState(reply); });
    events.on(QvEvent::PaymentRefused, [](int id) {
        CTSearchPath->sendHome(id);
        GuestData->forget(id);
    });
    events.on(QvEvent::StaffChanged, [] { CTSearchPath->UpdataHeroTeam(); });
    events.on(QvEvent::updatePetSkin, [] { CTSearchPath->setTeamPetSkin(); });
    MainMapListener->guestsAreInside = [] { return CTSearchPath->checkSonForSound(); };
}

RestaurantNewsModule::~RestaurantNewsModule() { MainMapListener->guestsAreInside = nullptr; }
