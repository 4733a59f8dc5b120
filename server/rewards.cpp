#include "server/rewards.h"

#include <algorithm>

#include "server/adorns.h"
#include "server/menus.h"
#include "server/pets.h"
#include "server/props.h"
#include "server/world.h"

namespace {

enum Kind { PET = 1, RECIPE = 2, DECORATION = 4, ITEM = 5, HEAD_ICON = 6, MATERIAL = 8, SKIN = 9 };

constexpr int MAX_BREAKS = 5;

void grantHead(Visit& visit, int icon_id, int seconds) {
    auto& heads = *visit.player.mutable_heads();
    auto head = std::ranges::find(heads, icon_id, &wire::HeadData::icon_id);
    if (head == heads.end()) {
        heads.Add()->set_icon_id(icon_id);
        head = heads.end() - 1;
    } else if (head->end_time() < 0) {
        return;
    }
    head->set_end_time(seconds < 0 ? -1 : std::max(head->end_time(), visit.game.now()) + seconds);
    wire::SNewHead change;
    *change.mutable_head_data() = *head;
    visit.push(change);
}

// A pet the player has already gets better, and in the end is worth badges.
void grantPet(Visit& visit, int pet_id) {
    auto& pets = *visit.player.mutable_pets();
    const auto owned = std::ranges::find(pets, pet_id, &wire::PetData::pet_id);
    if (owned == pets.end()) {
        wire::SNewPet arrival;
        *arrival.mutable_pet_data() = *pets.Add() = newPet(visit.game.tables, visit.player, pet_id);
        visit.push(arrival);
        if (visit.game.tables.st_head.find(pet_id)) grantHead(visit, pet_id, -1);
    } else if (owned->advance() < MAX_BREAKS) {
        owned->set_advance(owned->advance() + 1);
        wire::SPetAdvance change;
        change.mutable_pet_data()->set_pet_id(pet_id);
        change.mutable_pet_data()->set_advance(owned->advance());
        visit.push(change);
    } else {
        give(visit, BADGE, visit.game.tables.st_pet.at(pet_id).number("sell_price"));
    }
}

// A recipe the player knows already comes as its chips.
void grantRecipe(Visit& visit, int menu_id) {
    const auto& recipes = visit.player.recipes();
    if (std::ranges::find(recipes, menu_id, &wire::UnlockMenuData::menu_id) != recipes.end()) {
        const auto& row = visit.game.tables.st_menu.at(menu_id);
        return give(visit, int(row.number("menu_chip_id")), row.number("menu_chip_num"));
    }
    wire::SChangeMenuLevel arrival;
    *arrival.mutable_menu_datas() = *visit.player.add_recipes() = newRecipe(visit.game.tables, menu_id);
    visit.push(arrival);
}

void grantDecoration(Visit& visit, int config_id, int count) {
    wire::SNewAdorn arrival;
    for (int i = 0; i < count; ++i) *arrival.add_adorn_datas() = newAdorn(visit.player, config_id);
    visit.push(arrival);
}

void grantMaterial(Visit& visit, int material_id, int seconds) {
    auto& materials = *visit.player.mutable_materials();
    auto stock = std::ranges::find(materials, material_id, &wire::MaterialData::material_id);
    if (stock == materials.end()) {
        materials.Add()->set_material_id(material_id);
        stock = materials.end() - 1;
    } else if (stock->num() < 0) {
        return;
    }
    stock->set_num(seconds);
    stock->set_time(visit.game.now());
    wire::SAddMaterial change;
    *change.mutable_material_data() = *stock;
    visit.push(change);
}

// A skin may come before its pet, which then brings it along.
void grantSkin(Visit& visit, int skin_id) {
    auto& skins = *visit.player.mutable_skins();
    if (std::ranges::find(skins, skin_id) != skins.end()) return;
    skins.Add(skin_id);
    const int pet_id = petOfSkin(skin_id);
    for (auto& pet : *visit.player.mutable_pets()) {
        if (pet.pet_id() == pet_id) pet.add_skins(skin_id);
    }
    wire::SNewPetSkin arrival;
    arrival.set_pet_id(pet_id);
    arrival.set_skin_id(skin_id);
    visit.push(arrival);
}

}  // namespace

void grant(Visit& visit, int kind, int id, int number) {
    switch (kind) {
        case PET:
            return grantPet(visit, id);
        case RECIPE:
            return grantRecipe(visit, id);
        case DECORATION:
            return grantDecoration(visit, id, number);
        case ITEM:
            return give(visit, id, number);
        case HEAD_ICON:
            return grantHead(visit, id, number);
        case MATERIAL:
            return grantMaterial(visit, id, number);
        case SKIN:
            return grantSkin(visit, id);
        default:
            throw std::runtime_error("reward of unknown kind " + std::to_string(kind));
    }
}
