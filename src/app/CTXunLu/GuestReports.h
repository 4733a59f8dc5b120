#pragma once

#include "app/CTXunLu/Customer.h"
#include "app/DataCenter/PetData.h"
#include "rules/formulas/Customers.h"
#include "scene.pb.h"

// Functions that CTSearchCenter and CTSearchPath share: reports to the server, comments in the management window, and
// the abilities of the staff.
namespace guests {

wire::CustomerReport& addReport(wire::CUpdateCustomer& request, const wire::CustomerRecord& guest,
                                customers::WireState state);
customers::Verdict verdictOf(const Customer& guest);
// Adds the bill of a guest who has got his dish, with his verdict on the whole visit.
void addBill(wire::CUpdateCustomer& request, Customer& guest);
// Sends the request, unless it names no guest.
void send(wire::CUpdateCustomer request);

// Shows the latest comments in the management window, if it is open on this ManageTab.
void refreshComments(int tab);

// Returns the sum of this ability over all employees at work, each in his job.
double sumOfStaff(PetDataModule::New_Attribute_Type kind);

}  // namespace guests
