#include "app/Activity/ActivityPropExchange.h"

#include <algorithm>

#include "activity.pb.h"
#include "app/DataCenter/DyActivity.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/events/ItemEvents.h"
#include "app/public/Replies.h"
#include "app/public/dialogs/ErrMessage.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/CellHelper.h"
#include "app/public/items/RewardCells.h"
#include "app/public/items/RewardTip.h"
#include "app/public/money/Price.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ActivityTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

const ActivityPage::Offer offer(PROP_EXCHANGE, shows<ActivityPropExchange>);

using Exchange = ActivityFile::Exchange;

constexpr int host = 6059;
constexpr Size rowRoom{872, 105};
constexpr double widestName = 290;
constexpr Color enough{255, 255, 255}, tooFew{255, 116, 96};

bool isOwned(const Reward& cost) { return Price{cost.item_id, cost.number}.isAffordable(); }

bool isAffordable(const Exchange& row) { return std::ranges::all_of(row.costs, isOwned); }

void exchange(const Exchange& row) {
    if (!isAffordable(row)) return;  // the row already shows in red what is missing
    if (!DyActivity->remaining(row))
        return MoveMessage->show(Language->activityui.activity_PropExchange.exchange_not_num);
    if (isOwnedForEver({row.reward})) return ErrMessage->show(wire::ALREADY_OWNED);
    wire::CDealerItem request;
    request.set_id(row.Id);
    for (const Reward& cost : row.costs) request.add_costs(cost.number);
    NetEngine->sendMessage(request);
}

// Sets the look of a row. Rows look richer further down the list, and the last one is gold.
void showRichness(const LayoutMap& cell, int index, bool last) {
    constexpr int sameLook = 2, richest = 3;
    const std::string look = last ? "last" : std::to_string(std::min(index / sameLook + 1, richest));
    cell.image("Image_di").load("UI/activityUI/exchange/" + look + ".png");
}

void showRow(const LayoutMap& cell, const Exchange& row) {
    int slot = 0;
    for (const Reward& cost : row.costs) {
        Node& item = cell["FileNode_item" + std::to_string(++slot)];
        showReward(item, cost);
        QVutil->createMap(item).text("Text_num_M").setColor(isOwned(cost) ? enough : tooFew);
    }
    showReward(cell["FileNode_item3"], row.reward);
    cell.text("Text_name").setText(RewardTip->getRewardConfigData(row.reward.reward_type, row.reward.item_id).name);
    fitWidth(cell.text("Text_name"), widestName);
    const std::string left = CellHelper::digitsOf(DyActivity->remaining(row));
    cell.text("Text_limitnum").setText(Language->activityui.activity_PropExchange.exchange_times(left));
    onTapOnce(cell["Button_exchange"], [row] { exchange(row); });
}

}  // namespace

ActivityPropExchange::ActivityPropExchange(int active_id) : ActivityPage("ActivityUI/Node_propexchange", active_id) {
    mode_id = showHost(host);
    showCounter(file.iconID.value_or(0));
    showRows();
    listenTo(*this, QvEvent::updatePropExchangeCurrency, [this] { showRows(); });
    onSuccess<wire::SDealerItem>(*this, [this] { celebrate(); });
}

void ActivityPropExchange::showRows() {
    const auto show = [this](const LayoutMap& cell, const Exchange& row, int index) {
        showRichness(cell, index, index + 1 == std::ssize(file.exchanges));
        showRow(cell, row);
    };
    fillList(uimap["ScrollView_1"], "ActivityUI/Node_propexchangeItem", file.exchanges, show,
             {.cell = rowRoom, .margin = 5});
}

void ActivityPropExchange::celebrate() {
    const auto* request = NetEngine->answeredRequest<wire::CDealerItem>();
    const auto row = std::ranges::find(file.exchanges, request ? request->id() : -1, &Exchange::Id);
    if (row == file.exchanges.end()) return;
    showRows();
    RewardTip->addToShow({row->reward}, this);
}
