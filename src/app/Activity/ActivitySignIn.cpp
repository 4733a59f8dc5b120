#include "app/Activity/ActivitySignIn.h"

#include "app/KearaUI/SignKoreaLayer.h"
#include "app/Present/SignLayer.h"

namespace {

const ActivityPage::Offer daily(EVERY_DAY_SIGN, shows<ActivityEveryDaySign>),
    weekly(SEVEN_DAY_SIGN, shows<ActivitySevenDaySign>);

constexpr int monthHost = 6045;

}  // namespace

ActivityEveryDaySign::ActivityEveryDaySign() : ActivityPage("ActivityUI/Node_signPage") {
    uimap["Node_month"].addChild(engine::make<SignKoreaLayer>());
    showHost(monthHost);
}

ActivitySevenDaySign::ActivitySevenDaySign() { addChild(engine::make<SignLayer>()); }
