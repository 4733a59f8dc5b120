#include "app/Activity/ActivityPropExchange.h"

#include <algorithm>

#include "activity.pb.h"
#include "app/DataCenter/DyActivity.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/events/ItemEvents.h"
#include "app/public/MoveMessage.h"
#include "app/public/Price.h"
#include "app/public/Replies.h"
#include "app/public/RewardCells.h"
#include "app/public/RewardTip.h"
#include "app/texts/ActivityTexts.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

using Exchange = ActivityFile::Exchange;

constexpr int host = 6059;
constexpr Size rowRoom{730, 125};
constexpr Color enough{255, 255, 255}, tooFew{255, 110, 96};

bool isOwned(const Reward& cost) { return Price{cost.item_id, cost.number}.isAffordable(); }

void exchange(const Exchange& row) {
    if (const auto lacking = std::ranges::find_if_not(row.costs, isOwned); lacking != row.costs.end())
        return MoveMessage->show(
            Language->not_enough_prop(RewardTip->getRewardConfigData(RW_PROP, lacking->item_id).name));
    if (!DyActivity->remaining(row))
        return MoveMessage->show(Language->activityui.activity_PropExchange.exchange_not_num);
    wire::CDealerItem request;
    request.set_id(row.Id);
    NetEngine->sendMessage(request);
}

void showRow(const LayoutMap& cell, const Exchange& row) {
    int slot = 0;
    for (const Reward& cost : row.costs) {
        Node& item = cell["FileNode_item" + std::to_string(++slot)];
        showReward(item, cost);
        QVutil->createMap(item).text("Text_num_M").setColor(isOwned(cost) ? enough : tooFew);
    }
    showReward(cell["FileNode_item3"], row.reward);
    const std::string left = QVutil->getNumString(DyActivity->remaining(row));
    cell.text("Text_limitnum").setText(Language->activityui.activity_PropExchange.exchange_times(left));
    onTap(cell["Button_exchange"], [row] { exchange(row); });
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
    fillList(uimap["ScrollView_1"], "ActivityUI/Node_propexchangeItem", file.exchanges, showRow, {.cell = rowRoom});
}

void ActivityPropExchange::celebrate() {
    const auto* request = NetEngine->answeredRequest<wire::CDealerItem>();
    const auto row = std::ranges::find(file.exchanges, request ? request->id() : -1, &Exchange::Id);
    if (row == file.exchanges.end()) return;
    showRows();
    RewardTip->addToShow({row->reward}, this);
}
