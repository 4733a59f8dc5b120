#include "app/CTXunLu/RestaurantNews.h"

#include "app/CTXunLu/CTPersonCircle.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/CTXunLu/CTSearchPath.h"
#include "app/CTXunLu/GuestReports.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/Define.h"
#include "app/MapTile/MainMapListener.h"
#include "app/events/PetEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/events/StaffEvents.h"
#include "error_message.pb.h"
#include "scene.pb.h"

namespace {

void onMapCreated() {
    engine::Node& map = *CTTileData->TileMapUI;
    CTSearchCenter->init(map);
    CTTileData->CirclePerson = engine::make<CTPersonCircle>();
    map.addChild(CTTileData->CirclePerson, TileMap_Zorde::Circle);
}

void onCustomers(const wire::SUpdateCustomer& msg) {
    bool listChanged = false;
    for (const wire::CustomerReply& reply : msg.customer_datas()) {
        const bool accepted = reply.ret() == wire::SUCCESS || reply.ret() == wire::NPC_STATE_ERROR;
        if (reply.state() == customers::gone) {
            GuestData->forget(reply.id());
        } else if (accepted) {
            listChanged |= GuestData->addSale(reply.id(), reply.add_gold());
            CTSearchPath->UpdataGukeState(reply);
        } else {
            CTSearchPath->sendHome(reply.id());
        }
        listChanged |= PetManagerData->UpdataTip == ManageTab::customers;
    }
    if (listChanged) QvEventCenter->DispichEvent(QvEvent::updatePetManageScrollView);
}

}  // namespace

RestaurantNewsModule::RestaurantNewsModule() {
    events.on(QvEvent::MapCreated, onMapCreated);
    events.on(QvEvent::OpenBusiness, [] { CTSearchCenter->OpenSearchPath(); });
    events.on(QvEvent::CloseBusiness, [](bool quietly) { CTSearchCenter->CloseSearchPath(quietly); });
    events.on(QvEvent::CustomersAnswered, onCustomers);
    events.on(QvEvent::StaffChanged, [] { CTSearchPath->UpdataHeroTeam(); });
    events.on(QvEvent::updatePetSkin, [] { CTSearchPath->setTeamPetSkin(); });
    MainMapListener->guestsAreInside = [] { return CTSearchPath->checkSonForSound(); };
}

RestaurantNewsModule::~RestaurantNewsModule() { MainMapListener->guestsAreInside = nullptr; }
