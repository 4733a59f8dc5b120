#include "app/CTAdorn/UpgradeLayer.h"

#include <algorithm>

#include "adorn.pb.h"
#include "app/CTAdorn/AttributeTips.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/net/NetEngine.h"
#include "app/public/PlayAway.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/text/TextFit.h"
#include "app/texts/FurnitureTexts.h"
#include "engine/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double widestLimit = 80, widestTitle = 400, widestPrice = 104, widestGain = 70;
constexpr double attributesAt = -112;          // in a column
constexpr double countAt = 484, countGap = 6;  // in the lower bar

std::vector<int> idsRaisedWith(const AdornNode& piece) {
    std::vector<int> ids{piece.only_id};
    const auto addLike = [&](const auto& nodes) {
        for (const auto& node : nodes) {
            const bool isLike = node->only_id && node->prop_id == piece.prop_id && node->level == piece.level;
            if (isLike && node != &piece) ids.push_back(node->only_id);
        }
    };
    if (piece.type_id == FURNITURE_FLOOR) addLike(CTTileData->floor_info);
    if (piece.type_id == FURNITURE_WALLPAPER) addLike(CTWallData->Wall_info);
    return ids;
}

int largestGain(const FurnitureLevelRow& from, const FurnitureLevelRow& to) {
    const auto before = decorations::attributesOf(from), after = decorations::attributesOf(to);
    int gain = 0;
    for (std::size_t i = 0; i < after.size(); ++i) gain = std::max(gain, after[i].value - before[i].value);
    return gain;
}

}  // namespace

UpgradeLayer::UpgradeLayer() {
    loadCentered("FurnitureUI/Node_item_upgrade");
    onTapOnce(uimap["Button_buy"], [this] { upgrade(); });
    HideTx();
}

void UpgradeLayer::HideTx() { uimap["ArmatureNode_1"].setVisible(false); }

// ---- what it shows ----

void UpgradeLayer::updateUpgradeUI(const AdornNode& piece) {
    const auto levels = ConfigData->st_res_furniture_level.find(piece.prop_id);
    const FurnitureRow* furniture = ConfigData->st_res_furniture.find(piece.prop_id);
    current = decorations::levelRow(levels, piece.level);
    next = current ? decorations::levelRow(levels, current->furniture_lvl + 1) : nullptr;
    ids.clear();
    if (!furniture || !next) return log("decoration {} has no level {} to be raised from", piece.prop_id, piece.level);
    ids = idsRaisedWith(piece);

    const auto& texts = Language->furnitureui;
    uimap.text("Text_bt").setText(furniture->furniture_name);
    fitWidth(uimap.text("Text_bt"), widestTitle);
    showColumn(QVutil->createMap(uimap["Node_item1"]), *furniture, *current);
    showColumn(QVutil->createMap(uimap["Node_item2"]), *furniture, *next);
    // The pictures of tables and tiles have free space at the top.
    const bool tall = piece.type_id >= FURNITURE_WALLPAPER;
    uimap["Node_item1"].descendant("Image_furniture")->setScale(tall ? 1.15 : 1.45);
    uimap["Node_item2"].descendant("Image_furniture")->setScale(tall ? 1.25 : 1.55);
    const int gain = largestGain(*current, *next);
    uimap["Image_gain"].setVisible(gain > 0);
    uimap.text("Text_gain").setText(formatted("+{}", gain));
    fitWidth(uimap.text("Text_gain"), widestGain);
    const LayoutMap bar = QVutil->createMap(uimap["Image_di3"]);
    bar.text("Text_lvbg").setText(texts.level_limit(next->use_lvl));
    fitWidth(bar.text("Text_lvbg"), widestLimit);
    Label &caption = bar.text("Text_sjnum1_M"), &count = bar.text("Text_sjnum2_M");
    count.setText(std::to_string(ids.size()));
    const double between = countAt + (caption.size().width - count.size().width) / 2;
    caption.setPosition(between - countGap / 2, caption.position().y);
    count.setPosition(between + countGap / 2, count.position().y);
    showPrice(bar.text("Text_num"), bar.image("Image_gold"), price());
    fitWidth(bar.text("Text_num"), widestPrice);
}

void UpgradeLayer::showColumn(const LayoutMap& column, const FurnitureRow& furniture,
                              const FurnitureLevelRow& level) const {
    column.image("Image_quality").load(IconPath->getQualityImage(furniture.furniture_quality));
    column.image("Image_furniture").load(IconPath->getDecorationItem(level.pic_id));
    column.text("Text_guige").setText(formatted("{}x{}", furniture.furniture_wide, furniture.furniture_long));
    column.text("Text_lvbg").setText(std::to_string(level.furniture_lvl));
    double y = attributesAt + firstAttributeRow(level);
    int slot = 0;
    for (const auto& attribute : decorations::attributesOf(level)) {
        Image& icon = column.image(formatted("Image_shuxing{}", ++slot));
        icon.setVisible(attribute.kind != 0);
        if (attribute.kind == 0) continue;
        icon.setPosition(icon.position().x, std::exchange(y, y - attributeRowHigh));
        const LayoutMap row = QVutil->createMap(icon);
        showAttribute(attribute, icon, row.image("Image_fanwei"));
        for (const char* gain : {"Image_up", "Text_2"}) row[gain].setVisible(attribute.value >= 0);
        for (const char* loss : {"Image_down", "Text_1"}) row[loss].setVisible(attribute.value < 0);
        for (const char* amount : {"Text_1", "Text_2"}) row.text(amount).setText(std::to_string(attribute.value));
        row.text("Text_fanwei").setText(std::to_string(attribute.range));
    }
}

// ---- raising ----

Price UpgradeLayer::price() const { return {next->prop_id, next->prop_num * std::ssize(ids)}; }

void UpgradeLayer::upgrade() {
    if (ids.empty() || !isMeetLevel()) return;
    const Price cost = price();
    const bool diamondsHelp = cost.prop_id == PROP_ADORN_COIN_ID && !cost.isAffordable() &&
                              PropData->getPropNumsAddPinkDiamond(cost.prop_id) >= cost.amount;
    if (diamondsHelp) {
        ask(*this, Language->furnitureui.furniture_coin_pink_diamond,
            [this, raised = ids] { sendUpgradeMessage(raised); });
    } else if (checkPrice(cost)) {
        sendUpgradeMessage(ids);
    }
}

bool UpgradeLayer::isMeetLevel() const {
    const auto& texts = Language->furnitureui;
    const bool tooEarly = next->use_lvl > RoleData->player_info.ct_level;
    if (!tooEarly && next != current) return true;
    MoveMessage->show(tooEarly ? texts.not_ct_level(next->use_lvl) : texts.item_max_level);
    return false;
}

void UpgradeLayer::sendUpgradeMessage(const std::vector<int>& raised) {
    wire::CAdornLevelUp request;
    request.mutable_id()->Add(raised.begin(), raised.end());
    NetEngine->sendMessage(request);
    playAndHide(uimap.get<Armature>("ArmatureNode_1"), "TX_decolvup");
}
