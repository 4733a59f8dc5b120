#include "app/Furniture/SellLayer.h"

#include <algorithm>
#include <array>

#include "adorn.pb.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/Edition.h"
#include "app/QVutil.h"
#include "app/events/FurnitureEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/items/RewardTip.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Text.h"

namespace {
constexpr double widestSum = 170, gap = 10;
}

SellLayer::SellLayer(const FurnitureRow& furniture, int level, int maxNums)
    : CountDialog(darkened, maxNums, maxNums, true), furniture(furniture), level(level) {
    on(QvEvent::saleAdorn, [this] { saleAdorn(); });
    showPiece(furniture, level);
    showCount();
    showEffect();
}

void SellLayer::showCount() {
    CountDialog::showCount();
    uimap.text("Text_money_num").setText(QVutil->getNumString(std::int64_t{count} * furniture.sell_price));
    fitWidth(uimap.text("Text_money_num"), widestSum);

    // Coin, sum and words form one sentence, which is centred on the sheet. Only in Korean do the words come last.
    std::array parts{&uimap["Image_pricestyle"], &uimap["Text_money_num"], &uimap["Text_money"]};
    if (!edition().sumFirst) std::ranges::rotate(parts, parts.end() - 1);
    double width = -gap;
    for (const Node* part : parts) width += part->boundingBox().width + gap;
    double x = uimap["Image_baseMap_02"].position().x - width / 2;
    for (Node* part : parts) {
        part->setAnchor({0, 0.5});
        part->setPosition(x, part->position().y);
        x += part->boundingBox().width + gap;
    }
}

// Leaves out copies that the player has taken off the map but not saved: for the server they are still in the
// restaurant, and one of them might be its only stove.
std::vector<int> SellLayer::idsToSell(int config_id, int level) {
    auto ids = CTAdornData->getBagsId(config_id, level);
    std::erase_if(ids, [](int id) { return CTAdornData->OnMap_Adorn_Data.contains(id); });
    return ids;
}

void SellLayer::confirm() {
    auto ids = idsToSell(furniture.furniture_id, level);
    if (ids.empty()) return dismiss();
    ids.resize(std::min(ids.size(), static_cast<std::size_t>(count)));
    offered = static_cast<int>(ids.size());
    wire::CSaleAdorn request;
    request.mutable_ids()->Add(ids.begin(), ids.end());
    NetEngine->sendMessage(request);
}

void SellLayer::saleAdorn() {
    if (!offered) return;
    RewardTip->addToShow(RW_PROP, PROP_GOLD_ID, std::int64_t{std::exchange(offered, 0)} * furniture.sell_price,
                         parent());
    close();
}
