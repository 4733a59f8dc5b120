#include "app/CTXunLu/GuestReports.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/GuestData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/StaffEvents.h"
#include "app/net/NetEngine.h"

namespace guests {

wire::CustomerReport& addReport(wire::CUpdateCustomer& request, const wire::CustomerRecord& guest,
                                customers::WireState state) {
    wire::CustomerReport& report = *request.add_customer_datas();
    report.set_id(guest.id());
    report.set_group_id(guest.group_id());
    report.set_state(state);
    return report;
}

customers::Verdict verdictOf(const Customer& guest) {
    const CustomerTalk* talk = GuestData->findTalk(guest.id());
    return talk ? talk->SmellData.verdict : customers::Verdict{};
}

void addBill(wire::CUpdateCustomer& request, Customer& guest) {
    guest.stage = Customer::billed;
    GuestData->BuysMenuData[guest.id()].billed = true;
    const customers::Verdict verdict = verdictOf(guest);
    auto& report = addReport(request, guest.record, customers::checkedOut);
    report.set_gjs(verdict.gjs());
    report.set_vip_range(verdict.vip_range());
}

void send(wire::CUpdateCustomer request) {
    if (request.customer_datas().empty()) return;
    request.set_speed(ConfigData->st_const_data.number("small_model_speed"));
    NetEngine->sendMessage(request, false);  // the player didn't ask for this, so it must not block his taps
}

void refreshComments(int tab) {
    if (PetManagerData->UpdataTip == tab) QvEventCenter->DispichEvent(QvEvent::UpdataTalkScrollView);
}

double sumOfStaff(PetDataModule::New_Attribute_Type kind) {
    double sum = 0;
    for (const StaffSlot& slot : PetManagerData->PetTeam)
        if (slot.pet_data) sum += PetData->getNewAttributeOfId(slot.job, slot.pet_data->pet_id, kind);
    return sum;
}

}  // namespace guests
