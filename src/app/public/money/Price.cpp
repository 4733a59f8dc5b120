#include "app/public/money/Price.h"

#include "app/DataCenter/PropData.h"
#include "app/Edition.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/RewardTip.h"
#include "app/texts/ActivityTexts.h"
#include "app/texts/AdvertTexts.h"
#include "app/texts/FurnitureTexts.h"
#include "engine/Log.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr Color tooDear{226, 58, 44}, tooDearOutlined{255, 128, 112};
constexpr std::string_view watcherName = "priceWatcher", ownColorField = "ownColor";

}  // namespace

bool Price::isAffordable() const { return PropData->getPropNums(prop_id) >= amount; }

void showPrice(Label& amount, Price price) {
    amount.setText(QVutil->getNumString(price.amount));
    const Color own = amount.fields.get(ownColorField, amount.style().color);
    amount.fields.set(ownColorField, own);
    const auto paint = [&amount, price, own] {
        amount.setColor(price.isAffordable() ? own : amount.style().outline > 0 ? tooDearOutlined : tooDear);
    };
    paint();

    if (Node* former = amount.child(watcherName)) former->removeFromParent();
    const auto watcher = make<Node>();
    watcher->setName(std::string(watcherName));
    listenTo(*watcher, QvEvent::GCEchange, paint);
    amount.addChild(watcher);
}

void showPrice(Label& amount, Image& icon, Price price) {
    icon.load(RewardTip->getRewardConfigData(RW_PROP, price.prop_id).iconImg);
    showPrice(amount, price);
}

std::string discountText(double percentOff, bool brief) {
    const auto& offer = Language->activityui.activity_SpecialOffer.offer_discount;
    if (edition().namesPriceLeft) return offer(formatted("{}", (100 - percentOff) / 10));
    return brief ? formatted("-{}%", percentOff) : offer(formatted("{}%", percentOff));
}

std::string shortageQuestion(int prop_id) {
    const auto& texts = Language->furnitureui;
    switch (prop_id) {
        case PROP_GOLD_ID:
            return texts.not_prop_skip[2];
        case PROP_PINK_DIAMOND_ID:
            return texts.not_prop_skip[3];
        case PROP_ADORN_COIN_ID:
            return texts.not_prop_skip[4];
        case PROP_BLUE_DIAMOND_ID:
            return texts.not_corgi_skip;
        case PROP_FRIEND_POINT:
            return texts.not_friend_skip;
        case PROP_AD_COIN:
            return Language->adui.not_ad_coin_pay;
    }
    return "";
}

std::optional<int> tabThatTakes(int prop_id) {
    switch (prop_id) {
        case PROP_PINK_DIAMOND_ID:
            return LB_PINK;
        case PROP_BLUE_DIAMOND_ID:
            return LB_CORGI;
        case PROP_GOLD_ID:
            return LB_GOLD;
        case PROP_FRIEND_POINT:
            return LB_FRIEND;
    }
    return std::nullopt;
}

bool checkPrice(Price price) {
    if (price.isAffordable()) return true;
    if (const std::string question = shortageQuestion(price.prop_id); !question.empty())
        FastSkipHelper->skipLB(question, price.prop_id == PROP_AD_COIN ? LB_GOLD : LB_PINK);
    else
        MoveMessage->show(Language->not_enough_prop(RewardTip->getRewardConfigData(RW_PROP, price.prop_id).name));
    return false;
}
