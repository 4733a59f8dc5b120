// How pets develop: their favour, skills, notes and clothes.
#include "server/growth.h"

#include <algorithm>

#include "rules/formulas/Pets.h"
#include "server/dice.h"
#include "server/pets.h"
#include "server/props.h"

namespace {

bool isExclusive(const Tables& tables, int skill_id) {
    return std::ranges::any_of(tables.st_pet, [skill_id](const PetRow& pet) {
        return std::ranges::count(pets::uniqueSkills(pet), skill_id, &pets::UniqueSkill::skill_id) > 0;
    });
}

// Gives the slot another skill than it had. The value varies a little, and is higher for a rarer pet.
void rollSkill(World& game, const wire::PetData& pet, wire::SkillData& slot) {
    const SkillRow* skill = drawByWeight(game, game.tables.st_skill, [&](const SkillRow& row) {
        return row.skill_id == slot.skill_id() || isExclusive(game.tables, row.skill_id) ? 0 : row.skill_weight;
    });
    if (!skill) throw std::runtime_error("st_skill has nothing to roll");
    const std::array percentMore{skill->quality1_add, skill->quality2_add, skill->quality3_add,
                                 skill->quality4_add, skill->quality5_add, skill->quality6_add};
    const int value = skill->skill_value + game.random(-skill->skill_value_float, skill->skill_value_float);
    const int quality = game.tables.st_pet.at(pet.pet_id()).quality;
    slot.set_skill_id(skill->skill_id);
    slot.set_x(std::max(value * (100 + percentMore.at(quality - 1)) / 100, 1));
}

wire::SChangePetSkill changeSkill(Visit& visit, const wire::CChangePetSkill& request) {
    wire::PetData& pet = ownPet(visit.player, request.pet_id());
    auto& slots = *pet.mutable_skill_datas();
    const auto slot = std::ranges::find(slots, request.gird_id(), &wire::SkillData::gird_id);
    if (slot == slots.end()) throw Refused{wire::SLOT_LOCKED};
    const SkillExchangeRow* price = visit.game.tables.st_skill_exchange.find(request.prop_id());
    if (!price) throw Refused{wire::BAD_REQUEST};
    pay(visit, price->prop, effects::rerollPrice(*price, slot->exchange()));
    rollSkill(visit.game, pet, *slot);
    slot->set_exchange(slot->exchange() + 1);
    wire::SChangePetSkill reply;
    *reply.mutable_pet_data() = pet;
    return reply;
}

wire::SStudyExclusiveSkill studyExclusiveSkill(Visit& visit, const wire::CStudyExclusiveSkill& request) {
    using Pet = wire::PetData;
    Pet& pet = ownPet(visit.player, request.pet_id());
    const auto skills = pets::uniqueSkills(visit.game.tables.st_pet.at(pet.pet_id()));
    if (request.pos() < 1 || request.pos() > std::ssize(skills)) throw Refused{wire::BAD_REQUEST};
    const int place = request.pos() - 1;
    const std::array learned{pet.exclusive_skill1(), pet.exclusive_skill2(), pet.exclusive_skill3()};
    if (learned[place]) throw Refused{wire::ALREADY_DONE};
    if (pet.level() < skills[place].favourLevel) throw Refused{wire::LEVEL_TOO_LOW};
    pay(visit, skills[place].prop_id, skills[place].propNumber);
    constexpr std::array mark{&Pet::set_exclusive_skill1, &Pet::set_exclusive_skill2, &Pet::set_exclusive_skill3};
    (pet.*mark[place])(1);
    wire::SStudyExclusiveSkill reply;
    reply.set_pet_id(pet.pet_id());
    reply.set_pos(request.pos());
    return reply;
}

// The first of a pet's notes says at which favour level all of them open.
wire::SStudyPetNote studyNote(Visit& visit, const wire::CStudyPetNote& request) {
    wire::PetData& pet = ownPet(visit.player, request.pet_id());
    const auto notes = visit.game.tables.st_note.find(pet.pet_id());
    const auto note = std::ranges::find(notes, request.note_id(), &NoteRow::config_id);
    if (note == notes.end()) throw Refused{wire::NOT_FOUND};
    if (std::ranges::count(pet.notes(), note->config_id)) throw Refused{wire::ALREADY_DONE};
    if (pet.level() < notes.front().pet_lv || visit.player.info().level() < note->play_lv)
        throw Refused{wire::LEVEL_TOO_LOW};
    pay(visit, PROP_GOLD_ID, note->gold_num);
    pay(visit, note->prop_id, note->prop_num);
    pet.add_notes(note->config_id);
    wire::SStudyPetNote reply;
    reply.set_pet_id(pet.pet_id());
    reply.set_note_id(note->config_id);
    return reply;
}

// The client asks for the base look by the pet's own id, or by 0.
wire::SSetPetSkin wearSkin(Visit& visit, const wire::CSetPetSkin& request) {
    wire::PetData& pet = ownPet(visit.player, request.pet_id());
    const int skin_id = request.skin_id() == pet.pet_id() ? 0 : request.skin_id();
    if (skin_id && !std::ranges::count(pet.skins(), skin_id)) throw Refused{wire::NOT_OWNED};
    pet.set_skin(skin_id);
    wire::SSetPetSkin reply;
    reply.set_pet_id(pet.pet_id());
    reply.set_skin_id(request.skin_id());
    return reply;
}

const Domain domain("growth", [](Duties& duties) {
    duties.answer(changeSkill);
    duties.answer(studyExclusiveSkill);
    duties.answer(studyNote);
    duties.answer(wearSkin);
});

}  // namespace

void gainFavour(Visit& visit, wire::PetData& pet, std::int64_t favour, int highest) {
    const auto& levels = visit.game.tables.st_pet_exp;
    const int top = levels.countFromOne(), before = pet.level(), slotsBefore = pet.skill_datas_size();
    const pets::Favour after = pets::afterTreat({before, pet.exp()}, favour, {levels.begin(), levels.end()}, highest);
    pet.set_level(after.level);
    pet.set_exp(after.level < top ? static_cast<int>(after.exp) : 0);
    if (after.level == before) {
        wire::SPetExpChange change;
        *change.mutable_pet_data() = pet;
        return visit.push(change);
    }
    while (pet.skill_datas_size() < levels.at(after.level).skill_num) {
        wire::SkillData& slot = *pet.add_skill_datas();
        slot.set_gird_id(pet.skill_datas_size() - 1);
        slot.set_exchange(0);
        rollSkill(visit.game, pet, slot);
    }
    wire::SPetLevelUp rise;
    *rise.mutable_pet_data() = pet;
    if (pet.skill_datas_size() == slotsBefore) rise.mutable_pet_data()->clear_skill_datas();
    visit.push(rise);
}
