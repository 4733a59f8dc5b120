#pragma once

#include "app/DataCenter/GuestData.h"
#include "app/PetManage/ManageRow.h"

// The row of a guest: his money and his wishes, each green if it is met, and the experience that he brought by paying.
class CustomerCell : public ManageRow {
public:
    using ManageRow::ManageRow;

    void init(const CustomerTalk& guest);

private:
    void showPraise(bool delighted);

    engine::Weak<engine::Node> TX_gjs;
};
