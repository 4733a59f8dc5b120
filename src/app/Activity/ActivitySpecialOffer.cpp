#include "app/Activity/ActivitySpecialOffer.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "activity.pb.h"
#include "app/DataCenter/DyActivity.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/events/ActivityEvents.h"
#include "app/public/Countdown.h"
#include "app/public/Replies.h"
#include "app/public/ServerTime.h"
#include "app/public/dialogs/ErrMessage.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/CellHelper.h"
#include "app/public/items/GoodsCells.h"
#include "app/public/items/RewardTip.h"
#include "app/public/money/Price.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ActivityTexts.h"
#include "app/texts/AdvertTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

const ActivityPage::Offer offer(SPECIAL_OFFER, shows<ActivitySpecialOffer>);

using Goods = ActivityFile::Goods;

// Measures of the strip of cards. Its offset is the position of its left end in the view: at 0, the second card is in
// the middle.
constexpr double cardStep = 258, firstCard = 129, centreLine = 390, halfCard = 141, sideScale = 0.9;
constexpr double rightStop = 263.1, leftStopOfOneCard = 181.2;
constexpr double dotSpacing = 20, tapTolerance = 10, widestName = 220;

constexpr int host = 6012;

double offsetThatCentres(int card) { return cardStep * (1 - card); }

void showLook(const LayoutMap& card, bool middle) {
    card.root->setZ(middle);
    card.image("Image_bg").load(middle ? "UI/activityUI/THLB_diban02.png" : "UI/activityUI/THLB_diban01.png");
    card.image("Image_discountbg")
        .load(middle ? "UI/activityUI/THLB_discountdi02.png" : "UI/activityUI/THLB_discountdi01.png");
    for (const char* part : {"Button_buy1", "Text_discount1_M", "Image_glow"}) card[part].setVisible(middle);
    for (const char* part : {"Button_buy2", "Text_discount2_M"}) card[part].setVisible(!middle);
}

void showName(const LayoutMap& map, const Goods& goods) {
    map.text("Text_tittle_M").setText(goods.goodsName);
    fitWidth(map.text("Text_tittle_M"), widestName);
}

// Shows the contents of an offer on its card. The cells take no touches, so that dragging on the card moves the strip.
// Each cell is as wide as its amount, and the row shrinks to fit.
void showContents(Node& place, const Goods& goods) {
    constexpr double room = 226, narrowest = 48, air = 8;
    constexpr std::size_t most = 4;
    double end = 0;
    for (const Reward& reward : goods.rewards | std::views::take(most)) {
        const LayoutMap cell = QVutil->createCellNode("ActivityUI/Node_offerContent");
        cell.image("Image_content").load(RewardTip->getRewardConfigData(reward.reward_type, reward.item_id).iconImg);
        Label& amount = cell.text("Text_amount");
        amount.setText(CellHelper::getItemNumber(reward.reward_type, reward.number));
        const double width = std::max(narrowest, amount.size().width + air);
        cell.root->setPosition(end + width / 2, 0);
        end += width;
        place.addChild(cell.root);
    }
    const double scale = std::min(1.0, room / end);
    place.setScale(scale);
    place.setPosition(place.position() - Vec2{end / 2 * scale, 0});
}

void showPriceOn(Node& button, const Goods& goods) {
    const LayoutMap parts = QVutil->createMap(button);
    showPrice(parts.text("Text_num"), {PROP_PINK_DIAMOND_ID, goods.diamond});
    centrePrice(button, parts["Image_icon"]);
}

}  // namespace

ActivitySpecialOffer::ActivitySpecialOffer(int active_id)
    : ActivityPage("ActivityUI/Node_specialOffer", active_id),
      view(uimap.scroll("ScrollView_1")),
      dotRow(uimap["Image_point"].position()) {
    showHost(host);
    uimap["Image_point"].setVisible(!file.goods.empty());
    if (file.goods.empty()) return;
    for (const Goods& goods : file.goods) addCard(goods);
    showRemaining();
    const std::size_t count = offerCells.size();
    snap(offsetThatCentres(count <= 2 ? 0 : count == 3 ? 2 : 1));
    uimap.widget("Widget_touch").onTouch([this](const TouchEvent& event) { follow(event); });
    listenTo(*this, QvEvent::updateSpecialOffer, [this] { showRemaining(); });
}

// ---- the cards ----

void ActivitySpecialOffer::addCard(const Goods& goods) {
    const int index = static_cast<int>(offerCells.size());
    const LayoutMap card = offerCells.emplace_back(QVutil->createCellNode("ActivityUI/Node_specialOffer1"));
    card.root->setName("Card_" + std::to_string(index + 1));
    card.root->setPosition(firstCard + index * cardStep, view.size().height / 2);
    view.addChild(card.root);

    showName(card, goods);
    card.image("Image_icon").load(IconPath->presentIcon(goods.goodsIcon));
    showContents(card["Node_contents"], goods);
    for (const char* text : {"Text_discount1_M", "Text_discount2_M"})
        card.text(text).setText(discountText(goods.discount));
    showCountdown(card.text("Text_timenum_M"), goods.goodsEndTime);
    for (const char* button : {"Button_buy1", "Button_buy2"}) {
        showPriceOn(card[button], goods);
        onTap(card[button], *card[button].child("Image_buy1"), *card[button].child("Image_buy2"), [this, &goods] {
            if (!dragged) ScreenLayer::open<SpecialspurchaseLayer>(goods);
        });
    }

    const auto dot = make<Image>("UI/activityUI/activity_pointdark.png");
    dot->setPosition(dotOf(index));
    uimap["Node_carousel"].addChild(dot);
}

void ActivitySpecialOffer::showRemaining() {
    auto goods = file.goods.begin();
    for (const LayoutMap& card : offerCells)
        card.text("Text_buynum_M").setText(std::to_string(DyActivity->remaining(*goods++)));
}

Vec2 ActivitySpecialOffer::dotOf(int card) const {
    return {dotRow.x + (card - static_cast<double>(file.goods.size() - 1) / 2) * dotSpacing, dotRow.y};
}

// ---- the strip ----

void ActivitySpecialOffer::follow(const TouchEvent& event) {
    const Touch& touch = event.touch;
    if (event.name == TouchEvent::began) offsetAtPress = offset;
    dragged = std::abs(touch.position.x - touch.start.x) > tapTolerance;
    moveStrip(offsetAtPress + view.fromWorld(touch.position).x - view.fromWorld(touch.start).x);
    if (event.name == TouchEvent::began || event.name == TouchEvent::moved) return;
    snap(offset);
    if (event.name == TouchEvent::ended && !dragged) tapAt(touch.position);
}

// Handles a tap on the strip. The card in the middle opens; any other card moves to the middle. A card's button handles
// its own taps.
void ActivitySpecialOffer::tapAt(Vec2 point) {
    const double aside = view.fromWorld(point).x - centreLine;
    const int target = centerIndex + (aside > halfCard) - (aside < -halfCard);
    if (target < 0 || target >= static_cast<int>(offerCells.size())) return;
    const auto index = static_cast<std::size_t>(target);
    const LayoutMap& card = offerCells[index];
    if (!card.widget("Image_bg").hits(point) || card.widget("Button_buy1").hits(point)) return;
    if (target != centerIndex) return snap(offsetThatCentres(target));
    ScreenLayer::open<SpecialspurchaseLayer>(file.goods[index]);
}

void ActivitySpecialOffer::snap(double near) { moveStrip(std::round(near / cardStep) * cardStep); }

void ActivitySpecialOffer::moveStrip(double to) {
    const int last = static_cast<int>(offerCells.size()) - 1;
    offset = std::clamp(to, leftStopOfOneCard - last * cardStep, rightStop);
    view.setInnerPosition({offset, 0});
    centerIndex = std::clamp(static_cast<int>(std::lround(1 - offset / cardStep)), 0, last);
    int index = 0;
    for (const LayoutMap& card : offerCells) {
        const double aside = std::abs(card.root->position().x + offset - centreLine);
        card.root->setScale(1 - (1 - sideScale) * std::min(1.0, aside / halfCard));
        showLook(card, index++ == centerIndex);
    }
    uimap["Image_point"].setPosition(dotOf(centerIndex));
}

// ---- the purchase ----

SpecialspurchaseLayer::SpecialspurchaseLayer(Goods offered) : goods(std::move(offered)) {
    setName("SpecialspurchaseLayer");
    loadCentered("ActivityUI/Node_specialspurchase");
    closesOn(tapOutside, backKey);
    showName(uimap, goods);
    uimap.image("Image_goodsIcon").load(IconPath->presentIcon(goods.goodsIcon));
    uimap.text("Text_discount").setText(discountText(goods.discount));
    showGoodsList(uimap["ScrollView_1"], goods.rewards);
    showPackHero(uimap, uimap["Image_goodsIcon"], goods.rewards);
    showRemaining();
    showPriceOn(uimap["Button_buy"], goods);
    onTapOnce(uimap["Button_buy"], [this] { buy(); });
    onReply<wire::SBuyShopOddsItem>(*this, [this](const wire::SBuyShopOddsItem& reply) {
        if (reply.ret() == wire::GOODS_CHANGED) return dismiss();  // the card below shows what it costs now
        if (reply.ret() != wire::SUCCESS) return;
        MoveMessage->show(Language->adui.ad_buy_success);
        showRemaining();
    });
    showEffect();
}

void SpecialspurchaseLayer::showRemaining() {
    uimap.widget("Button_buy").setBright(!isOwnedForEver(goods.rewards));
    uimap.text("Text_limitNum").setText(std::to_string(DyActivity->remaining(goods)));
}

void SpecialspurchaseLayer::buy() {
    const auto& texts = Language->activityui.activity_Specials;
    if (ServerTime->getTime() >= goods.goodsEndTime) return MoveMessage->show(texts.buy_not_OnTime);
    if (!DyActivity->remaining(goods)) return MoveMessage->show(texts.buy_max_num);
    if (isOwnedForEver(goods.rewards)) return ErrMessage->show(wire::ALREADY_OWNED);
    if (!checkPrice({PROP_PINK_DIAMOND_ID, goods.diamond})) return;
    wire::CBuyShopOddsItem request;
    request.set_id(goods.goodsID);
    request.set_price(goods.diamond);
    NetEngine->sendMessage(request);
}
