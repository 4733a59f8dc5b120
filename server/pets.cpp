// Pets and the staff slots they work in.
#include "server/pets.h"

#include <algorithm>

#include "server/visit.h"

wire::PetData newPet(const Tables& tables, int pet_id) {
    wire::PetData pet;
    pet.set_pet_id(pet_id);
    pet.set_level(1);
    pet.set_fidelity(100);
    pet.set_cur_capacity(int(tables.st_pet.at(pet_id).number("salary_initial")));
    pet.set_skin(0);
    pet.set_advance(0);
    return pet;
}

namespace {

constexpr int STAFF_SLOTS = 10;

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
        const auto& pets = visit.player.pets();
        const auto pet = std::find_if(pets.begin(), pets.end(),
                                      [&slot](const auto& owned) { return owned.pet_id() == slot.pet_id(); });
        if (pet != pets.end()) *shown.mutable_pet_data() = *pet;
    }
    return reply;
}

}  // namespace

void answerPets(Answers& answers) {
    answers.add(getAllPets);
    answers.add(getTeam);
}
