#include "app/DataCenter/PetManagerData.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/RoleData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/StaffEvents.h"
#include "app/public/ServerTime.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "pet.pb.h"
#include "rules/Ids.h"
#include "rules/formulas/Leadership.h"
#include "rules/formulas/Pets.h"

namespace {

constexpr int highLoyalty = 90;
constexpr std::size_t keptComments = 10;

enum Topic { SALARY = 1, ENVIRONMENT, COMFORT, LOYALTY };

// Chooses which of its lines about a topic the pet says.
int moodOf(const OwnPet& pet, const PetRow& kind, int topic) {
    // The pet compares its pay with that of its next level.
    if (topic == SALARY) return pet.cur_capacity >= pets::salary(kind, pet.level + 1) ? 1 : 2;
    if (topic != LOYALTY) return static_cast<int>(engine::randomBetween(1, 2));
    return pet.fidelity < PetManagerDataModule::lowLoyalty ? 1 : pet.fidelity > highLoyalty ? 3 : 2;
}

}  // namespace

void PetManagerDataModule::init() {
    const auto& levels = ConfigData->st_res_lv;
    PetTeam.assign(levels.empty() ? 0 : levels.back().employee_max, {});
    for (std::size_t i = 0; i < PetTeam.size(); ++i) PetTeam[i].gird_id = static_cast<int>(i) + 1;
}

void PetManagerDataModule::addPetTeam(const wire::PetJob& pet_job) {
    const int gird_id = pet_job.gird_id();
    if (gird_id < 1 || gird_id > static_cast<int>(PetTeam.size()))
        return engine::log("there is no place {} in the staff team", gird_id);
    StaffSlot& slot = PetTeam[gird_id - 1];
    slot.job = pet_job.job();
    if (pet_job.pet_data().pet_id() > 0) slot.pet_data = OwnPet(pet_job.pet_data());
}

void PetManagerDataModule::changeGirdJob(int gird_id, int job) {
    for (StaffSlot& slot : PetTeam)
        if (slot.gird_id == gird_id) slot.job = job;
}

std::vector<const StaffSlot*> PetManagerDataModule::getJobTeam(int job) const {
    std::vector<const StaffSlot*> team;
    for (const StaffSlot& slot : PetTeam)
        if (slot.job == job && slot.pet_data) team.push_back(&slot);
    return team;
}

const StaffSlot* PetManagerDataModule::findSlot(int pet_id, int own_id) const {
    for (const StaffSlot& slot : PetTeam)
        if (slot.pet_data && slot.pet_data->pet_id == pet_id && slot.pet_data->own_id == own_id) return &slot;
    return nullptr;
}

const OwnPet& PetManagerDataModule::asItIsNow(const OwnPet& member) const {
    const OwnPet* own = PetData->getOwnPetData(member.pet_id);
    return own && own->own_id == member.own_id ? *own : member;
}

void PetManagerDataModule::addPetTalkData() {
    for (StaffSlot& slot : PetTeam) {
        const PetRow* kind = slot.pet_data ? ConfigData->st_pet.find(slot.pet_data->pet_id) : nullptr;
        if (!kind) continue;
        const int topic = static_cast<int>(engine::randomBetween(SALARY, LOYALTY));
        const auto lines = ConfigData->st_pet_dialogue.find(kind->pet_id, topic, moodOf(*slot.pet_data, *kind, topic));
        if (lines.empty()) continue;
        if (slot.talkData.size() == keptComments) slot.talkData.pop_front();
        slot.talkData.push_back({ServerTime->hourOrMinute(), lines.front().comment, topic});
    }
}

std::int64_t PetManagerDataModule::getAllPetCapacity() const {
    std::int64_t wages = 0;
    for (const StaffSlot& slot : PetTeam)
        if (slot.pet_data) wages += slot.pet_data->cur_capacity;
    return wages;
}

int PetManagerDataModule::getCashID() const {
    const auto manager = std::ranges::find_if(
        PetTeam, [](const StaffSlot& slot) { return slot.job == MANAGER && slot.pet_data.has_value(); });
    return manager == PetTeam.end() ? 0 : manager->pet_data->pet_id;
}

OwnPet* PetManagerDataModule::member(int pet_id, int own_id) {
    const StaffSlot* slot = findSlot(pet_id, own_id);
    return slot ? &*PetTeam[slot->gird_id - 1].pet_data : nullptr;
}

// Also updates the pet's own record, which stays when the pet leaves its place.
void PetManagerDataModule::setPetCapacity(int pet_id, int own_id, int cur_capacity) {
    for (OwnPet* pet : {member(pet_id, own_id), PetData->getOwnPetData(pet_id)})
        if (pet) pet->cur_capacity = cur_capacity;
}

void PetManagerDataModule::setPetFidelity(int pet_id, int fidelity) {
    setPropForFidelity(pet_id, RoleData->player_info.player_id, fidelity);
}

void PetManagerDataModule::setPropForFidelity(int pet_id, int own_id, int fidelity) {
    for (OwnPet* pet : {member(pet_id, own_id), PetData->getOwnPetData(pet_id)})
        if (pet) pet->fidelity = fidelity;
}

bool PetManagerDataModule::CheckPetFidelity() const {
    return std::ranges::any_of(
        PetTeam, [](const StaffSlot& slot) { return slot.pet_data && slot.pet_data->fidelity < lowLoyalty; });
}

const PetManagerDataModule::PetSkills* PetManagerDataModule::skillsOf(int pet_id) const {
    const auto skills = PetTeam_Skill.pets.find(pet_id);
    return skills == PetTeam_Skill.pets.end() ? nullptr : &skills->second;
}

void PetManagerDataModule::initTeamSkillData() {
    PetTeam_Skill = {};
    PetTeam_Talent_Effect.clear();
    for (const StaffSlot& slot : PetTeam) {
        if (!slot.job || !slot.pet_data) continue;
        const int pet_id = slot.pet_data->pet_id;
        PetTeam_Skill.pets[pet_id] = {};
        const OwnPet& pet = asItIsNow(*slot.pet_data);
        for (const PetSkill& skill : pet.skill_datas) {
            const SkillRow* row = ConfigData->st_skill.find(skill.skill_id);
            if (row && effects::worksAs(*row, slot.job)) setTeamSkillData(pet_id, skill.x, row->skill_type);
        }
        for (const int note_id : pet.notes) {
            const NoteRow* note = ConfigData->st_note_skill.find(note_id);
            if (!note) continue;
            setTeamSkillData(pet_id, note->effect2, note->effect1);
            PetTeam_Talent_Effect.push_back(note);
        }
        for (const int skill_id : PetData->getAloneSkilldata(pet_id))
            if (const SkillRow* row = ConfigData->st_skill.find(skill_id))
                setTeamSkillData(pet_id, row->skill_value, row->skill_type);
    }
}

void PetManagerDataModule::setTeamSkillData(int pet_id, int value, int type) {
    using namespace effects;
    TeamSkills& team = PetTeam_Skill;
    PetSkills& pet = team.pets[pet_id];
    const std::pair<int, int*> sums[] = {
        {LEADERSHIP, &pet.lingdaoli_N},
        {LEADERSHIP_PERCENT, &pet.lingdaoli_M},
        {DISH_COLOR, &team.Menu_Se_Num},
        {DISH_COLOR_PERCENT, &team.Menu_Se_Num_M},
        {DISH_SMELL, &team.Menu_Xiang_Num},
        {DISH_SMELL_PERCENT, &team.Menu_Xiang_Num_M},
        {DISH_TASTE, &team.Menu_Wei_Num},
        {DISH_TASTE_PERCENT, &team.Menu_Wei_Num_M},
        {DISH_QUANTITY, &team.Menu_Liang_Num},
        {DISH_QUANTITY_PERCENT, &team.Menu_Liang_Num_M},
        {CUSTOMER_SPEED_PERCENT, &team.Guke_Sudu_M},
        {OWN_SPEED_PERCENT, &pet.Sudu_M},
        {OWN_SALARY, &pet.xinzi_N},
        {OWN_SALARY_PERCENT, &pet.xinzi_M},
        {ALL_SALARIES, &team.AllPet_Xinzi_N},
        {ALL_SALARIES_PERCENT, &team.AllPet_Xinzi_M},
        {ALL_SPEED_PERCENT, &team.AllPet_Sudu_M},
    };
    for (const auto& [effect, sum] : sums)
        if (effect == type) *sum += value;
}

double PetManagerDataModule::getPetAttribute(int job, const OwnPet& member) const {
    const PetRow* kind = ConfigData->st_pet.find(member.pet_id);
    const double ability = PetData->getAbility(member.pet_id, asItIsNow(member).level);
    return kind ? pets::abilityAt(job, kind->career, ability) : 0;
}

std::optional<int> PetManagerDataModule::getPetMaxLevelForTeam(int pet_id) const {
    double leadershipLeft = 0;
    const OwnPet* led = nullptr;
    for (const StaffSlot& slot : PetTeam) {
        if (!slot.pet_data) continue;
        const OwnPet& pet = asItIsNow(*slot.pet_data);
        leadershipLeft +=
            slot.job == MANAGER ? PetData->getGuide(pet.pet_id, pet.level) : -getPetAttribute(slot.job, pet);
        if (pet.pet_id == pet_id && slot.job != MANAGER) led = &pet;
    }
    const PetRow* kind = ConfigData->st_pet.find(pet_id);
    return led && kind ? pets::highestLevelLed(*kind, led->level, leadershipLeft) : std::nullopt;
}

void PetManagerDataModule::refreshTab(int tab) const {
    if (UpdataTip == tab) QvEventCenter->DispichEvent(QvEvent::updatePetManageScrollView);
}
