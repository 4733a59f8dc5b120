#pragma once

#include "app/DataCenter/GuestData.h"
#include "app/PetManage/ManageRow.h"

// A guest: his purse and his wishes, each green when it is met, and what he left when he paid.
class CustomerCell : public ManageRow {
public:
    using ManageRow::ManageRow;

    void init(const CustomerTalk& guest);

private:
    void showPraise(bool delighted);

    engine::Weak<engine::Node> TX_gjs;
};
