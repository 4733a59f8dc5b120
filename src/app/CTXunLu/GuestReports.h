#pragma once

#include "app/DataCenter/PetData.h"
#include "scene.pb.h"

// What the two halves of the player's own restaurant tell the server and the management window, and ask of the staff.
namespace guests {

enum CustomerWireState : int { checkedOut = 1, gone = 2 };
wire::CustomerReport& addReport(wire::CUpdateCustomer& request, const wire::CustomerRecord& guest,
                                CustomerWireState state);
// Nothing leaves when it names nobody.
void send(wire::CUpdateCustomer request);

// Both do nothing unless the window shows that ManageTab.
void refreshRows(int tab);
void refreshComments(int tab);

// Of everybody at work, each in his job.
double sumOfStaff(PetDataModule::New_Attribute_Type kind);

}  // namespace guests
