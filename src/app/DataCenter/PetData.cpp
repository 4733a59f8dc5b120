#include "app/DataCenter/PetData.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/Define.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "pet.pb.h"
#include "rules/Ids.h"
#include "rules/formulas/Leadership.h"
#include "rules/formulas/Pets.h"

namespace {

const PetRow* knownPet(int pet_id) {
    const PetRow* row = ConfigData->st_pet.find(pet_id);
    if (!row) engine::log("pet {} is not in st_pet", pet_id);
    return row;
}

int wholeNumber(double value) { return static_cast<int>(std::floor(std::max(value, 0.0))); }

}  // namespace

OwnPet::OwnPet(const wire::PetData& pet)
    : pet_id(pet.pet_id()),
      own_id(pet.own_id()),
      level(pet.level()),
      exp(pet.exp()),
      fidelity(pet.has_fidelity() ? pet.fidelity() : 100),
      cur_capacity(pet.cur_capacity()),
      state(pet.state()),
      notes(pet.notes().begin(), pet.notes().end()),
      exclusive_skill{pet.exclusive_skill1() != 0, pet.exclusive_skill2() != 0, pet.exclusive_skill3() != 0} {
    for (const auto& skill : pet.skill_datas())
        skill_datas.push_back({skill.gird_id(), skill.skill_id(), skill.exchange(), skill.x()});
    std::ranges::stable_sort(skill_datas, {}, &PetSkill::gird_id);
}

// ---- owned pets ----

void PetDataModule::addPetData(const wire::PetData& pet) {
    const int id = pet.pet_id();
    if (!knownPet(id)) return;
    if (!isOwnPet(id)) newPetData.insert(id);
    ownPetData[id] = OwnPet(pet);
    for (const int skin_id : pet.skins()) addPetSkinData(id, skin_id, pet.skin());
    if (pet.has_advance()) addPetBreak(id, pet.advance());
}

void PetDataModule::changeSkillData(const wire::PetData& pet) {
    if (knownPet(pet.pet_id())) ownPetData[pet.pet_id()] = OwnPet(pet);
}

const OwnPet* PetDataModule::getOwnPetData(int pet_id) const {
    const auto pet = ownPetData.find(pet_id);
    return pet == ownPetData.end() ? nullptr : &pet->second;
}

std::vector<ListedPet> PetDataModule::getOwnData(Own_Type which) const {
    std::vector<ListedPet> pets;
    for (const PetRow& row : ConfigData->st_pet) {
        const OwnPet* own = getOwnPetData(row.pet_id);
        if (which == OWN_ALL || (which == OWN_HAVE) == (own != nullptr)) pets.push_back({&row, own});
    }
    return pets;
}

std::vector<PetSkill> PetDataModule::getSkillData(int pet_id) const {
    const OwnPet* pet = getOwnPetData(pet_id);
    return pet ? pet->skill_datas : std::vector<PetSkill>{};
}

std::vector<int> PetDataModule::getAloneSkilldata(int pet_id) const {
    std::vector<int> skills;
    const OwnPet* pet = getOwnPetData(pet_id);
    if (!pet) return skills;
    const auto own = pets::uniqueSkills(*ConfigData->st_pet.find(pet_id));
    for (std::size_t i = 0; i < own.size(); ++i)
        if (pet->exclusive_skill[i]) skills.push_back(own[i].skill_id);
    return skills;
}

double PetDataModule::getPetrOwnRate() const {
    const std::size_t all = ConfigData->st_pet.size();
    return all ? static_cast<double>(ownPetData.size()) / static_cast<double>(all) : 0;
}

void PetDataModule::clearNewPetData() {
    newPetData.clear();
    newPetSkinData.clear();
}

// ---- skins ----

void PetDataModule::addPetSkinData(int pet_id, int skin_id, std::optional<int> worn) {
    Skins& own = petOwnSkinsData[pet_id];
    newPetSkinData[skin_id] = pet_id;
    if (std::ranges::find(own.skins, skin_id) == own.skins.end()) own.skins.push_back(skin_id);
    if (worn) own.skin = *worn;
}

void PetDataModule::setPetSkin(int pet_id, int skin_id) {
    if (const auto own = petOwnSkinsData.find(pet_id); own != petOwnSkinsData.end()) own->second.skin = skin_id;
}

int PetDataModule::getPetSkin(int pet_id) const {
    const auto own = petOwnSkinsData.find(pet_id);
    return own == petOwnSkinsData.end() || own->second.skin == 0 ? pet_id : own->second.skin;
}

bool PetDataModule::isOwnPetSkin(int pet_id, int skin_id) const {
    if (skin_id == pet_id) return true;
    const auto own = petOwnSkinsData.find(pet_id);
    return own != petOwnSkinsData.end() && std::ranges::find(own->second.skins, skin_id) != own->second.skins.end();
}

const PetSkinRow* PetDataModule::wornSkin(int pet_id) const {
    const int skin_id = getPetSkin(pet_id);
    return skin_id == pet_id ? nullptr : ConfigData->st_pet_skin.find(pet_id, skin_id);
}

std::string PetDataModule::getPetName(int pet_id) const {
    if (const PetSkinRow* skin = wornSkin(pet_id)) return skin->skin_name;
    const PetRow* pet = ConfigData->st_pet.find(pet_id);
    return pet ? pet->pet_name : "";
}

int PetDataModule::getPetQuality(int pet_id) const {
    if (const PetSkinRow* skin = wornSkin(pet_id)) return skin->quality;
    const PetRow* pet = ConfigData->st_pet.find(pet_id);
    return pet ? pet->quality : 0;
}

// ---- breaks ----

int PetDataModule::getPetBreak(int pet_id) const {
    const auto advance = petBreak.find(pet_id);
    return advance == petBreak.end() ? 0 : std::min(advance->second, Max_Break_level);
}

void PetDataModule::clearOldBrak(int pet_id) {
    const auto waiting = petBreakTag.find(pet_id);
    if (waiting != petBreakTag.end() && !waiting->second.empty()) waiting->second.erase(waiting->second.begin());
}

// ---- touches and food ----

const PetFaceRow* PetDataModule::getPetFaceData(int pet_id, int position, int level) const {
    std::vector<const PetFaceRow*> reactions;
    for (const PetFaceRow& row : ConfigData->st_pet_face)
        if (row.pet_id == pet_id && row.position == position) reactions.push_back(&row);
    std::ranges::stable_sort(reactions, {}, &PetFaceRow::favour);
    return pets::drawReaction(reactions, level, engine::randomBetween);
}

std::vector<const PropRow*> PetDataModule::getFavourProp(int species) const {
    std::vector<const PropRow*> food;
    for (const PropRow& row : ConfigData->st_prop)
        if (row.use_type == TREAT && row.use_value1 == species) food.push_back(&row);
    return food;
}

// ---- values ----

int PetDataModule::getGuide(int pet_id, std::optional<int> level) const {
    const PetRow* row = ConfigData->st_pet.find(pet_id);
    if (!row) return 0;
    const OwnPet* own = getOwnPetData(pet_id);
    int guide = pets::leadership(*row, level.value_or(own ? own->level : 1));
    if (const auto* skills = PetManagerData->skillsOf(pet_id))
        guide = effects::raised(guide, skills->lingdaoli_N, skills->lingdaoli_M);
    return wholeNumber(guide + getPetBreakAttributeOfId(pet_id).add_command);
}

int PetDataModule::getAbility(int pet_id, std::optional<int> level) const {
    const PetRow* row = ConfigData->st_pet.find(pet_id);
    if (!row) return 0;
    const OwnPet* own = getOwnPetData(pet_id);
    const int ability = pets::ability(*row, level.value_or(own ? own->level : 1));
    return std::max(ability + getPetBreakAttributeOfId(pet_id).add_ability, 0);
}

int PetDataModule::getSalary(int pet_id, int level) const {
    const PetRow* row = ConfigData->st_pet.find(pet_id);
    if (!row) return 0;
    int salary = pets::salary(*row, level);
    const auto& team = PetManagerData->PetTeam_Skill;
    if (const auto* skills = PetManagerData->skillsOf(pet_id))
        salary = effects::lowered(salary, skills->xinzi_N + team.AllPet_Xinzi_N, skills->xinzi_M + team.AllPet_Xinzi_M);
    return salary;
}

double PetDataModule::getNewAttributeOfId(int career, int pet_id, New_Attribute_Type kind) const {
    if (!isOwnPet(pet_id)) return 0;
    switch (kind) {
        case TYPE_ACCOUNTANT:
            return forCareer(career, MANAGER, getAbility(pet_id));
        case TYPE_COOKING:
            return forCareer(career, CHEF, getAbility(pet_id));
        case TYPE_SETVE:
            return forCareer(career, WAITER, getAbility(pet_id));
        case TYPE_CHARM:
            return getCharm(getGuide(pet_id));
    }
    return 0;
}

double PetDataModule::forCareer(int career, StaffJob wanted, double ability) {
    if (career > effects::anyJob) return 0;
    return pets::abilityAt(wanted, career, ability);
}

PetDataModule::Bonus PetDataModule::getPetBreakAttributeOfId(int pet_id, std::optional<int> advance) const {
    const PetRow* row = ConfigData->st_pet.find(pet_id);
    if (!row) return {};
    const PetBreakRow* bonus =
        pets::breakBonus(ConfigData->st_pet_break.find(row->quality), advance.value_or(getPetBreak(pet_id)));
    return bonus ? Bonus{bonus->add_command, bonus->add_ability} : Bonus{};
}

recipes::Attributes PetDataModule::getMenuDataForSkill(const recipes::Attributes& dish) const {
    const auto& team = PetManagerData->PetTeam_Skill;
    return {effects::raised(dish[0], team.Menu_Se_Num, team.Menu_Se_Num_M),
            effects::raised(dish[1], team.Menu_Xiang_Num, team.Menu_Xiang_Num_M),
            effects::raised(dish[2], team.Menu_Wei_Num, team.Menu_Wei_Num_M),
            effects::raised(dish[3], team.Menu_Liang_Num, team.Menu_Liang_Num_M), dish[4]};
}

int PetDataModule::getFavourLevelForNum(int skillSlot) const {
    const auto& levels = ConfigData->st_pet_exp;
    return pets::levelOpeningSkillSlot({levels.begin(), levels.end()}, skillSlot);
}

int PetDataModule::getFavourLevelForExp(std::int64_t exp) const {
    int reached = 0;
    for (const PetExpRow& level : ConfigData->st_pet_exp) {
        if (exp < level.favour_exp) break;
        reached = level.favour_level;
    }
    return reached;
}

void PetDataModule::getSortData(Sort_Type order, std::vector<ListedPet>& pets) const {
    // Higher values first, then the player's own pets, then the lower id.
    using Key = std::tuple<int, int, bool, int>;
    const auto keyOf = [&](const ListedPet& pet) -> Key {
        const int id = pet.row->pet_id, level = pet.own ? pet.own->level : 0;
        switch (order) {
            case SORT_FAVOUR:
                return {-level, pet.own ? -pet.own->exp : 0, !pet.own, id};
            case SORT_GUIDE:
                return {-getGuide(id, level), 0, !pet.own, id};
            case SORT_ABILITY:
                return {-getAbility(id, level), 0, !pet.own, id};
            case SORT_QUALITY:
                return {-pet.row->quality, 0, !pet.own, id};
        }
        return {};
    };
    std::vector<std::pair<Key, ListedPet>> keyed;
    for (const ListedPet& pet : pets) keyed.emplace_back(keyOf(pet), pet);
    std::ranges::stable_sort(keyed, {}, &std::pair<Key, ListedPet>::first);
    std::ranges::transform(keyed, pets.begin(), &std::pair<Key, ListedPet>::second);
}

// ---- texts ----

std::string PetDataModule::skillDesc(const SkillRow& skill, int pet_id, int gird_id) const {
    int value = skill.skill_value;
    if (const OwnPet* pet = getOwnPetData(pet_id))
        for (const PetSkill& slot : pet->skill_datas)
            if (slot.skill_id == skill.skill_id && slot.gird_id == gird_id) value = slot.x;
    return effects::describe(skill.skill_desc, skill.skill_type, value);
}

std::string PetDataModule::SkillNoteDesc(const NoteRow& note) {
    return effects::describe(note.talent_desc, note.effect1, note.effect2);
}
