// Pets and the staff slots they work in.
#include "server/pets.h"

#include <algorithm>
#include <cmath>

#include "server/props.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

enum Job { MANAGER = 1, CHEF, WAITER };
enum PetState { IDLE, AT_WORK };

constexpr int STAFF_SLOTS = 10;
constexpr int MAX_LOYALTY = 100;
constexpr int PET_REWARD = 1;

const wire::PetData* findPet(const save::Player& player, int pet_id) {
    const auto& pets = player.pets();
    const auto pet = std::ranges::find(pets, pet_id, &wire::PetData::pet_id);
    return pet == pets.end() ? nullptr : &*pet;
}

save::StaffSlot& openSlot(save::Player& player, int gird_id) {
    for (auto& slot : *player.mutable_staff()) {
        if (slot.gird_id() == gird_id) return slot;
    }
    throw Refused{wire::SLOT_LOCKED};
}

std::int64_t expectedPay(const Tables& tables, const wire::PetData& pet) {
    const auto& row = tables.st_pet.at(pet.pet_id());
    return row.number("salary_initial") + (pet.level() - 1) * row.number("salary_grow");
}

// A value that grows with the favour level and with every break.
double grown(const Tables& tables, const wire::PetData& pet, const char* initial, const char* grow, const char* added) {
    const auto& row = tables.st_pet.at(pet.pet_id());
    double value = double(row.number(initial) + (pet.level() - 1) * row.number(grow));
    for (const auto& gain : tables.st_pet_break) {
        if (gain.number("quality") == row.number("quality") && gain.number("break_level") == pet.advance()) {
            value += double(gain.number(added));
        }
    }
    return value;
}

// The manager has to lead everybody else. Who does another job than the own is half as able. Without a manager nobody
// asks.
void checkLeadership(const Tables& tables, const save::Player& player) {
    double leadership = 0, abilities = 0;
    for (const auto& slot : player.staff()) {
        const auto* pet = findPet(player, slot.pet_id());
        if (!pet) continue;
        if (slot.job() == MANAGER) {
            leadership = std::floor(grown(tables, *pet, "guide_initial", "guide_grow", "add_command"));
        } else {
            const bool own_job = tables.st_pet.at(pet->pet_id()).number("career") == slot.job();
            abilities += grown(tables, *pet, "ability_initial", "ability_grow", "add_ability") * (own_job ? 1 : 0.5);
        }
    }
    if (leadership > 0 && abilities > leadership) throw Refused{wire::TEAM_LEAD_POINT_ONT_ENOUGH};
}

wire::SGetAllPets getAllPets(Visit& visit, const wire::CGetAllPets&) {
    wire::SGetAllPets reply;
    *reply.mutable_pet_datas() = visit.player.pets();
    return reply;
}

// Every slot; those that are not open yet have no job.
wire::SGetTeam getTeam(Visit& visit, const wire::CGetTeam&) {
    wire::SGetTeam reply;
    for (int gird_id = 1; gird_id <= STAFF_SLOTS; ++gird_id) reply.add_pet_jobs()->set_gird_id(gird_id);
    for (const auto& slot : visit.player.staff()) {
        auto& shown = *reply.mutable_pet_jobs(slot.gird_id() - 1);
        shown.set_job(slot.job());
        if (const auto* pet = findPet(visit.player, slot.pet_id())) *shown.mutable_pet_data() = *pet;
    }
    return reply;
}

// Pet 0 leaves the slot empty. A pet that works elsewhere changes over.
wire::SSetPet setPet(Visit& visit, const wire::CSetPet& request) {
    save::Player& player = visit.player;
    auto& chosen = openSlot(player, request.gird_id());
    if (request.pet_id() && !findPet(player, request.pet_id())) throw Refused{wire::NOT_OWNED};
    for (auto& slot : *player.mutable_staff()) {
        if (slot.pet_id() == request.pet_id()) slot.set_pet_id(0);
    }
    chosen.set_pet_id(request.pet_id());
    checkLeadership(visit.game.tables, player);
    for (auto& pet : *player.mutable_pets()) {
        const bool at_work =
            std::ranges::find(player.staff(), pet.pet_id(), &save::StaffSlot::pet_id) != player.staff().end();
        pet.set_state(at_work ? AT_WORK : IDLE);
    }
    wire::SSetPet reply;
    reply.set_pet_id(request.pet_id());
    return reply;
}

wire::SChangeJob changeJob(Visit& visit, const wire::CChangeJob& request) {
    auto& slot = openSlot(visit.player, request.gird_id());
    if (slot.job() == MANAGER || (request.job() != CHEF && request.job() != WAITER)) throw Refused{wire::BAD_REQUEST};
    slot.set_job(request.job());
    checkLeadership(visit.game.tables, visit.player);
    wire::SChangeJob reply;
    reply.set_gird_id(request.gird_id());
    reply.set_job(request.job());
    return reply;
}

wire::SSetPetCapacity setPetCapacity(Visit& visit, const wire::CSetPetCapacity& request) {
    if (request.capacity() < 0 || request.capacity() >= visit.game.tables.constant("max_staff_pay"))
        throw Refused{wire::BAD_REQUEST};
    for (auto& pet : *visit.player.mutable_pets()) {
        if (pet.pet_id() != request.pet_id()) continue;
        pet.set_cur_capacity(request.capacity());
        wire::SSetPetCapacity reply;
        *reply.mutable_pet_data() = pet;
        return reply;
    }
    throw Refused{wire::NOT_OWNED};
}

// Badges bring home a pet that can be had that way, once.
wire::SPetExchange exchangePet(Visit& visit, const wire::CPetExchange& request) {
    const auto* row = visit.game.tables.st_pet.find(request.pet_id());
    if (!row || !row->number("open") || findPet(visit.player, request.pet_id())) throw Refused{wire::BAD_REQUEST};
    pay(visit, BADGE, row->number("cost"));
    grant(visit, PET_REWARD, request.pet_id(), 1);
    wire::SPetExchange reply;
    reply.set_pet_id(request.pet_id());
    return reply;
}

}  // namespace

wire::PetData newPet(const Tables& tables, const save::Player& owner, int pet_id) {
    wire::PetData pet;
    pet.set_pet_id(pet_id);
    pet.set_own_id(owner.info().player_id());
    pet.set_level(1);
    pet.set_fidelity(MAX_LOYALTY);
    pet.set_cur_capacity(int(expectedPay(tables, pet)));
    pet.set_advance(0);
    pet.set_skin(0);
    for (const int skin_id : owner.skins()) {
        if (petOfSkin(skin_id) == pet_id) pet.add_skins(skin_id);
    }
    return pet;
}

int petOfSkin(int skin_id) { return skin_id / 100; }

int staffPay(const save::Player& player) {
    int pay = 0;
    for (const auto& slot : player.staff()) {
        if (const auto* pet = findPet(player, slot.pet_id())) pay += pet->cur_capacity();
    }
    return pay;
}

void changeLoyalty(Visit& visit) {
    wire::SChangeFidelity change;
    for (auto& pet : *visit.player.mutable_pets()) {
        if (pet.state() != AT_WORK) continue;
        const int step = pet.cur_capacity() >= expectedPay(visit.game.tables, pet) ? 1 : -1;
        const int loyalty = std::clamp(pet.fidelity() + step, 0, MAX_LOYALTY);
        if (loyalty == pet.fidelity()) continue;
        pet.set_fidelity(loyalty);
        auto& shown = *change.add_data();
        shown.set_pet_id(pet.pet_id());
        shown.set_fidelity(loyalty);
    }
    if (change.data_size()) visit.push(change);
}

void answerPets(Answers& answers) {
    answers.add(getAllPets);
    answers.add(getTeam);
    answers.add(setPet);
    answers.add(changeJob);
    answers.add(setPetCapacity);
    answers.add(exchangePet);
}
