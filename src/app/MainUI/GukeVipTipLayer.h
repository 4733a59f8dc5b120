#pragma once

#include "app/DataCenter/GuestData.h"
#include "app/ScreenLayer.h"

// The verdict of the VIP who has just paid: his marks, his last word, and what he leaves.
class GukeVipTipLayer : public ScreenLayer {
public:
    // Shows the payment in GuestData->GukeVipData, and clears it there.
    GukeVipTipLayer();
    static void announce();

private:
    void showGuest(const CustomerTalk& guest);
    void showVerdict(const customers::Verdict& verdict);
    void showGifts(const wire::CustomerReply& payment);
};
