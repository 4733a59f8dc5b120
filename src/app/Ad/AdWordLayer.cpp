#include "app/Ad/AdWordLayer.h"

#include "app/Ad/AdvertParts.h"
#include "app/DataCenter/DyAd.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/events/AdvertEvents.h"
#include "app/public/Countdown.h"
#include "app/public/ServerTime.h"
#include "app/public/text/TextFit.h"
#include "app/public/text/UTF8String.h"
#include "app/texts/AdvertTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "rules/Days.h"
#include "rules/formulas/Adverts.h"

using namespace engine;

namespace {
constexpr double widestPrice = 90;
}  // namespace

AdWordLayer::AdWordLayer(const AdRow& advert) : advert(advert) {
    loadCentered("AdvertisementUI/Node_adword");
    closesOn("Button_guanbi", "Button_cancel", backKey, atOnce);

    TextField& field = uimap.get<TextField>("TextField_1");
    field.setPlaceholder(Language->adui.default_ad_context);
    field.setLimit(adverts::longestWording);
    field.setLimited(true);
    field.onEdit([this](auto) { showLength(); });
    showLength();

    uimap.image("Image_icon").load(IconPath->getPropIcon(advert.prop_id));
    onEachTap(uimap["Button_minus"], [this] {
        if (buyTimes > 1) updateBuyTimes(buyTimes - 1);
    });
    onEachTap(uimap["Button_plus"], [this, &advert, maxBuyTimes = affordableCopies(advert)] {
        if (buyTimes < std::min(maxBuyTimes, affordableCopies(advert))) updateBuyTimes(buyTimes + 1);
    });
    onTapOnce(uimap["Button_sure"], [this, &advert] { buyAdvert(advert, buyTimes, wording(), hour); });
    on(QvEvent::updateAdUI, [this] { showHour(); });
    updateBuyTimes(1);
}

std::string AdWordLayer::wording() const {
    const std::string typed = uimap.get<TextField>("TextField_1").text();
    return typed.empty() ? Language->adui.default_ad_context : UTF8String::sub(typed, 1, adverts::longestWording);
}

void AdWordLayer::showLength() {
    uimap.text("Text_adwordmax").setText(formatText("%d/%d", UTF8String::len(wording()), adverts::longestWording));
}

// Shows the hour that the bid is for, and how many copies the player has already bid. As soon as that hour begins,
// shows the next one.
void AdWordLayer::showHour() {
    hour = (ServerTime->getTime() / secondsAnHour + 1) * secondsAnHour;
    const auto shifted = hour + ServerTime->getTimeZoneDelta();
    std::string words =
        Language->adui.buy_time_ad(ServerTime->getHour(shifted), ServerTime->getHour(shifted + secondsAnHour));
    if (const int copies = DyAd->copiesBid(advert.config_id)) words += "\n" + Language->adui.ad_bid_stands(copies);
    uimap.text("Text_timetip").setText(words);
    countDown(*this, hour, [](auto) {}, [this] { showHour(); });
}

void AdWordLayer::updateBuyTimes(int copies) {
    buyTimes = copies;
    uimap.text("Text_price").setText(std::to_string(copies));
    uimap.text("Text_num").setText(std::to_string(std::int64_t{advert.porp_num} * copies));
    fitWidth(uimap.text("Text_num"), widestPrice);
    showHour();
}
