#include "app/Activity/ActivitySignIn.h"

#include "app/KearaUI/SignKoreaLayer.h"
#include "app/Present/SignLayer.h"

namespace {
constexpr int monthHost = 6045;
}

ActivityEveryDaySign::ActivityEveryDaySign() : ActivityPage("ActivityUI/Node_signPage") {
    uimap["Node_month"].addChild(engine::make<SignKoreaLayer>());
    showHost(monthHost);
}

ActivitySevenDaySign::ActivitySevenDaySign() { addChild(engine::make<SignLayer>()); }
