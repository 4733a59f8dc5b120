#include "app/MainUI/GukeVipTipLayer.h"

#include "app/DataCenter/MenuData.h"
#include "app/Define.h"
#include "app/IconPath.h"
#include "app/MainUI/Criteria.h"
#include "app/QvWidget/CellList.h"
#include "app/public/Announcements.h"
#include "app/public/items/HoldTip.h"
#include "app/public/items/RewardCells.h"
#include "app/public/text/TextFit.h"
#include "app/texts/RestaurantTexts.h"
#include "engine/animation/Skeleton.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

const ListShape giftCells{.cell = {108, 108}};
constexpr double figureScale = 0.84, nameWidth = 220;
const std::string marks = "UI/vipcustomerUI/change/";
constexpr int gladFrom = 9, crossUpTo = 4;

// Plays the first movement of the effect once, and then repeats the second.
void playWithIntro(Armature& effect, const std::string& name) {
    effect.play(name + "1");
    effect.whenPassed([&effect, name](const std::string&) { effect.play(name + "2"); });
}

// A VIP judges the dish itself, without what the staff's skills add to it.
customers::Verdict verdictOf(const CustomerTalk& guest) {
    customers::Verdict verdict = guest.SmellData.verdict;
    if (const FoodData* dish = MenuData->findFood(guest.menu_id, guest.gird_id)) {
        for (std::size_t i = 0; i < dish->attributes.size(); ++i)
            verdict.met[customers::COLOUR + i] = guest.SmellData.dish[i] <= dish->attributes[i];
    }
    return verdict;
}

const char* moodFor(int score) { return score >= gladFrom ? "happy" : score <= crossUpTo ? "angry" : "normal"; }

void showGift(const LayoutMap& cell, const Reward& gift) {
    showRewards(cell["Node_gift"], {gift}, {.scale = 1.2, .centered = true});
}

}  // namespace

GukeVipTipLayer::GukeVipTipLayer() {
    loadCentered("VipcustomerUI/Node_VIPcustomer");
    closesOn("Button_sure", backKey, atOnce);
    Node& rules = uimap["Image_urlimitbg"];
    rules.setVisible(false);
    uimap.widget("Button_populartip").onTouch([&rules](const TouchEvent& event) {
        if (event.isLifted()) rules.setVisible(!rules.isVisible());
    });
    playWithIntro(uimap.get<Armature>("ArmatureNode_1"), "TX_throwgold");
    uimap["Image_model"].setVisible(false);

    const auto payment = std::exchange(GuestData->GukeVipData, std::nullopt);
    const CustomerTalk* guest = payment ? GuestData->findTalk(payment->id()) : nullptr;
    const auto& text = Language->vipui;
    uimap.text("Text_time_M")
        .setText(Define->vip_customer_inventory > 0 ? text.vip_gukeTime_5min : text.vip_gukeTime_1h);
    uimap["Image_food"].setVisible(guest);
    showVerdict(guest ? verdictOf(*guest) : customers::Verdict{});
    if (guest) showGuest(*guest);
    if (payment) showGifts(*payment);
}

void GukeVipTipLayer::announce() {
    const auto show = [verdict = make<GukeVipTipLayer>()] { Loop::current()->scene()->addChild(verdict); };
    Announcements->lineUp(Announcements->guestVerdict, show);
}

void GukeVipTipLayer::showGuest(const CustomerTalk& guest) {
    uimap.text("Text_name_M").setText(guest.NameStr);
    fitWidth(uimap.text("Text_name_M"), nameWidth);
    uimap.image("Image_food").load(IconPath->getMenuIcon(guest.menu_id));
    if (guest.SmellData.add_player_exp && !guest.talkData.empty())
        uimap.text("Text_comment").setText(guest.talkData.back().comment);
    fitText(uimap.text("Text_comment"));
    const auto figure = IconPath->loadPetBigModle(guest.pet_id);
    figure->setScale(-figureScale, figureScale);
    IconPath->changeAction(*figure, moodFor(verdictOf(guest).gjs()), true);
    figure->setPosition(uimap["Image_model"].position());
    uimap["Node_guest"].addChild(figure);
}

void GukeVipTipLayer::showVerdict(const customers::Verdict& verdict) {
    for (int criterion = 0; criterion < customers::CRITERION_COUNT; ++criterion) {
        const std::string frame = "Image_" + criteria::names[criterion];
        const bool met = verdict.met[criterion];
        uimap.image(frame + "c").load(marks + (met ? "VIPGK_gou.png" : "VIPGK_cha.png"));
        explainOnHold(*this, uimap.widget(frame), criteria::remarkOn(criterion, met ? criteria::good : criteria::poor));
    }
    const bool fullMarks = verdict.gjs() >= customers::bestScore;
    uimap.image("Image_commentbg").load(marks + (fullMarks ? "VIPGK_fenshudi02.png" : "VIPGK_fenshudi01.png"));
    uimap.get<DigitLabel>("AtlasLabel_comment").setText(std::to_string(verdict.gjs()));
    uimap["AtlasLabel_comment"].setVisible(!fullMarks);
    for (const char* praise : {"Image_comment10", "ArmatureNode_2"}) uimap[praise].setVisible(fullMarks);
    if (fullMarks) playWithIntro(uimap.get<Armature>("ArmatureNode_2"), "TX_vipsatisfaction");
}

void GukeVipTipLayer::showGifts(const wire::CustomerReply& payment) {
    std::vector<Reward> gifts = rewardsOf(payment.rewards());
    if (payment.vip_gold()) gifts.insert(gifts.begin(), {RW_PROP, PROP_GOLD_ID, payment.vip_gold()});
    uimap["Node_riches"].setVisible(gifts.size() == 1);  // decoration, for which only a single gift leaves room
    Node& list = uimap["ScrollView_1"];
    const double spare = list.size().width - giftCells.cell.width * static_cast<double>(gifts.size());
    if (spare > 0) {
        list.setPosition(list.position() + Vec2{spare / 2, 0});
        list.setSize({list.size().width - spare, list.size().height});
    }
    fillList(list, "VipcustomerUI/Node_gift", gifts, showGift, giftCells);
}
