#include "app/Furniture/SellLayer.h"

#include <algorithm>
#include <array>

#include "adorn.pb.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/QVutil.h"
#include "app/events/FurnitureEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/MoveMessage.h"
#include "app/public/RewardTip.h"
#include "app/public/TextFit.h"
#include "app/texts/FurnitureTexts.h"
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

    // Coin, sum and words are one sentence, in the middle of the sheet.
    const std::array parts{&uimap["Image_pricestyle"], &uimap["Text_money_num"], &uimap["Text_money"]};
    double width = -gap;
    for (const Node* part : parts) width += part->boundingBox().width + gap;
    double x = uimap["Image_baseMap_02"].position().x - width / 2;
    for (Node* part : parts) {
        part->setAnchor({0, 0.5});
        part->setPosition(x, part->position().y);
        x += part->boundingBox().width + gap;
    }
}

void SellLayer::confirm() {
    const auto ids = CTAdornData->getBagsId(furniture.furniture_id, level, count);
    if (ids.empty()) return dismiss();
    // For the server it stands in the restaurant until the editing is saved, and might be the only stove.
    if (std::ranges::any_of(ids, [](int id) { return CTAdornData->OnMap_Adorn_Data.contains(id); }))
        return MoveMessage->show(Language->furnitureui.not_save_furniture);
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
