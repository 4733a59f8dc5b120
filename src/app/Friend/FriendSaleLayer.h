#pragma once

#include "app/Friend/HostPopup.h"

struct FoodSale;
struct MenuRow;

// Shows the one place where the visited restaurant sells a friend's dish. The place is free, or taken by the player or
// by somebody else.
class FriendSaleLayer : public HostPopup {
public:
    FriendSaleLayer();

private:
    void setLayerType();
    static void chooseDish();
    void showFree();
    void showOwn(const FoodSale& sale, const MenuRow& recipe);
    void showOthers(const FoodSale& sale, const MenuRow& recipe);
    engine::Label& timeOn(std::string_view bar) const;
    void setDownTime(std::string_view bar, std::int64_t end);
    void showHelp();
};
