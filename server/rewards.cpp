#include "server/rewards.h"

#include <algorithm>

#include "engine/Strings.h"
#include "rules/Days.h"
#include "rules/formulas/Kitchen.h"
#include "rules/formulas/Pets.h"
#include "rules/formulas/Recipes.h"
#include "server/adorns.h"
#include "server/dice.h"
#include "server/edition.h"
#include "server/heads.h"
#include "server/mails.h"
#include "server/pets.h"
#include "server/props.h"
#include "server/recipes.h"
#include "server/world.h"

namespace {

// Gives the player an item or a currency. What the purse has no room for waits in the mailbox.
void grantProp(Visit& visit, int prop_id, int number) {
    const auto fitting = static_cast<int>(std::min<std::int64_t>(number, roomFor(visit, prop_id)));
    if (fitting) give(visit, prop_id, fitting);
    if (fitting < number) keepInMail(visit, reward(RW_PROP, prop_id, number - fitting));
}

// A pet that the player already has advances instead. Once it can't advance any further, it is worth badges.
void grantPet(Visit& visit, int pet_id) {
    auto& pets = *visit.player.mutable_pets();
    const auto owned = std::ranges::find(pets, pet_id, &wire::PetData::pet_id);
    if (owned == pets.end()) {
        wire::SNewPet arrival;
        *arrival.mutable_pet_data() = *pets.Add() = newPet(visit.game.tables, visit.player, pet_id);
        visit.push(arrival);
        grantPortrait(visit, pet_id);
    } else if (owned->advance() < Max_Break_level) {
        owned->set_advance(owned->advance() + 1);
        wire::SPetAdvance change;
        change.mutable_pet_data()->set_pet_id(pet_id);
        change.mutable_pet_data()->set_advance(owned->advance());
        visit.push(change);
    } else {
        grantProp(visit, PROP_ZELK_COIN_ID, visit.game.tables.st_pet.at(pet_id).sell_price);
    }
}

// A recipe the player knows already comes as its chips.
void grantRecipe(Visit& visit, int menu_id) {
    const auto& recipes = visit.player.recipes();
    if (std::ranges::find(recipes, menu_id, &wire::UnlockMenuData::menu_id) != recipes.end()) {
        const auto& row = visit.game.tables.st_menu.at(menu_id);
        return grantProp(visit, row.menu_chip_id, row.menu_chip_num);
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

void repay(Visit& visit, const std::string& prize, int prop_id, std::int64_t count) {
    sendMail(visit,
             {"이미 가지고 계신 선물이에요",
              engine::formatText(visit.game.say("두 개는 쓸 데가 없으니 그 값을 대신 담아 보내요.\n선물: %s"), prize),
              {reward(RW_PROP, prop_id, int(count))}});
}

// Mails the value of a material that the player already has for ever. If the new one would also last for ever, that is
// the market's price for its quality. If it would last for some days, it is about what the cheapest materials cost for
// that time.
void repayMaterial(Visit& visit, int material_id, int seconds) {
    constexpr std::int64_t goldADay = 2500;
    const Tables& tables = visit.game.tables;
    const MaterialRow& material = tables.st_menu_material.at(material_id);
    if (seconds >= 0)
        return repay(visit, material.name, PROP_GOLD_ID, std::max<std::int64_t>(goldADay * seconds / secondsADay, 1));
    for (const ShopRow& goods : tables.st_shop) {
        if (goods.item_type != RW_MATERIALS || goods.item_number >= 0) continue;
        if (tables.st_menu_material.at(goods.item_id).quality == material.quality)
            return repay(visit, material.name, int(goods.price_type), goods.price);
    }
}

// Gives the player a material for some time, on top of what his stock has left.
void grantMaterial(Visit& visit, int material_id, int seconds) {
    const auto left = materialTimeLeft(visit, material_id);
    if (left == kitchen::forEver) return repayMaterial(visit, material_id, seconds);
    auto& materials = *visit.player.mutable_materials();
    auto stock = std::ranges::find(materials, material_id, &wire::MaterialData::material_id);
    if (stock == materials.end()) {
        materials.Add()->set_material_id(material_id);
        stock = materials.end() - 1;
    }
    stock->set_num(seconds < 0 ? kitchen::forEver : seconds + left);
    stock->set_time(visit.game.now());
    wire::SAddMaterial change;
    *change.mutable_material_data() = *stock;
    visit.push(change);
}

// A skin may come before its pet, which then brings it along.
void grantSkin(Visit& visit, int skin_id) {
    auto& skins = *visit.player.mutable_skins();
    const int pet_id = pets::petOfSkin(skin_id);
    if (std::ranges::find(skins, skin_id) != skins.end()) {
        const PetSkinRow& skin = visit.game.tables.st_pet_skin.at(pet_id, skin_id);
        return repay(visit, skin.skin_name, int(skin.repeatback_prop), skin.repeatback_propnum);
    }
    skins.Add(skin_id);
    for (auto& pet : *visit.player.mutable_pets()) {
        if (pet.pet_id() == pet_id) pet.add_skins(skin_id);
    }
    wire::SNewPetSkin arrival;
    arrival.set_pet_id(pet_id);
    arrival.set_skin_id(skin_id);
    visit.push(arrival);
    grantPortrait(visit, skin_id);
}

// Gives a portrait that is a prize, or badges if the player has it for ever. Portraits that come with pets and skins
// are given by grantPortrait().
void grantPicture(Visit& visit, int icon_id, int seconds) {
    constexpr int badges = 10;
    if (!isOwnedForEver(visit, RW_ICON, icon_id)) return grantHead(visit, icon_id, seconds);
    repay(visit, visit.game.tables.st_head.at(icon_id).name, PROP_ZELK_COIN_ID, badges);
}

// Whether this edition shows the item. False for a recipe that has no tab in the edition's recipe book, and for that
// recipe's chips.
bool isShownHere(const Tables& tables, const auto& row) {
    const auto leadsTo = [&row](const MenuRow& recipe) {
        return row.reward_type == RW_MENU ? row.item_id == recipe.menu_id
                                          : row.reward_type == RW_PROP && row.item_id == recipe.menu_chip_id;
    };
    return servedEdition().hasAllCuisines || std::ranges::none_of(tables.st_menu, [&](const MenuRow& recipe) {
               return recipe.cuisine > recipes::cuisinesEverywhere && leadsTo(recipe);
           });
}

}  // namespace

wire::RewardItemData reward(int kind, int id, int number) {
    wire::RewardItemData item;
    item.set_reward_type(kind);
    item.set_item_id(id);
    item.set_number(number);
    return item;
}

wire::RewardItemData drawFromPool(Visit& visit, int pool_id, const std::function<int(int)>& timesAsOften) {
    const auto pool = visit.game.tables.st_reward_pool.find(pool_id);
    const auto weight = [&](const RewardPoolRow& row) {
        const bool reached =
            row.res_level <= visit.player.restaurant().level() && row.player_level <= visit.player.info().level();
        return reached && isShownHere(visit.game.tables, row) ? row.weight * timesAsOften(row.item_id) : 0;
    };
    // An ingredient that the player has for ever would be of no use, so it is drawn only if there is nothing else.
    const auto weightIfUseful = [&](const RewardPoolRow& row) {
        return row.reward_type == RW_MATERIALS && isOwnedForEver(visit, RW_MATERIALS, row.item_id) ? 0 : weight(row);
    };
    const auto* row = drawByWeight(visit.game, pool, weightIfUseful);
    if (!row) row = drawByWeight(visit.game, pool, weight);
    if (!row) throw std::runtime_error("nothing to draw from pool " + std::to_string(pool_id));
    return reward(row->reward_type, row->item_id, row->number);
}

std::vector<wire::RewardItemData> rewardsOf(Visit& visit, int reward_id) {
    std::vector<wire::RewardItemData> rewards;
    for (const auto& row : visit.game.tables.st_reward.find(reward_id)) {
        if (!isShownHere(visit.game.tables, row)) continue;
        if (row.reward_type != RW_REWARD_POOL) {
            rewards.push_back(reward(row.reward_type, row.item_id, row.number));
            continue;
        }
        for (int draw = 0; draw < row.number; ++draw) rewards.push_back(drawFromPool(visit, row.item_id));
    }
    return rewards;
}

std::vector<wire::RewardItemData> grantGroup(Visit& visit, int reward_id) {
    auto rewards = rewardsOf(visit, reward_id);
    for (const auto& item : rewards) grant(visit, item);
    return rewards;
}

void grant(Visit& visit, const wire::RewardItemData& item) {
    grant(visit, item.reward_type(), item.item_id(), item.number());
}

bool isOwnedForEver(const Visit& visit, int kind, int id) {
    switch (kind) {
        case RW_MATERIALS:
            return materialTimeLeft(visit, id) == kitchen::forEver;
        case RW_ICON:
            return std::ranges::any_of(visit.player.heads(),
                                       [=](const auto& head) { return head.icon_id() == id && head.end_time() < 0; });
        case RW_ICON_RIM:
            return std::ranges::count(visit.player.skins(), id) > 0;
        default:
            return false;
    }
}

void grant(Visit& visit, int kind, int id, int number) {
    const auto oneByOne = [&](void (*grantOne)(Visit&, int id)) {
        for (int left = std::max(number, 1); left > 0; --left) grantOne(visit, id);
    };
    switch (kind) {
        case RW_HERO:
            return oneByOne(grantPet);
        case RW_MENU:
            return oneByOne(grantRecipe);
        case RW_ADORN:
            return grantDecoration(visit, id, number);
        case RW_PROP:
            return grantProp(visit, id, number);
        case RW_ICON:
            return grantPicture(visit, id, number);
        case RW_MATERIALS:
            return grantMaterial(visit, id, number);
        case RW_ICON_RIM:
            return oneByOne(grantSkin);
        default:
            throw std::runtime_error("reward of unknown kind " + std::to_string(kind));
    }
}
