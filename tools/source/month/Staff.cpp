// Recruits pets, gives them work, and trains them.
#include "Owner.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/ShopData.h"
#include "app/Define.h"
#include "error_message.pb.h"
#include "pet.pb.h"
#include "rules/formulas/Leadership.h"
#include "rules/formulas/Pets.h"

namespace {

constexpr int feedPetsMission = 22;
constexpr int dogBiscuit = 50010, catBiscuit = 50015;

std::vector<const OwnPet*> staff() {
    std::vector<const OwnPet*> members;
    for (const StaffSlot& post : PetManagerData->PetTeam) {
        if (post.pet_data) members.push_back(PetData->getOwnPetData(post.pet_data->pet_id));
    }
    return members;
}

// The rarest pet without work, if possible one of this trade.
const PetRow* bestIdle(int job) {
    const PetRow* best = nullptr;
    const auto merit = [job](const PetRow& pet) { return std::pair(pet.career == job, pet.quality); };
    for (const auto& [row, own] : PetData->getOwnData(PetDataModule::OWN_HAVE)) {
        if (!PetManagerData->findSlot(row->pet_id, own->own_id) && (!best || merit(*row) > merit(*best))) best = row;
    }
    return best;
}

}  // namespace

void Owner::recruit() {
    for (const int pool_id : {1, 2}) {
        const int ticket = ConfigData->st_summon.find(pool_id).front().prop1;
        for (std::int64_t tickets; (tickets = owned(ticket)) > 0; backToRestaurant()) {
            open("Button_call", "Button_recuit");
            if (pool_id == 2) touch(traits().recruitsByTabs ? "CheckBox_hunt" : "Button_fanye2");
            pass(1);
            Define->TenSummonData.clear();
            confirm(tickets >= 10 ? "Button_recuit10" : "Button_recuit");
            ASSERT_FALSE(Define->TenSummonData.empty()) << seen();  // can't count the tickets: a reward may add some
        }
    }
    for (const PetRow& pet : ConfigData->st_pet) {
        if (!pet.open || PetData->isOwnPet(pet.pet_id) || owned(PROP_ZELK_COIN_ID) < pet.cost) continue;
        wire::CPetExchange exchange;
        exchange.set_pet_id(pet.pet_id);
        ask<wire::SPetExchange>(exchange);
    }
}

// Fills the free posts with chefs and waiters by turns, as far as the manager can lead them.
void Owner::fillPosts() {
    const std::set<int> notLed{wire::TEAM_LEAD_POINT_ONT_ENOUGH};
    for (const StaffSlot& post : std::vector(PetManagerData->PetTeam)) {
        const int job = post.gird_id % 2 ? WAITER : CHEF;
        const PetRow* pet = post.job && !post.pet_data ? bestIdle(job) : nullptr;
        if (!pet) continue;
        wire::CChangeJob change;
        change.set_gird_id(post.gird_id);
        change.set_job(job);
        if (post.job != job) ask<wire::SChangeJob>(change);
        wire::CSetPet appoint;
        appoint.set_gird_id(post.gird_id);
        appoint.set_pet_id(pet->pet_id);
        appoint.set_own_id(me().player_id);
        if (!ask<wire::SSetPet>(appoint, notLed)) return;
    }
}

// Replaces the first employee for whose post there is a better pet without work. Managers are compared by leadership.
void Owner::improveStaff() {
    const std::set<int> notLed{wire::TEAM_LEAD_POINT_ONT_ENOUGH};
    const auto merit = [](int pet_id, int job) {
        return job == MANAGER ? double(PetData->getGuide(pet_id))
                              : pets::abilityAt(job, ConfigData->st_pet.at(pet_id).career, PetData->getAbility(pet_id));
    };
    for (const StaffSlot& post : std::vector(PetManagerData->PetTeam)) {
        if (!post.pet_data) continue;
        int best = post.pet_data->pet_id;
        for (const auto& [row, own] : PetData->getOwnData(PetDataModule::OWN_HAVE)) {
            if (!PetManagerData->findSlot(row->pet_id, own->own_id) &&
                merit(row->pet_id, post.job) > merit(best, post.job))
                best = row->pet_id;
        }
        if (best == post.pet_data->pet_id) continue;
        wire::CSetPet appoint;
        appoint.set_gird_id(post.gird_id);
        appoint.set_pet_id(best);
        appoint.set_own_id(me().player_id);
        ask<wire::SSetPet>(appoint, notLed);
        return;
    }
}

// Pays everybody what he asks for; a miser pays nothing.
void Owner::payStaff() {
    for (const OwnPet* pet : staff()) {
        const int asked = std::min(PetData->getSalary(pet->pet_id, pet->level), 99);
        const int wanted = habit == Habit::miserly ? 0 : std::max(pet->cur_capacity, asked);
        if (pet->cur_capacity == wanted) continue;
        wire::CSetPetCapacity pay;
        pay.set_pet_id(pet->pet_id);
        pay.set_capacity(wanted);
        ask<wire::SSetPetCapacity>(pay);
    }
}

// Buys treats, and gives each pet those that its species likes: the manager as many as there are, the others a few,
// while the manager has leadership to spare.
void Owner::feedStaff() {
    constexpr int leadershipKept = 15;
    for (const auto& [index, goods] : ShopDataModule::Offer(ShopData->offerOf(Toy_Type))) {
        const ShopRow& terms = ConfigData->st_shop.at(Toy_Type, goods.goods_id);
        const bool isPlainTreat = terms.item_id == dogBiscuit || terms.item_id == catBiscuit;
        const bool wanted = !missionsAskingFor(feedPetsMission).empty() || canSpare(PROP_GOLD_ID, 200 * terms.price);
        if (isPlainTreat && wanted && canSpare(PROP_GOLD_ID, 5 * terms.price)) buy(Toy_Type, index, 5);
    }
    const int manager = PetManagerData->getCashID();
    for (const OwnPet* pet : staff()) {
        for (const PropRow* treat : PetData->getFavourProp(ConfigData->st_pet.at(pet->pet_id).species_type)) {
            int spare = PetData->getGuide(manager);
            for (const OwnPet* member : staff())
                spare -= member->pet_id == manager ? 0 : PetData->getAbility(member->pet_id);
            const bool mayGrow = pet->pet_id == manager || spare > leadershipKept;
            const int count = int(std::min<std::int64_t>(owned(treat->config_id), pet->pet_id == manager ? 99 : 3));
            if (count && mayGrow && pet->level < ConfigData->st_pet_exp.countFromOne())
                use(treat->config_id, count, pet->pet_id);
        }
    }
}

void Owner::teachStaff() {
    for (const OwnPet* pet : staff()) {
        const auto notes = ConfigData->st_note.find(pet->pet_id);
        for (const NoteRow& note : notes) {
            if (std::ranges::count(pet->notes, note.config_id) || pet->level < notes.front().pet_lv ||
                me().level < note.play_lv || owned(note.prop_id) < note.prop_num ||
                !canSpare(PROP_GOLD_ID, note.gold_num))
                continue;
            wire::CStudyPetNote study;
            study.set_pet_id(pet->pet_id);
            study.set_note_id(note.config_id);
            ask<wire::SStudyPetNote>(study);
        }
        for (int pos = 0; const auto& skill : pets::uniqueSkills(ConfigData->st_pet.at(pet->pet_id))) {
            if (pet->exclusive_skill[pos++] || pet->level < skill.favourLevel ||
                owned(skill.prop_id) < skill.propNumber)
                continue;
            wire::CStudyExclusiveSkill study;
            study.set_pet_id(pet->pet_id);
            study.set_pos(pos);
            ask<wire::SStudyExclusiveSkill>(study);
        }
    }
}

// Rolls those skills again that do nothing in their pet's job, as long as that costs few cans.
void Owner::rollSkills() {
    constexpr int cheap = 4;
    const SkillExchangeRow& price = *ConfigData->st_skill_exchange.begin();
    for (const StaffSlot& post : std::vector(PetManagerData->PetTeam)) {
        if (!post.pet_data) continue;
        for (const PetSkill& skill : PetData->getSkillData(post.pet_data->pet_id)) {
            const int cost = effects::rerollPrice(price, skill.exchange);
            if (effects::worksAs(ConfigData->st_skill.at(skill.skill_id), post.job) || cost > cheap ||
                owned(price.prop) < cost)
                continue;
            wire::CChangePetSkill roll;
            roll.set_pet_id(post.pet_data->pet_id);
            roll.set_gird_id(skill.gird_id);
            roll.set_prop_id(price.prop);
            ask<wire::SChangePetSkill>(roll);
        }
    }
}
