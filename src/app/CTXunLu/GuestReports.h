#pragma once

#include "app/CTXunLu/Customer.h"
#include "app/DataCenter/PetData.h"
#include "rules/formulas/Customers.h"
#include "scene.pb.h"

// What the two halves of the player's own restaurant tell the server and the management window, and ask of the staff.
namespace guests {

wire::CustomerReport& addReport(wire::CUpdateCustomer& request, const wire::CustomerRecord& guest,
                                customers::WireState state);
customers::Verdict verdictOf(const Customer& guest);
// For the dish that he has got, by his verdict on the whole visit.
void addBill(wire::CUpdateCustomer& request, Customer& guest);
// Nothing leaves when it names nobody.
void send(wire::CUpdateCustomer request);

// Does nothing unless the window shows that ManageTab.
void refreshComments(int tab);

// Of everybody at work, each in his job.
double sumOfStaff(PetDataModule::New_Attribute_Type kind);

}  // namespace guests
