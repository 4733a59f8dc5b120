// The player's pets.
#include "server/pets.h"

#include <algorithm>

#include "rules/formulas/Pets.h"
#include "server/props.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

wire::SGetAllPets getAllPets(Visit& visit, const wire::CGetAllPets&) {
    wire::SGetAllPets reply;
    *reply.mutable_pet_datas() = visit.player.pets();
    return reply;
}

// Trades badges for a pet. Only some pets can be had this way, and only if the player doesn't have them yet.
wire::SPetExchange exchangePet(Visit& visit, const wire::CPetExchange& request) {
    const auto* row = visit.game.tables.st_pet.find(request.pet_id());
    if (!row || !row->open || findPet(visit.player, request.pet_id())) throw Refused{wire::BAD_REQUEST};
    pay(visit, PROP_ZELK_COIN_ID, row->cost);
    grant(visit, RW_HERO, request.pet_id(), 1);
    wire::SPetExchange reply;
    reply.set_pet_id(request.pet_id());
    return reply;
}

const Domain domain("pets", [](Duties& duties) {
    duties.answer(getAllPets);
    duties.answer(exchangePet);
});

}  // namespace

wire::PetData newPet(const Tables& tables, const save::Player& owner, int pet_id) {
    wire::PetData pet;
    pet.set_pet_id(pet_id);
    pet.set_own_id(owner.info().player_id());
    pet.set_level(1);
    pet.set_fidelity(pets::maxLoyalty);
    pet.set_cur_capacity(expectedPay(tables, pet));
    pet.set_advance(0);
    pet.set_skin(0);
    for (const int skin_id : owner.skins()) {
        if (pets::petOfSkin(skin_id) == pet_id) pet.add_skins(skin_id);
    }
    return pet;
}

const wire::PetData* findPet(const save::Player& player, int pet_id) {
    const auto& owned = player.pets();
    const auto pet = std::ranges::find(owned, pet_id, &wire::PetData::pet_id);
    return pet == owned.end() ? nullptr : &*pet;
}

wire::PetData& ownPet(save::Player& player, int pet_id) {
    for (auto& pet : *player.mutable_pets()) {
        if (pet.pet_id() == pet_id) return pet;
    }
    throw Refused{wire::NOT_OWNED};
}

int expectedPay(const Tables& tables, const wire::PetData& pet) {
    return pets::salary(tables.st_pet.at(pet.pet_id()), pet.level());
}
