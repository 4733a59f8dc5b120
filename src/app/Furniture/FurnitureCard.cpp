#include "app/Furniture/FurnitureCard.h"

#include <algorithm>
#include <cstdlib>

#include "app/CTAdorn/AttributeTips.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/RoleData.h"
#include "app/IconPath.h"
#include "app/ScreenLayer.h"
#include "app/public/money/Price.h"
#include "app/public/text/TextFit.h"
#include "app/texts/FurnitureTexts.h"
#include "engine/Log.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr Color levelReached{179, 82, 24}, levelMissing{255, 0, 0};
constexpr double widestLimit = 84, widestPrice = 120, widestCost = 104, widestCount = 40;
constexpr double aboveButton = -134, aboveFacts = -94;  // where a card's attributes end
constexpr double attributesMargin = 4, pictureHigh = 160, pictureMargin = 16, largestPicture = 1.2;

void showAttributes(const LayoutMap& card, const FurnitureLevelRow& level) {
    const auto attributes = decorations::attributesOf(level);
    double y = card["Image_shuxingdi"].position().y + firstAttributeRow(level);
    card["Text_plain"].setVisible(std::ranges::none_of(attributes, &decorations::Attribute::kind));
    int slot = 0;
    for (const auto& attribute : attributes) {
        const auto own = [number = std::to_string(++slot)](const char* name) { return name + number; };
        Node& row = card[own("Node_shuxing")];
        row.setVisible(attribute.kind != 0);
        if (attribute.kind == 0) continue;
        row.setPosition(0, std::exchange(y, y - attributeRowHigh));
        showAttribute(attribute, card.image(own("Image_shuxing")), card.image(own("Image_fanwei")));
        // The digit pictures of a gain show "/" as a plus sign, those of a loss show "." as a minus sign.
        auto &gain = card.get<DigitLabel>(own("AtlasLabel_jia")), &loss = card.get<DigitLabel>(own("AtlasLabel_jian"));
        gain.setVisible(attribute.value >= 0);
        loss.setVisible(attribute.value < 0);
        gain.setText(formatted("/{}", std::abs(attribute.value)));
        loss.setText(formatted(".{}", std::abs(attribute.value)));
        card.text(own("Text_fanwei")).setText(std::to_string(attribute.range));
    }
}

// Fills the card from `foot` upwards: the attributes, then the picture in all the room that is left.
void shareRoom(const LayoutMap& card, const FurnitureLevelRow& level, double foot) {
    const double rowsHigh = 2 * (std::max(0.0, firstAttributeRow(level)) + attributesMargin) + attributeRowHigh;
    card["Image_shuxingdi"].setPosition(0, foot + rowsHigh / 2);
    Node &window = card["Image_quality"], &picture = card["Image_furniture"];
    window.setSize({window.size().width, window.position().y - foot - rowsHigh});
    Layouts::arrange(window);
    picture.setScale(std::min(largestPicture, (window.size().height - pictureMargin) / pictureHigh));
}

void showTerms(const LayoutMap& card, const ShopRow& terms) {
    Label& limit = card.text("Text_lvbg");
    limit.setText(Language->furnitureui.level_limit(terms.res_level));
    fitWidth(limit, widestLimit);
    limit.setOutline(RoleData->player_info.ct_level < terms.res_level ? levelMissing : levelReached, 1);
    showPrice(card.text("Text_num"), card.image("Image_gold"), {terms.price_type, terms.price});
    fitWidth(card.text("Text_num"), widestPrice);
}

}  // namespace

FurnitureName nameOf(const FurnitureRow& furniture) {
    const std::string& name = furniture.furniture_name;
    for (const std::string_view dot : {"·", "・"}) {  // Japanese has a dot of its own
        if (const auto at = name.find(dot); at != name.npos) return {name.substr(0, at), name.substr(at + dot.size())};
    }
    return {name, ""};
}

void showFurnitureCard(const LayoutMap& card, const FurnitureEntry& entry, CardKind kind, std::function<void()> look,
                       std::function<void()> act) {
    const FurnitureRow& furniture = *entry.furniture;
    const auto [set, piece] = nameOf(furniture);
    card.text("Text_name").setText(piece.empty() ? set : set + "\n" + piece);
    card.image("Image_quality").load(IconPath->getQualityImage(furniture.furniture_quality));
    card.text("Text_guige").setText(formatted("{}x{}", furniture.furniture_wide, furniture.furniture_long));
    const auto* level =
        decorations::levelRow(ConfigData->st_res_furniture_level.find(furniture.furniture_id), entry.level);
    card.image("Image_furniture").load(level ? IconPath->getDecorationItem(level->pic_id) : "");
    const FurnitureLevelRow effects = level ? *level : FurnitureLevelRow{};
    shareRoom(card, effects, kind == CardKind::goods ? aboveButton : aboveFacts);
    showAttributes(card, effects);

    card["Image_lvbg"].setVisible(kind == CardKind::goods);
    if (kind == CardKind::goods) showTerms(card, *entry.terms);
    card["Image_cost"].setVisible(kind == CardKind::inCart);
    if (kind == CardKind::inCart) {
        showPrice(card.text("Text_cost"), card.image("Image_cost_icon"), {entry.terms->price_type, entry.terms->price});
        fitWidth(card.text("Text_cost"), widestCost);
    }
    card["Image_level"].setVisible(kind == CardKind::stored);
    card.text("Text_level").setText(std::to_string(entry.level));
    card["Button_buyNum"].setVisible(kind != CardKind::goods);
    card.text("Text_buyNum").setText(std::to_string(entry.number));
    fitWidth(card.text("Text_buyNum"), widestCount);

    onTap(card["Image_furniture"], std::move(look));
    for (const auto& [button, shownOn] :
         {std::pair("Button_buy", CardKind::goods), std::pair("Button_lvlup", CardKind::stored),
          std::pair("Button_sellout", CardKind::inCart)}) {
        card[button].setVisible(kind == shownOn);
        onTap(card[button], act);
    }
    card.widget("Button_buy").countEachTap();  // each tap puts one more into the cart
}
