#include "app/Ad/AdLayer.h"

#include "app/Ad/AdRankLayer.h"
#include "app/Ad/AdShareLayer.h"
#include "app/Ad/AdWordLayer.h"
#include "app/Ad/AdvertParts.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyAd.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/AdvertEvents.h"
#include "app/events/LeagueEvents.h"
#include "app/public/Countdown.h"
#include "app/public/QvSound.h"
#include "app/public/ScreenShape.h"
#include "app/public/boards/BoardParts.h"
#include "app/public/items/HoldTip.h"
#include "app/public/money/TopCurrencyNode.h"
#include "app/public/text/TextFit.h"
#include "app/texts/AdvertTexts.h"
#include "engine/Strings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "league.pb.h"
#include "rules/formulas/Adverts.h"

using namespace engine;

namespace {

const Offer offer(Ways::adverts, opens<AdLayer>);

constexpr int advertPage = 26;
constexpr double cardStep = 352, widestName = 204, widestIdle = 250;
constexpr double tabletGrowth = 142;  // how much taller the cards are on tablets, where they have taller pictures

constexpr std::string_view stretched = "stretched";

void move(Node& node, double up) { node.setPosition(node.position() + Vec2{0, up}); }

}  // namespace

AdLayer::AdLayer() {
    load("AdvertisementUI/AdvertisementUI");
    if (isTall()) {
        uimap.image("Image_glassbg").load(picture("GG_banzi"));
        uimap.image("Image_chenli").load(picture("GG_chenli"));
        Node& cards = uimap["ScrollView_5"];
        cards.setSize({cards.size().width, cards.size().height + tabletGrowth});
        move(cards, -tabletGrowth / 2);
    }
    TopCurrencyNode->initCurrencyNode(&uimap["FileNode_currency"], TopCurrencyNodeModule::ADCOIN);
    closesOn("Button_guanbi", backKey, atOnce);

    on(QvEvent::updateAdUI, [this] { updateAdUI(); });
    on(QvEvent::advertLiked, [this] { showCards(); });
    on(QvEvent::GetSelfRank, [this](const wire::SGetSelfRank& own) {
        if (own.rank_type() == RANK_ID) showCards();
        QvEventCenter->DispichEvent(QvEvent::updateSelfRankAdUI, own);
    });
    whenEntered([] { SDKCenter->reportPage(advertPage); });
    showCards();
    getAdSelfRank();
}

bool AdLayer::isTall() const { return isTablet(size()); }

std::string AdLayer::picture(const std::string& name) const {
    return "UI/advertisementUI/" + name + (isTall() ? "_tall.png" : ".png");
}

void AdLayer::stretch(const LayoutMap& card) const {
    if (!isTall() || card.root->name() == stretched) return;
    card.root->setName(std::string(stretched));
    for (const char* name :
         {"Text_tittleNormal_M", "Text_tittleChosen_M", "Image_adicon", "Image_zanbg", "Button_help"})
        move(card[name], tabletGrowth / 2);
    for (const char* name : {"Text_effect1_M", "Image_idle", "Image_timerest", "Button_share", "Button_buy"})
        move(card[name], -tabletGrowth / 2);
}

void AdLayer::showOffer(const LayoutMap& card, const AdRow& advert) {
    for (const char* name : {"Text_tittleNormal_M", "Text_tittleChosen_M"}) {
        card.text(name).setText(advert.ad_name);
        fitWidth(card.text(name), widestName);
    }
    const std::string scene = picture(formatText("GG_scene%d", advert.ad_icon));
    if (IconPath->checkFile(scene)) card.image("Image_adiconkuang").load(scene);
    card.image("Image_adicon").load(advertIcon(advert));
    card.text("Text_effect1_M").setText(advert.ad_desc);
    card.image("Image_icon").load(IconPath->getPropIcon(advert.prop_id));
    card.text("Text_num").setText(QVutil->getNumString(advert.porp_num));
    card["Button_help"].setVisible(adverts::isContest(advert));

    onTap(card["Button_buy"], [this, &advert] {
        adverts::isContest(advert) ? addChild(make<AdWordLayer>(advert)) : buyAdvert(advert, 1, advert.ad_name);
    });
    onTap(card["Button_share"], [this, &advert] { addChild(make<AdShareLayer>(advert.config_id)); });
    onTap(card["Button_help"], [this, &advert] { addChild(make<AdRankLayer>(advert)); });
    Widget& bonus = card.widget("Image_zanbg");
    adverts::isContest(advert) ? bonus.onTouch({}) : showWhileHeld(bonus, card["Image_adtip"]);
}

void AdLayer::showCards() {
    DyAd->removeEnded();
    const auto fill = [this](const LayoutMap& card, int ad_id) {
        stretch(card);
        showOffer(card, ConfigData->st_ad.at(ad_id));
        showProgress(card, ConfigData->st_ad.at(ad_id));
    };
    fillList(uimap["ScrollView_5"], "AdvertisementUI/Node_aditem",
             ConfigData->st_ad | std::views::transform(&AdRow::config_id), fill, {.cell = {cardStep, 0}});
    if (const auto begin = DyAd->nextContestBegins())
        countDown(
            *this, *begin, [](auto) {},
            [this] {
                showCards();
                getAdSelfRank();
            });
}

void AdLayer::showProgress(const LayoutMap& card, const AdRow& advert) {
    const bool owned = DyAd->isOwnAd(advert.config_id), shared = owned && !adverts::isContest(advert);
    const auto end = DyAd->runsUntil(advert.config_id);
    card.image("Image_bg").load(picture(owned && end ? "GG_diban02" : "GG_diban01"));
    card["Text_tittleNormal_M"].setVisible(!owned);
    card["Text_tittleChosen_M"].setVisible(owned);
    card["Button_buy"].setVisible(!shared);
    card["Button_share"].setVisible(shared);

    const int bonus = DyAd->getAssistAdd(advert.config_id);
    card["Image_zanbg"].setVisible(bonus > 0);
    card.text("Text_whatzanadd_M").setText(formatText("%d%%", bonus));

    card["Image_timerest"].setVisible(end.has_value());
    card["Image_idle"].setVisible(!end);
    const int copies = DyAd->copiesBid(advert.config_id);
    Label& idle = card.text("Text_idle");
    idle.setText(copies ? Language->adui.ad_bid_stands(copies) : Language->adui.ad_idle);
    fitWidth(idle, widestIdle);
    if (!end) return stopCountdown(card["Text_rest"]);
    showCountdown(card.text("Text_rest"), *end, [this, &advert] {
        showCards();
        if (adverts::isContest(advert)) getAdSelfRank();
    });
}

void AdLayer::getAdSelfRank() { askForOwnRank(RANK_ID = DyAd->contestThatCounts()); }

void AdLayer::updateAdUI() {
    showCards();
    if (DyAd->nextContestBegins()) getAdSelfRank();
    QvSound->PlayJapanPetSound(PetManagerData->getCashID(), PetVoice::ad);
}
