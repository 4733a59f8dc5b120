#include "app/CTXunLu/RestaurantNews.h"

#include "app/CTXunLu/CTSearchCenter.h"
#include "app/CTXunLu/CTSearchPath.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/MapTile/MainMapListener.h"
#include "app/events/RestaurantEvents.h"
#include "app/events/StaffEvents.h"
#include "error_message.pb.h"
#include "scene.pb.h"

namespace {

constexpr int hasPaid = 1;  // state of a customer; else he has left

// He has eaten, and must not stand at the desk for ever.
void sendAway(const wire::CustomerReply& reply) {
    wire::CustomerReply leaving;
    leaving.set_id(reply.id());
    leaving.set_group_id(reply.group_id());
    leaving.set_state(reply.state());
    CTSearchPath->UpdataGukeState(leaving);
}

void onCustomers(const wire::SUpdateCustomer& msg) {
    bool listChanged = false;
    for (const wire::CustomerReply& reply : msg.customer_datas()) {
        const bool accepted = reply.ret() == wire::SUCCESS || reply.ret() == wire::NPC_STATE_ERROR;
        if (reply.state() != hasPaid) {
            if (accepted || reply.ret() == wire::NOT_FIND_NPC_ID) CTSearchCenter->GukeTalkData.erase(reply.id());
        } else if (accepted) {
            CTSearchPath->UpdataGukeState(reply);
            listChanged |= CTSearchCenter->BuysMenuData.contains(reply.id());
            CTSearchCenter->addSale(reply.id(), reply.add_gold());
        } else {
            sendAway(reply);
        }
        listChanged |= accepted && PetManagerData->UpdataTip == ManageTab::customers;
    }
    if (listChanged) QvEventCenter->DispichEvent(QvEvent::updatePetManageScrollView);
}

}  // namespace

RestaurantNewsModule::RestaurantNewsModule() {
    events.on(QvEvent::OpenBusiness, [] { CTSearchCenter->OpenSearchPath(); });
    events.on(QvEvent::CloseBusiness, [](bool quietly) { CTSearchCenter->CloseSearchPath(quietly); });
    events.on(QvEvent::CustomersArrived, [](const wire::SNewCustomer& msg) { CTSearchCenter->addGukeTeam(msg); });
    events.on(QvEvent::CustomersAnswered, onCustomers);
    events.on(QvEvent::StaffChanged, [] { CTSearchPath->UpdataHeroTeam(); });
    MainMapListener->guestsAreInside = [] { return CTSearchPath->checkSonForSound(); };
}

RestaurantNewsModule::~RestaurantNewsModule() { MainMapListener->guestsAreInside = nullptr; }
