#include "app/Ad/AdvertParts.h"

#include <algorithm>

#include "advert.pb.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PropData.h"
#include "app/IconPath.h"
#include "app/net/NetEngine.h"
#include "app/public/ServerTime.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/money/Price.h"
#include "app/texts/AdvertTexts.h"
#include "rules/Ids.h"
#include "rules/formulas/Adverts.h"
#include "rules/formulas/Boards.h"

std::string advertIcon(const AdRow& advert) {
    return IconPath->ifThere(engine::formatText("UI/Icon/ad/%d.png", advert.ad_icon));
}

int currentContest() { return boards::advertContest(ServerTime->hourOfNow()); }

int affordableCopies(const AdRow& advert) {
    const auto diamonds = advert.prop_id == PROP_AD_COIN ? PropData->getPropNums(PROP_PINK_DIAMOND_ID) : 0;
    const auto copies = (PropData->getPropNums(advert.prop_id) + diamonds) / std::max(advert.porp_num, 1);
    return static_cast<int>(std::min<std::int64_t>(copies, adverts::mostCopies));
}

void buyAdvert(const AdRow& advert, int copies, const std::string& wording, std::int64_t bidFor) {
    const Price price{advert.prop_id, std::int64_t{advert.porp_num} * copies};
    if (affordableCopies(advert) < copies && !checkPrice(price)) return;

    wire::CBuyAD request;
    request.set_id(advert.config_id);
    request.set_num(copies);
    request.set_context(wording);
    if (bidFor) request.set_begin_time(static_cast<int>(bidFor));
    const auto send = [request](bool yes) {
        if (yes) NetEngine->sendMessage(request);
    };
    const auto& texts = Language->adui;
    if (!price.isAffordable()) return Alert->show(texts.ad_coin_pink_diamond, AlertModule::TYPE_YES_NO, send);
    if (!bidFor) return Alert->show(texts.ad_buy_title(advert.ad_name), AlertModule::TYPE_YES_NO, send);
    send(true);
}
