// The slots in which pets work, their jobs and their pay.
#include "server/staff.h"

#include <algorithm>
#include <cmath>

#include "rules/formulas/Leadership.h"
#include "rules/formulas/Pets.h"
#include "server/pets.h"
#include "server/world.h"

namespace {

constexpr int staffSlots = 10;
constexpr double tippedPay = 0.75;  // the share of a happy pet's pay that a guest tips

save::StaffSlot& openSlot(save::Player& player, int gird_id) {
    for (auto& slot : *player.mutable_staff()) {
        if (slot.gird_id() == gird_id) return slot;
    }
    throw Refused{wire::SLOT_LOCKED};
}

// What a pet's skills and notes add to an effect while it does this job.
int effectOf(const Tables& tables, const wire::PetData& pet, int job, effects::Effect_Type type) {
    int sum = 0;
    for (const auto& skill : pet.skill_datas()) {
        const auto* row = tables.st_skill.find(skill.skill_id());
        if (row && row->skill_type == type && effects::worksAs(*row, job)) sum += skill.x();
    }
    for (const int note_id : pet.notes()) {
        if (const auto* note = tables.st_note_skill.find(note_id); note && note->effect1 == type) sum += note->effect2;
    }
    const auto unique = pets::uniqueSkills(tables.st_pet.at(pet.pet_id()));
    const int learned[] = {pet.exclusive_skill1(), pet.exclusive_skill2(), pet.exclusive_skill3()};
    for (std::size_t i = 0; i < unique.size(); ++i) {
        const auto* row = learned[i] ? tables.st_skill.find(unique[i].skill_id) : nullptr;
        if (row && row->skill_type == type) sum += row->skill_value;
    }
    return sum;
}

int leadershipOf(const Tables& tables, const wire::PetData& manager) {
    const auto adds = [&](effects::Effect_Type type) { return effectOf(tables, manager, MANAGER, type); };
    const int own = pets::leadership(tables.st_pet.at(manager.pet_id()), manager.level());
    return effects::raised(own, adds(effects::LEADERSHIP), adds(effects::LEADERSHIP_PERCENT));
}

// The pay that keeps the pet loyal: what it expects, less what its own skills and those of the other pets at work take
// off. Never more than the player can set.
int fairPay(const Tables& tables, const save::Player& player, const wire::PetData& pet) {
    int less = 0, percentLess = 0;
    for (const auto& slot : player.staff()) {
        const auto* member = findPet(player, slot.pet_id());
        if (!member) continue;
        const auto adds = [&](effects::Effect_Type type) { return effectOf(tables, *member, slot.job(), type); };
        const bool itself = member->pet_id() == pet.pet_id();
        less += adds(effects::ALL_SALARIES) + (itself ? adds(effects::OWN_SALARY) : 0);
        percentLess += adds(effects::ALL_SALARIES_PERCENT) + (itself ? adds(effects::OWN_SALARY_PERCENT) : 0);
    }
    const int expected = effects::lowered(expectedPay(tables, pet), less, percentLess);
    return std::min<int>(expected, tables.constant("max_staff_pay") - 1);
}

double joyOf(const wire::PetData& pet) { return std::min(double(pet.fidelity()) / pets::lowLoyalty, 1.0); }

// How much leadership the manager has left after leading everybody else. A pet in another job than its own counts with
// half its ability. Nothing without a manager: then there is no limit.
std::optional<double> spareLeadership(const Tables& tables, const save::Player& player) {
    double leadership = 0, abilities = 0;
    for (const auto& slot : player.staff()) {
        const auto* pet = findPet(player, slot.pet_id());
        if (!pet) continue;
        const auto& row = tables.st_pet.at(pet->pet_id());
        const auto* bonus = pets::breakBonus(tables.st_pet_break.find(row.quality), pet->advance());
        if (slot.job() == MANAGER) {
            leadership = leadershipOf(tables, *pet) + (bonus ? bonus->add_command : 0);
        } else {
            const int ability = pets::ability(row, pet->level()) + (bonus ? bonus->add_ability : 0);
            abilities += pets::abilityAt(slot.job(), row.career, ability);
        }
    }
    return leadership > 0 ? std::optional(leadership - abilities) : std::nullopt;
}

// Whether the manager can lead the team after a change; `before` is what spareLeadership() returned before it. A team
// can outgrow its manager when one of its pets is recruited again. Then any change is allowed that doesn't make it
// worse.
bool isLed(const Visit& visit, std::optional<double> before) {
    return spareLeadership(visit.game.tables, visit.player).value_or(0) >= std::min(before.value_or(0), 0.0);
}

// Lists every staff slot. Those that are not open yet have no job.
wire::SGetTeam getTeam(Visit& visit, const wire::CGetTeam&) {
    wire::SGetTeam reply;
    for (int gird_id = 1; gird_id <= staffSlots; ++gird_id) reply.add_pet_jobs()->set_gird_id(gird_id);
    for (const auto& slot : visit.player.staff()) {
        auto& shown = *reply.mutable_pet_jobs(slot.gird_id() - 1);
        shown.set_job(slot.job());
        if (const auto* pet = findPet(visit.player, slot.pet_id())) *shown.mutable_pet_data() = *pet;
    }
    return reply;
}

// Pet 0 leaves the slot empty. A pet that already works changes places with the one whose slot it gets, so that no job
// is left undone. If the manager couldn't lead that other pet in its new job, it goes idle instead, provided that
// others do the job.
wire::SSetPet setPet(Visit& visit, const wire::CSetPet& request) {
    save::Player& player = visit.player;
    auto& chosen = openSlot(player, request.gird_id());
    if (request.pet_id() && !findPet(player, request.pet_id())) throw Refused{wire::NOT_OWNED};
    const auto spare = spareLeadership(visit.game.tables, player);
    const auto left = std::ranges::find(*player.mutable_staff(), request.pet_id(), &save::StaffSlot::pet_id);
    const bool changesPlaces = request.pet_id() && left != player.mutable_staff()->end();
    if (changesPlaces) left->set_pet_id(chosen.pet_id());
    chosen.set_pet_id(request.pet_id());
    const auto doesTheSame = [&](const auto& slot) { return slot.pet_id() && slot.job() == left->job(); };
    if (changesPlaces && !isLed(visit, spare) && std::ranges::count_if(player.staff(), doesTheSame) > 1)
        left->clear_pet_id();
    if (!isLed(visit, spare)) throw Refused{wire::TEAM_LEAD_POINT_ONT_ENOUGH};
    for (auto& pet : *player.mutable_pets())
        pet.set_state(std::ranges::count(player.staff(), pet.pet_id(), &save::StaffSlot::pet_id) ? AT_WORK : IDLE);
    wire::SSetPet reply;
    reply.set_pet_id(request.pet_id());
    return reply;
}

wire::SChangeJob changeJob(Visit& visit, const wire::CChangeJob& request) {
    auto& slot = openSlot(visit.player, request.gird_id());
    if (slot.job() == MANAGER || (request.job() != CHEF && request.job() != WAITER)) throw Refused{wire::BAD_REQUEST};
    const auto spare = spareLeadership(visit.game.tables, visit.player);
    slot.set_job(request.job());
    if (!isLed(visit, spare)) throw Refused{wire::TEAM_LEAD_POINT_ONT_ENOUGH};
    wire::SChangeJob reply;
    reply.set_gird_id(request.gird_id());
    reply.set_job(request.job());
    return reply;
}

wire::SSetPetCapacity setPetCapacity(Visit& visit, const wire::CSetPetCapacity& request) {
    if (request.capacity() < 0 || request.capacity() >= visit.game.tables.constant("max_staff_pay"))
        throw Refused{wire::BAD_REQUEST};
    wire::PetData& pet = ownPet(visit.player, request.pet_id());
    pet.set_cur_capacity(request.capacity());
    wire::SSetPetCapacity reply;
    *reply.mutable_pet_data() = pet;
    return reply;
}

const Domain domain("staff", [](Duties& duties) {
    duties.answer(getTeam);
    duties.answer(setPet);
    duties.answer(changeJob);
    duties.answer(setPetCapacity);
});

}  // namespace

void openStaffSlots(Visit& visit) {
    const int level = visit.player.restaurant().level();
    wire::SUnlockTeamGird unlocked;
    while (visit.player.staff_size() < visit.game.tables.st_res_lv.at(level).employee_max) {
        auto& slot = *visit.player.add_staff();
        slot.set_gird_id(visit.player.staff_size());
        slot.set_job(WAITER);
        auto& shown = *unlocked.add_pet_jobs();
        shown.set_gird_id(slot.gird_id());
        shown.set_job(slot.job());
    }
    if (unlocked.pet_jobs_size()) visit.push(unlocked);
}

std::optional<int> highestLevelInTeam(const Tables& tables, const save::Player& player, const wire::PetData& pet) {
    const auto slot = std::ranges::find(player.staff(), pet.pet_id(), &save::StaffSlot::pet_id);
    if (slot == player.staff().end() || slot->job() == MANAGER) return {};
    return pets::highestLevelLed(tables.st_pet.at(pet.pet_id()), pet.level(),
                                 spareLeadership(tables, player).value_or(0));
}

std::vector<const NoteRow*> staffTalents(const Tables& tables, const save::Player& player) {
    std::vector<const NoteRow*> notes;
    for (const auto& slot : player.staff()) {
        const auto* pet = findPet(player, slot.pet_id());
        if (!pet) continue;
        for (const int note_id : pet->notes()) {
            if (const auto* note = tables.st_note_skill.find(note_id)) notes.push_back(note);
        }
    }
    return notes;
}

int staffEffect(const Tables& tables, const save::Player& player, effects::Effect_Type type) {
    int sum = 0;
    for (const auto& slot : player.staff()) {
        if (const auto* pet = findPet(player, slot.pet_id())) sum += effectOf(tables, *pet, slot.job(), type);
    }
    return sum;
}

double staffJoy(const save::Player& player) {
    double joy = 0;
    int pets = 0;
    for (const auto& slot : player.staff()) {
        if (const auto* pet = findPet(player, slot.pet_id())) joy += joyOf(*pet), ++pets;
    }
    return pets ? joy / pets : 1;
}

int staffPay(const save::Player& player) {
    int pay = 0;
    for (const auto& slot : player.staff())
        if (const auto* pet = findPet(player, slot.pet_id())) pay += pet->cur_capacity();
    return pay;
}

int staffTips(const save::Player& player) {
    double tips = 0;
    for (const auto& slot : player.staff())
        if (const auto* pet = findPet(player, slot.pet_id())) tips += tippedPay * joyOf(*pet) * pet->cur_capacity();
    return int(std::lround(tips));
}

void changeLoyalty(Visit& visit) {
    wire::SChangeFidelity change;
    for (auto& pet : *visit.player.mutable_pets()) {
        if (pet.state() != AT_WORK) continue;
        const int step = pet.cur_capacity() >= fairPay(visit.game.tables, visit.player, pet) ? 1 : -1;
        const int loyalty = std::clamp(pet.fidelity() + step, 0, pets::maxLoyalty);
        // Loyalty that stays at 0 is sent again, since the client then repeats its hint about unhappy staff.
        if (loyalty == pet.fidelity() && loyalty > 0) continue;
        pet.set_fidelity(loyalty);
        auto& shown = *change.add_data();
        shown.set_pet_id(pet.pet_id());
        shown.set_fidelity(loyalty);
    }
    if (change.data_size()) visit.push(change);
}
