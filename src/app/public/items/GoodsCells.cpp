#include "app/public/items/GoodsCells.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/public/items/CellHelper.h"
#include "app/public/items/TipNodeHelper.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ShopTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr Size lineSize{516, 76};
constexpr double widestName = 250, widestNumber = 150, widestTotal = 410;

// Fills a line of the list. A line without goods stays blank.
void showLine(const LayoutMap& line, const Reward& goods) {
    line["Node_goods"].setVisible(goods.reward_type != 0);
    if (goods.reward_type == 0) return;
    showGoodsCell(*line.root, goods, false);
    fitWidth(line.text("Text_name_M"), widestName);
    Label& number = line.text("Text_num_M");
    if (!isLent(goods.reward_type)) number.setText("X" + std::to_string(goods.number));  // lent goods show their days
    fitWidth(number, widestNumber);
}

}  // namespace

void showGoodsCell(Node& cell, const Reward& goods, bool itemFrame) {
    const LayoutMap map = QVutil->createMap(cell);
    const RewardConfigData look = CellHelper::setCell(map, goods.reward_type, goods.item_id, goods.number, itemFrame);
    if (map.find("Text_name_M")) map.text("Text_name_M").setText(look.name);
    TipNodeHelper->registItemTip(map.image("Image_quality"),
                                 {.tipType = goods.reward_type, .item_id = goods.item_id, .nums = goods.number});
}

void showGoodsList(Node& view, const std::vector<Reward>& goods) {
    std::vector<Reward> lines = goods;
    lines.resize(std::max(goods.size(), static_cast<std::size_t>(view.size().height / lineSize.height)));
    fillList(view, "PresentUI/Node_goodsItem", lines, showLine, {.cell = lineSize});
}

void showPackHero(const LayoutMap& dialog, Node& picture, const std::vector<Reward>& goods) {
    constexpr Vec2 aside{-104, -122};
    constexpr double asideScale = 0.46, widestHero = 140;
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
    fitWidth(dialog.text("Text_heroName"), widestHero);
}

void centrePrice(Node& button, Node& currency) {
    constexpr double sign = 46, space = 14, rim = 16;
    const LayoutMap parts = QVutil->createMap(button);
    Label& number = parts.text("Text_num");
    const double caption = parts["Image_buy1"].size().width, room = button.size().width - sign - space - caption;
    fitWidth(number, room - 2 * rim);
    const double price = std::min(number.size().width, room - 2 * rim), left = (room - price) / 2;
    const auto put = [](Node& part, double x) { part.setPosition(x, part.position().y); };
    put(currency, left + sign / 2 - 2);
    put(number, left + sign + price / 2);
    for (const char* word : {"Image_buy1", "Image_buy2"}) put(parts[word], left + sign + price + space + caption / 2);
}

void showCardTotal(const LayoutMap& dialog, const Reward& daily, int days) {
    dialog.image("Image_total").load(RewardTip->getRewardConfigData(daily.reward_type, daily.item_id).iconImg);
    Label& total = dialog.text("Text_total");
    total.setText(Language->persentui.card_total(days, std::to_string(daily.number * days)));
    fitWidth(total, widestTotal);
}
