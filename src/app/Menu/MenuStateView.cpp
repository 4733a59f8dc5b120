#include "app/Menu/MenuStateView.h"

#include <algorithm>
#include <array>
#include <set>
#include <string>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/IconPath.h"
#include "app/public/items/TipNodeHelper.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr const char* attributeTexts[] = {"Text_color_M", "Text_smell_M", "Text_taste_M", "Text_num_M", "Text_shape_M"};
constexpr const char* tasteRows[] = {"Image_sour", "Image_sweet", "Image_spicy", "Image_saulty", "Image_fresh"};
constexpr double absentTaste = 110;  // opacity

// Returns the position of `points` on the track of a taste.
Vec2 placeOn(const Node& row, double points) {
    const Rect track = row.child("Image_1")->boundingBox();
    return {track.x + track.width * points / highestTaste, track.y + track.height / 2};
}

// Marks a range of a taste with pips of two points each. Where the range begins or ends in the middle of a pip, only
// half of the pip shows.
void addPips(Node& row, const TasteRange& range) {
    const int first = range.min / 2 + 1, last = (std::min(range.max, highestTaste) + 1) / 2;
    for (int i = first; i <= last; ++i) {
        const double shift = i == first && range.min % 2 ? 0.5 : i == last && range.max % 2 ? -0.5 : 0;
        const auto pip = make<Image>("UI/menuUI/menuSetUI_lfs.png");
        pip->setName("pip");
        pip->setPosition(placeOn(row, 2 * i - 1 + shift));
        pip->setScale(shift != 0 ? 0.5 : 1, 1);
        row.addChild(pip);
    }
}

}  // namespace

void showTaste(Node& row, int points) {
    constexpr double middleOfPlace = 0.5;
    Node& star = *row.child("Image_2");
    star.setVisible(points > 0);
    star.setPosition(placeOn(row, std::min(points, highestTaste) - middleOfPlace).x, star.position().y);
    row.setOpacity(points > 0 ? 255 : absentTaste);
}

MenuStateView::MenuStateView(Node& leida) : map(Ref<Node>(&leida)) { clean(); }

void MenuStateView::clean() {
    for (const char* name : attributeTexts) {
        map.text(name).setText("0");
        map[name].child("Text_lvlscore")->setVisible(false);
    }
    for (const char* name : tasteRows) {
        showTaste(map[name], 0);
        while (Node* pip = map[name].child("pip")) pip->removeFromParent();
    }
}

void MenuStateView::initCustomerInfoView(const recipes::Attributes& wishes) {
    clean();
    show(wishes, {}, 0);
    const ChapterRow* chapter = ConfigData->st_chapter.find(RoleData->player_info.chapter_id);
    if (!chapter) return;
    const auto ranges = tasteRanges(*chapter);
    for (std::size_t i = 0; i < ranges.size(); ++i) addPips(map[tasteRows[i]], ranges[i]);
}

void MenuStateView::initFoodMenuInfoView(int menu_id, int gird_id) {
    clean();
    const FoodData* dish = MenuData->findFood(menu_id, gird_id);
    if (dish) show(dish->attributes, dish->tastes, MenuData->getMenuLevelScore(menu_id));
}

void MenuStateView::show(const recipes::Attributes& attributes, const Tastes& tastes, int bonus) {
    for (std::size_t i = 0; i < attributes.size(); ++i) {
        Label& number = map.text(attributeTexts[i]);
        number.setText(std::to_string(attributes[i] - bonus));
        fitText(number);
        auto& share = dynamic_cast<Label&>(*number.child("Text_lvlscore"));
        share.setVisible(bonus > 0);
        share.setText("+" + std::to_string(bonus));
    }
    for (std::size_t i = 0; i < tastes.size(); ++i) showTaste(map[tasteRows[i]], tastes[i]);
}

void MaterialCells::show(std::span<const recipes::Amount> materials) const {
    const bool onCard = place == Place::card;
    std::size_t used[2] = {0, 0};
    std::set<int> seen;
    for (const auto& [id, number] : materials) {
        const MaterialRow* row = ConfigData->st_menu_material.find(id);
        if (!row || (onCard && !seen.insert(id).second)) continue;
        const int kind = row->type == MenuDataModule::RELISH;
        if (used[kind] == cells[kind].size()) continue;
        const LayoutMap& cell = cells[kind][used[kind]++];
        cell.image("Image_quality")
            .load(onCard ? IconPath->getSmallQualityImage(row->quality) : IconPath->getPropQuality(row->quality));
        cell.image("Image_material").load(IconPath->getPropIcon(row->icon_id));
        cell.text("Text_num_M").setText("X" + std::to_string(number));
        TipNodeHelper->registItemTip(cell.widget("Image_quality"),
                                     {RW_MATERIALS, id, MenuData->getMaterialUseLimitTime(id)});
    }
    for (const int kind : {0, 1}) {
        for (std::size_t i = 0; i < cells[kind].size(); ++i) cells[kind][i].root->setVisible(i < used[kind]);
    }
}
