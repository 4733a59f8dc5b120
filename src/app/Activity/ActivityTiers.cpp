#include "app/Activity/ActivityTiers.h"

#include <algorithm>

#include "activity.pb.h"
#include "app/DataCenter/DyActivity.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/Mission/BaseMissionLayer.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/Slots.h"
#include "app/Ways.h"
#include "app/events/ActivityEvents.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/Replies.h"
#include "app/public/items/CellHelper.h"
#include "app/public/items/RewardCells.h"
#include "app/public/items/RewardTip.h"
#include "app/public/money/Price.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ActivityTexts.h"
#include "engine/Log.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Bars.h"

using namespace engine;

namespace {

const ActivityPage::Offer payments(TOTAL_PAY, shows<ActivityTotalPay>), spending(TOTAL_CONSUME, shows<ActivityConsume>),
    singlePayments(SINGLE_PAY, shows<ActivitySinglePay>);

constexpr Size rowRoom{872, 112};
constexpr double widestTitle = 220, widestThreshold = 180, rewardScale = 1.06, tightScale = 0.84;
constexpr double iconWidth = 81;
constexpr int richestStub = 4, largestHeap = 7;

// Each tier looks richer than the one before it, and the last is gold.
void showRichness(const LayoutMap& row, int number, bool last) {
    const std::string stub = last ? "last" : std::to_string(std::min(number, richestStub));
    row.image("Image_bg1").load("UI/activityUI/tier/" + stub + ".png");
    row.image("Image_heap").load(IconPath->payIcon(last ? largestHeap : std::min(number + 1, largestHeap - 1)));
}

}  // namespace

ActivityTiers::ActivityTiers(int active_id, int active_type, std::string_view rowLayout, News news)
    : ActivityPage("ActivityUI/Node_timeMission1", active_id) {
    showPicture("Image_title", formatted("UI/activityUI/head/{}.png", active_type));
    showPicture("Image_prize", formatted("UI/activityUI/prize/{}.png", active_type));
    showHost();
    const auto showTiers = [this, rowLayout](int changed) {
        if (changed && changed != this->active_id) return;
        const auto show = [this](const LayoutMap& row, const Tier& tier, int index) {
            showRichness(row, index + 1, index + 1 == std::ssize(file.tiers));
            showRow(row, tier);
        };
        fillList(uimap["ScrollView_1"], rowLayout, file.tiers, show, {.cell = rowRoom, .margin = 7});
    };
    for (const auto& event : news) listenTo(*this, event, showTiers);
}

template <class Request>
void ActivityTiers::ask() {
    Request request;
    request.set_active_id(active_id);
    NetEngine->sendMessage(request);
}

void ActivityTiers::showRow(const LayoutMap& row, const Tier& tier) {
    const auto [reached, of, state] = standingIn(tier);
    row.text("Text_2_M").setText(CellHelper::digitsOf(tier.threshold));
    fitWidth(row.text("Text_2_M"), widestThreshold);
    row.text("Text_jindu1_M").setText(CellHelper::digitsOf(reached));
    row.text("Text_jindu2_M").setText(CellHelper::digitsOf(of));
    fitCounts(row);
    row.get<LoadingBar>("LoadingBar_1").setPercent(barPercent(reached, of));
    showRewardsOf(row, tier);

    row["Button_goto"].setVisible(state == State::go);
    row["Button_get"].setVisible(state == State::claim);
    row["Image_complete"].setVisible(state == State::done);
    onTapOnce(row["Button_goto"], [this] { goEarn(); });
    onTap(row["Button_get"], [this, tier] { claim(tier); });
}

void ActivityTiers::goEarn() { Ways::diamondShop(); }

// ---- running totals ----

TotalBaseLayer::TotalBaseLayer(int active_id, int active_type, std::string title, News news)
    : ActivityTiers(active_id, active_type, "ActivityUI/Node_totalRechange", news), title(std::move(title)) {
    mode_id = usualHost;
}

ActivityTiers::Standing TotalBaseLayer::standingIn(const Tier& tier) const {
    auto& progress = DyActivity->progress[active_id];
    const auto reached = std::clamp<std::int64_t>(progress.total, 0, tier.threshold);
    if (progress.tiers[tier.threshold].is_get) return {reached, tier.threshold, State::done};
    return {reached, tier.threshold, reached == tier.threshold ? State::claim : State::go};
}

void TotalBaseLayer::showRewardsOf(const LayoutMap& row, const Tier& tier) {
    row.text("Text_1_M").setText(title);
    fitWidth(row.text("Text_1_M"), widestTitle);
    const std::string counted = IconPath->getPropIcon(file.costType.value_or(PROP_PINK_DIAMOND_ID));
    if (!counted.empty()) row.image("Image_fenzuan1").load(counted);
    if (file.costType == PROP_GOLD_ID) row.image("Image_heap").load("UI/activityUI/tier/gold.png");
    fillSlots(row, "FileNode_", tier.reward,
              [](const LayoutMap& cell, const Reward& reward) { showReward(*cell.root, reward); });
}

template <class Request>
void TotalBaseLayer::send(const Tier& tier) {
    Request request;
    request.set_active_id(active_id);
    request.set_num(tier.threshold);
    NetEngine->sendMessage(request);
}

template <class Request, class Reply>
void TotalBaseLayer::celebrateClaims() {
    onSuccess<Reply>(*this, [this] {
        const auto* request = NetEngine->answeredRequest<Request>();
        if (!request || request->active_id() != active_id) return;
        const auto tier = std::ranges::find(file.tiers, request->num(), &Tier::threshold);
        if (tier != file.tiers.end()) RewardTip->addToShow(tier->reward, this);
    });
}

ActivityTotalPay::ActivityTotalPay(int active_id)
    : TotalBaseLayer(active_id, TOTAL_PAY, Language->activityui.activity_TotalPay.pay_total_title,
                     {QvEvent::GetAddPay, QvEvent::UpdateAddPay, QvEvent::GiveAddPayReward}) {
    celebrateClaims<wire::CGiveAddPayReward, wire::SGiveAddPayReward>();
    ask<wire::CGetAddPay>();
}

void ActivityTotalPay::claim(const Tier& tier) { send<wire::CGiveAddPayReward>(tier); }

ActivityConsume::ActivityConsume(int active_id)
    : TotalBaseLayer(active_id, TOTAL_CONSUME, Language->activityui.activity_TotalConsume.consume_total_title,
                     {QvEvent::GetConsume, QvEvent::UpdateConsume, QvEvent::GiveConsumeReward}) {
    celebrateClaims<wire::CGiveConsumeReward, wire::SGiveConsumeReward>();
    ask<wire::CGetConsume>();
}

void ActivityConsume::claim(const Tier& tier) { send<wire::CGiveConsumeReward>(tier); }

void ActivityConsume::goEarn() {
    FastSkipHelper->skipLB(Language->activityui.activity_TotalConsume.go_to_persent_title,
                           tabThatTakes(file.costType.value_or(PROP_PINK_DIAMOND_ID)).value_or(LB_PINK));
}

// ---- single payments ----

ActivitySinglePay::ActivitySinglePay(int active_id)
    : ActivityTiers(active_id, SINGLE_PAY, "ActivityUI/Node_singleRechange",
                    {QvEvent::GetOnePay, QvEvent::UpdateOnePay}) {
    ask<wire::CGetOnePay>();
}

// The bar shows how often the reward was claimed, not how often it was earned.
ActivityTiers::Standing ActivitySinglePay::standingIn(const Tier& tier) const {
    const auto counts = DyActivity->progress[active_id].tiers[tier.threshold];
    const int claimed = counts.is_get, earned = std::min(counts.cur_num, tier.times);
    if (claimed < earned) return {claimed, tier.times, State::claim};
    return {claimed, tier.times, claimed == earned && earned < tier.times ? State::go : State::done};
}

void ActivitySinglePay::showRewardsOf(const LayoutMap& row, const Tier& tier) {
    const auto show = [](const LayoutMap& cell, const Reward& reward) { showReward(*cell.root, reward); };
    const ListShape roomy{.gap = 10, .margin = 3, .scale = rewardScale},
        tight{.gap = 3, .margin = 1, .scale = tightScale};
    ListShape shape = tier.reward.size() > 3 ? tight : roomy;
    Node& strip = row["ScrollView_1"];
    if (tier.reward.size() == 1 && edition().centersLoneReward)
        shape.margin = (strip.size().width - iconWidth * rewardScale) / 2;
    fillList(strip, "ItemIcon", tier.reward, show, shape).jumpToStart();
}

void ActivitySinglePay::claim(const Tier& tier) {
    wire::CGiveOnePayReward request;
    request.set_active_id(active_id);
    request.set_id(tier.threshold);
    NetEngine->sendMessage(request);
}
