#include "app/Activity/ActivityPay.h"

#include <algorithm>

#include "activity.pb.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/Ways.h"
#include "app/events/ActivityEvents.h"
#include "app/public/Countdown.h"
#include "app/public/Replies.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/GoodsCells.h"
#include "app/public/items/RewardTip.h"
#include "app/texts/ActivityTexts.h"
#include "engine/Log.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Bars.h"

using namespace engine;

namespace {

const ActivityPage::Offer pack(PAY, shows<ActivityPay>), rebate(PUBLIC_BETA, shows<ActivityPublicBeta>);

constexpr int rebateHost = 600102;
constexpr double milestonePitch = 130;
constexpr Size goodsSize{170, 164};
constexpr double goodsScale = 1.5, goodsMargin = 20;
constexpr int goodsAcross = 4;

std::vector<Reward> rewardsOfTier(const ActivityPayRow& tier) {
    return rewardsOf(ConfigData->st_reward.find(tier.reward_id));
}

// Returns how far the bar is filled. Every tier has an equal share of it.
double percentPaid() {
    double sum = 0;
    int before = 0;
    for (const auto& tier : ConfigData->st_activity_pay) {
        sum += barPercent(std::max<std::int64_t>(DyActivity->residentPayCharge - before, 0), tier.diamond - before);
        before = tier.diamond;
    }
    return sum / static_cast<double>(ConfigData->st_activity_pay.size());
}

void claimTier(int tier) {
    wire::CGiveResidentPayReward request;
    request.set_id(tier);
    NetEngine->sendMessage(request);
}

// Opens the diamond shop during the seven days. Afterwards, the page stays only for rewards that are still to be
// claimed.
void goPay() {
    DyActivity->isSevenOpenResidentPay() ? Ways::diamondShop() : MoveMessage->show(Language->activityui.pack_is_over);
}

void claimRebate() {
    const auto& texts = Language->activityui.activity_Public;
    if (!DyActivity->publicBetaPayRMB) return MoveMessage->show(texts.not_pay_toTime);
    if (DyActivity->give_uuid_pay) return MoveMessage->show(texts.get_reward_again);
    NetEngine->sendMessage(wire::CGiveUUIDPay());
}

}  // namespace

ActivityPay::ActivityPay() : ActivityPage("ActivityUI/Node_accumulationpay"), pages(uimap.get<PageView>("PageView_1")) {
    mode_id = showHost();
    for (const auto& tier : ConfigData->st_activity_pay) {
        addTierPage(tier);
        addMilestone(tier);
    }
    pages.onTurned([this] { scrollToPageOfIndex(pages.currentPage()); });
    onEachTap(uimap["Button_left"], [this] { scrollToPageOfIndex(pages.currentPage() - 1); });
    onEachTap(uimap["Button_right"], [this] { scrollToPageOfIndex(pages.currentPage() + 1); });
    listenTo(*this, QvEvent::updatePayActivity, [this] { showFirstClaimable(); });
    onSuccess<wire::SGiveResidentPayReward>(*this, [this] { celebrate(); });
    showFirstClaimable();
    if (!DyActivity->isSevenOpenResidentPay()) return;
    countDown(*this, DyActivity->getResidentPaySevenTime(), [](std::int64_t) {}, [this] { showFirstClaimable(); });
}

void ActivityPay::addTierPage(const ActivityPayRow& tier) {
    const LayoutMap cell = payCells.emplace_back(QVutil->createCellNode("ActivityUI/Node_accumulationpay1"));
    const auto page = make<Panel>();
    page->setSize(pages.size());
    page->setName(formatted("Page_{}", tier.config_id));
    cell.root->setPosition(pages.size().width / 2, pages.size().height / 2);
    page->addChild(cell.root);
    pages.addPage(page);

    const auto picture = [&tier](std::string_view pattern) {
        return IconPath->ifThere(formatted(pattern, tier.config_id));
    };
    cell.image("Image_tittlenum").load(picture("UI/activityUI/XFLB_pay{}.png"));
    cell.image("Image_di1").load(picture("UI/activityUI/word/XFLB_prop{}.png"));
    fillGrid(cell["ScrollView_1"], "PresentUI/Node_payItem", rewardsOfTier(tier),
             [](const LayoutMap& goods, const Reward& reward) { showGoodsCell(*goods.root, reward, false); },
             {.cell = goodsSize, .margin = goodsMargin, .across = goodsAcross, .scale = goodsScale});
    showCountdown(cell.text("Text_time"), DyActivity->getResidentPaySevenTime());
    onTap(cell["Button_get"], [id = tier.config_id] { claimTier(id); });
    onTapOnce(cell["Button_goto"], goPay);
}

void ActivityPay::addMilestone(const ActivityPayRow& tier) {
    const LayoutMap milestone = milestones.emplace_back(QVutil->createCellNode("ActivityUI/Node_milestone"));
    milestone.root->setPosition(milestonePitch * static_cast<double>(milestones.size()), 0);
    milestone.image("Image_gift").load(IconPath->ifThere(formatted("UI/activityUI/milestone/{}.png", tier.config_id)));
    milestone.text("Text_diamond").setText(std::to_string(tier.diamond));
    uimap["Node_milestones"].addChild(milestone.root);
}

void ActivityPay::showStandings() {
    uimap.text("Text_costnum_M").setText(std::to_string(DyActivity->residentPayCharge));
    uimap.get<LoadingBar>("LoadingBar_paid").setPercent(percentPaid());
    auto cell = payCells.begin(), milestone = milestones.begin();
    for (const auto& tier : ConfigData->st_activity_pay) {
        const bool claimed = DyActivity->isGetReward(tier.config_id);
        const bool reached = DyActivity->residentPayCharge >= tier.diamond;
        (*cell)["Button_get"].setVisible(!claimed && reached);
        (*cell)["Button_goto"].setVisible(!claimed && !reached);
        (*milestone++)["Image_taken"].setVisible(claimed);
        (*cell++)["Image_complete"].setVisible(claimed);
    }
}

void ActivityPay::showFirstClaimable() {
    showStandings();
    scrollToPageOfIndex(std::max(DyActivity->claimableTier(), 1) - 1);
}

void ActivityPay::scrollToPageOfIndex(int index) {
    const ActivityPayRow* tier = ConfigData->st_activity_pay.find(index + 1);
    if (!tier) return;
    pages.turnTo(index);
    for (const LayoutMap& milestone : milestones)
        milestone["Image_glow"].setVisible(&milestone - milestones.data() == index);
    showPicture("Image_background", IconPath->activityBgImg(tier->config_id));
    describe(Language->activityui.paysDesc[tier->config_id]);
    uimap["Button_left"].setVisible(index > 0);
    uimap["Button_right"].setVisible(tier != &ConfigData->st_activity_pay.back());
}

void ActivityPay::celebrate() {
    const auto* request = NetEngine->answeredRequest<wire::CGiveResidentPayReward>();
    const ActivityPayRow* tier = request ? ConfigData->st_activity_pay.find(request->id()) : nullptr;
    if (!tier) return;
    RewardTip->addToShow(rewardsOfTier(*tier), this);
    showStandings();
    scrollToPageOfIndex(pages.currentPage() + 1);
}

// ---- the rebate ----

ActivityPublicBeta::ActivityPublicBeta() : ActivityPage("ActivityUI/Node_backdiamond") {
    showHost(rebateHost);
    describe(Language->activityui.host_of_rebate);
    const std::int64_t paid = DyActivity->publicBetaPayRMB;
    uimap.text("Text_paynum_M").setText(std::to_string(paid));
    uimap.get<DigitLabel>("AtlasLabel_1").setText(std::to_string(paid * rebateDiamonds));
    onCaptionedTap("Button_get", claimRebate);
    listenTo(*this, QvEvent::updatePublicBeta, [this] { updateGetButtonState(); });
    updateGetButtonState();
}

void ActivityPublicBeta::updateGetButtonState() {
    const bool claimable = DyActivity->publicBetaPayRMB > 0 && !DyActivity->give_uuid_pay;
    uimap.widget("Button_get").setBright(claimable);
    for (const char* caption : {"Text_word1", "Text_word2"}) uimap.image(caption).setGrey(!claimable);
}
