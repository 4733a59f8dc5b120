#pragma once

#include "app/DataCenter/GuestData.h"
#include "app/PetManage/ManageRow.h"

// A guest: his mood, a bubble with the wishes that are missed, and what he left when he paid. A hold shows all his
// wishes.
class CustomerCell : public ManageRow {
public:
    explicit CustomerCell(engine::Node& root);

    void init(const CustomerTalk& guest);
    void setCheckBoxTouch(std::function<void()> callback) { tapped = std::move(callback); }

private:
    void showWishes(bool shown) const;
    void showPraise(bool delighted);

    std::function<void()> tapped;
    engine::Weak<engine::Node> TX_gjs;
};
