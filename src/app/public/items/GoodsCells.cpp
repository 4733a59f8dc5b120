#include "app/public/items/GoodsCells.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/Slots.h"
#include "app/public/items/CellHelper.h"
#include "app/public/items/TipNodeHelper.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ShopTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr Size tileSize{166, 162};
constexpr double widestName = 140, widestNumber = 130, widestTotal = 410, largestTile = 1.55;
constexpr double tallestPicture = 60;  // more than usual
constexpr double tileGap = 10, widestTile = 246, widestPrice = 140;

// Many diamonds lie on a plate, very many fill a pot.
void showHeap(Image& icon, const Reward& goods) {
    constexpr int plateful = 300, potful = 1000, plate = 2, pot = 4;
    const bool diamonds = goods.reward_type == RW_PROP && goods.item_id == PROP_PINK_DIAMOND_ID;
    const bool heaped = diamonds && goods.number >= plateful;
    if (heaped) icon.load(IconPath->payIcon(goods.number >= potful ? pot : plate));
    icon.setSize(heaped ? Size{110, 88} : Size{78, 78});
}

// The picture takes what a tile is wider or higher than in the layout.
void stretch(const LayoutMap& tile, double width, double taller) {
    constexpr double tileHeight = 156, frameHeight = 96, nameHeight = -33, numberHeight = -57;
    tile["Image_tile"].setSize({width, tileHeight + taller});
    tile["Image_quality"].setSize({width, frameHeight + taller});
    tile["Text_name_M"].setPosition(0, nameHeight - taller / 2);
    tile["Text_num_M"].setPosition(0, numberHeight - taller / 2);
    tile["Image_itemIcon"].setScale(1 + taller / frameHeight);
}

void showTile(const LayoutMap& tile, const Reward& goods) {
    showGoodsCell(*tile.root, goods, false);
    showHeap(tile.image("Image_itemIcon"), goods);
    fitWidth(tile.text("Text_name_M"), widestName);
    if (isLent(goods.reward_type)) return;  // these show their days
    tile.text("Text_num_M").setText("X" + CellHelper::digitsOf(goods.number));
    fitWidth(tile.text("Text_num_M"), widestNumber);
}

}  // namespace

void showGoodsCell(Node& cell, const Reward& goods, bool itemFrame) {
    const LayoutMap map = QVutil->createMap(cell);
    const RewardConfigData look = CellHelper::setCell(map, goods.reward_type, goods.item_id, goods.number, itemFrame);
    if (map.find("Text_name_M")) map.text("Text_name_M").setText(look.name);
    TipNodeHelper->registItemTip(map.image("Image_quality"),
                                 {.tipType = goods.reward_type, .item_id = goods.item_id, .nums = goods.number});
}

void showGoodsCells(const LayoutMap& layout, const std::vector<Reward>& goods, bool itemFrame) {
    fillSlots(layout, "FileNode_item", goods,
              [itemFrame](const LayoutMap& cell, const Reward& one) { showGoodsCell(*cell.root, one, itemFrame); });
}

void showGoodsList(Node& view, const std::vector<Reward>& goods) {
    const Size room = view.size();
    const int count = std::max<int>(1, static_cast<int>(goods.size()));
    const int fitting = std::max(1, static_cast<int>(room.width / tileSize.width));
    const int lines = (count + fitting - 1) / fitting, across = (count + lines - 1) / lines;
    const double scale = std::clamp(
        std::min(room.width / (across * tileSize.width), room.height / (lines * tileSize.height)), 1.0, largestTile);
    const double width = std::min(room.width / across / scale - tileGap, widestTile);
    const double taller = std::clamp(room.height / lines / scale - tileSize.height, 0.0, tallestPicture);
    const Size cell{(width + tileGap) * scale, (tileSize.height + taller) * scale};
    const auto show = [=](const LayoutMap& tile, const Reward& item, int index) {
        showTile(tile, item);
        stretch(tile, width, taller);
        const int missing = index / across == lines - 1 ? lines * across - count : 0;
        tile.root->setPosition(tile.root->position() + Vec2{missing * cell.width / 2, 0});
    };
    fillGrid(view, "PresentUI/Node_goodsItem", goods, show,
             {.cell = cell,
              .margin = std::max(0.0, (room.height - lines * cell.height) / 2),
              .across = across,
              .scale = scale});
}

void showPackHero(const LayoutMap& dialog, Node& picture, const std::vector<Reward>& goods) {
    constexpr Vec2 aside{-104, -122};
    constexpr double asideScale = 0.46;
    const auto hero = std::ranges::find(goods, int{RW_HERO}, &Reward::reward_type);
    const PetRow* pet = hero == goods.end() ? nullptr : ConfigData->st_pet.find(hero->item_id);
    if (!pet || !dialog.find("FileNode_hero")) return;
    dialog["FileNode_hero"].setVisible(true);
    picture.setScale(asideScale);
    picture.setPosition(dialog["FileNode_hero"].position() + aside);
    dialog.image("Image_window").load("UI/presentUI/LB_counter3.png");
    const auto portrait = IconPath->loadPetBigModle(pet->pet_id);
    dialog["Node_hero"].addChild(portrait);
    IconPath->changeAction(*portrait);
    dialog.image("Image_heroRarity").load(IconPath->getPetTypeImage(pet->quality));
    dialog.text("Text_heroName").setText(pet->pet_name);
    fitWidth(dialog.text("Text_heroName"), widestName);
}

void centrePrice(Node& button, Node& currency) {
    constexpr double sign = 46, space = 14;
    const LayoutMap parts = QVutil->createMap(button);
    Label& number = parts.text("Text_num");
    fitWidth(number, widestPrice);
    const double price = std::min(number.size().width, widestPrice), caption = parts["Image_buy1"].size().width;
    const double left = (button.size().width - sign - price - space - caption) / 2;
    const auto put = [](Node& part, double x) { part.setPosition(x, part.position().y); };
    put(currency, left + sign / 2 - 2);
    put(number, left + sign + price / 2);
    for (const char* word : {"Image_buy1", "Image_buy2"}) put(parts[word], left + sign + price + space + caption / 2);
}

void showCardTotal(const LayoutMap& dialog, const Reward& daily, int days) {
    dialog.image("Image_total").load(RewardTip->getRewardConfigData(daily.reward_type, daily.item_id).iconImg);
    Label& total = dialog.text("Text_total");
    total.setText(Language->persentui.card_total(days, QVutil->getNumString(daily.number * days)));
    fitWidth(total, widestTotal);
}
