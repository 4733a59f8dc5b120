#include "app/Menu/DevelopmentSelection.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "menu.pb.h"

namespace {

void listIn(auto& list, const std::vector<recipes::Amount>& amounts) {
    for (const auto [id, number] : amounts) {
        auto& line = *list.Add();
        line.set_material_id(id);
        line.set_num(number);
    }
}

}  // namespace

wire::CDevelopmentMenu DevelopmentSelection::request(int slot, const std::string& name) const {
    wire::CDevelopmentMenu request;
    request.set_menu_id(menu_id);
    listIn(*request.mutable_material_data(), materials);
    listIn(*request.mutable_relish_data(), seasonings);
    request.set_gird_id(slot);
    request.set_name(name);
    return request;
}

std::vector<recipes::Amount> DevelopmentSelection::ingredients() const {
    auto all = materials;
    all.insert(all.end(), seasonings.begin(), seasonings.end());
    return all;
}

std::int64_t DevelopmentSelection::cost() const { return MenuData->getMaterialCost(ingredients()); }

DishPreview::DishPreview(const DevelopmentSelection& selection)
    : after(MenuData->getSaveMenuLv(selection.menu_id)), bestBefore(MenuData->getMenuMaxScore(selection.menu_id)) {
    if (const UnlockMenuData* recipe = MenuData->findMenu(selection.menu_id)) before = {recipe->level, recipe->exp};

    std::vector<recipes::Material> materials;
    for (const auto [id, number] : selection.materials)
        materials.push_back({ConfigData->st_menu_material.find(id), number});
    std::vector<recipes::Seasoning> seasonings;
    for (const auto [id, number] : selection.seasonings) {
        const MaterialRow* row = ConfigData->st_menu_material.find(id);
        seasonings.push_back({row, number, ConfigData->st_menu_material_group.find(row->group_id, selection.menu_id)});
    }

    const MenuRow& menu = *ConfigData->st_menu.find(selection.menu_id);
    const int tooMuch = static_cast<int>(ConfigData->st_const_data.number("match_overthreshold", -10));
    const int plain = recipes::develop(menu, after.level, {}, {}, tooMuch).score;
    const int unseasoned = recipes::develop(menu, after.level, materials, {}, tooMuch).score;
    dish = recipes::develop(menu, after.level, materials, seasonings, tooMuch);
    offer = MenuData->getOffer(selection.menu_id, dish.score, selection.ingredients());
    scores = {plain, unseasoned - plain, dish.score - unseasoned};
}
