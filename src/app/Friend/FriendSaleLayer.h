#pragma once

#include "app/Friend/HostPopup.h"

struct FoodSale;
struct MenuRow;

// The one place that the visited restaurant has for a friend's dish: free, the player's, or somebody else's.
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
