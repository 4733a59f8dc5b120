#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/DyPetStory.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/PetEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/events/StaffEvents.h"
#include "app/models/MessageHandlers.h"
#include "app/public/QvSound.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/ErrMessage.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/RewardTip.h"
#include "app/texts/PetTexts.h"
#include "engine/Log.h"
#include "engine/files/Settings.h"
#include "error_message.pb.h"
#include "pet.pb.h"

namespace {

// Returns the player's pet that a message is about. If he hasn't got it, that is the server's mistake, and no reason to
// stop.
OwnPet* ownPet(int pet_id) {
    OwnPet* pet = PetData->getOwnPetData(pet_id);
    if (!pet) engine::log("the server changes pet {}, which the player does not have", pet_id);
    return pet;
}

// ---- the staff team ----

void updateFiguresOnMap() {
    QvEventCenter->DispichEvent(QvEvent::StaffChanged);
    if (CTTileData->CirclePerson) CTTileData->CirclePerson->Clean();
}

void onGetTeam(const wire::SGetTeam& msg) {
    PetManagerData->initPetTeam(msg.pet_jobs());
    PetManagerData->refreshTab(ManageTab::staff);
    updateFiguresOnMap();
}

void onSetPet(const wire::SSetPet& msg) {
    if (msg.ret() == wire::TEAM_LEAD_POINT_ONT_ENOUGH) return Alert->show(Language->petui.manager_leader_not_enough);
    if (msg.ret() != wire::SUCCESS) return ErrMessage->show(msg.ret());
    NetEngine->sendMessage(wire::CGetTeam());
    QvSound->PlayJapanPetSound(msg.pet_id(), PetVoice::setpet);
}

void onSetPetCapacity(const wire::SSetPetCapacity& msg) {
    const auto& pet = msg.pet_data();
    if (msg.ret() == wire::SUCCESS)
        PetManagerData->setPetCapacity(pet.pet_id(), pet.own_id(), pet.cur_capacity());
    else
        ErrMessage->show(msg.ret());
    PetManagerData->refreshTab(ManageTab::staff);  // after a refusal, back to the salary that is paid
}

void onChangeJob(const wire::SChangeJob& msg) {
    PetManagerData->changeGirdJob(msg.gird_id(), msg.job());
    updateFiguresOnMap();
    PetManagerData->initTeamSkillData();
    PetManagerData->refreshTab(ManageTab::staff);
}

void onChangeFidelity(const wire::SChangeFidelity& msg) {
    for (const auto& pet : msg.data()) PetManagerData->setPetFidelity(pet.pet_id(), pet.fidelity());
    if (PetManagerData->CheckPetFidelity() && Define->ButtonTalkData.add(TalkQueues::loyaltyLow))
        QvEventCenter->DispichEvent(QvEvent::updateButtonTalk);
    PetManagerData->refreshTab(ManageTab::staff);
}

// ---- growth ----

void onPetLevelUp(const wire::SPetLevelUp& msg) {
    OwnPet* pet = ownPet(msg.pet_data().pet_id());
    if (!pet) return;
    const std::size_t known = pet->skill_datas.size();
    DyPetStory->readData();
    DyPetStory->addStories(pet->pet_id, pet->level, msg.pet_data().level());
    pet->level = msg.pet_data().level();
    pet->exp = msg.pet_data().exp();
    if (msg.pet_data().skill_datas().empty()) {
        QvEventCenter->DispichEvent(QvEvent::updatePetLevel);
        return;
    }
    pet->skill_datas = OwnPet(msg.pet_data()).skill_datas;
    PetManagerData->initTeamSkillData();
    QvEventCenter->DispichEvent(QvEvent::updatePetLevel);
    NewSkills opened{.pet_id = pet->pet_id, .skills = {}};
    for (std::size_t i = known; i < pet->skill_datas.size(); ++i)
        opened.skills.push_back({pet->skill_datas[i].skill_id, pet->skill_datas[i].gird_id});
    QvEventCenter->DispichEvent(QvEvent::updatePetLevelUpSkill, opened);
}

void onChangePetSkill(const wire::SChangePetSkill& msg) {
    MoveMessage->show(Language->petui.reset_succeed);
    PetData->changeSkillData(msg.pet_data());
    PetManagerData->initTeamSkillData();
    QvEventCenter->DispichEvent(QvEvent::petUpdateSkillResetProp);
    QvEventCenter->DispichEvent(QvEvent::petUpdateSkillReset);
}

void onStudyPetNote(const wire::SStudyPetNote& msg) {
    if (msg.has_pet_id() && msg.has_note_id())
        if (OwnPet* pet = ownPet(msg.pet_id())) pet->notes.push_back(msg.note_id());
    PetManagerData->initTeamSkillData();
    QvEventCenter->DispichEvent(QvEvent::updateNote);
}

void onStudyExclusiveSkill(const wire::SStudyExclusiveSkill& msg) {
    OwnPet* pet = ownPet(msg.pet_id());
    if (!pet || msg.pos() < 1 || msg.pos() > static_cast<int>(pet->exclusive_skill.size())) return;
    pet->exclusive_skill[msg.pos() - 1] = true;
    PetManagerData->initTeamSkillData();
    MoveMessage->show(Language->petui.skill_is_open);
    QvEventCenter->DispichEvent(QvEvent::updateAloneSkill);
}

void onSetPetSkin(const wire::SSetPetSkin& msg) {
    PetData->setPetSkin(msg.pet_id(), msg.skin_id());
    QvSound->PlayJapanPetSound(msg.pet_id(), PetVoice::skin);
    QvEventCenter->DispichEvent(QvEvent::updatePetSkin);
}

// ---- newcomers ----

void onNewPetSkin(const wire::SNewPetSkin& msg) {
    PetData->addPetSkinData(msg.pet_id(), msg.skin_id());
    if (!Define->OnSummonLayer) RewardTip->addToShow(RW_ICON_RIM, msg.skin_id(), 1);
}

// Shows the player his new pet. The pet itself has come in an earlier message.
void onPetExchange(const wire::SPetExchange& msg) {
    RewardTip->addToShow(RW_HERO, msg.pet_id(), 1);
    QvEventCenter->DispichEvent(QvEvent::petExchanged, msg.pet_id());
}

// Reports the first recruitment on this device.
void reportFirstSummon() {
    if (!edition().tellsPublisher || engine::settings.getTruth("FirstSummon")) return;
    engine::settings.set("FirstSummon", true);
    SDKCenter->setUserInfo(RoleData->player_info.name, std::to_string(RoleData->player_info.level), 5);
}

void onPetSummon(const wire::SPetSummon& msg) {
    reportFirstSummon();
    auto& drawn = PetData->Local_Summon_PetId;
    drawn.clear();
    for (const auto& reward : msg.rewards()) {
        const int id = reward.item_id();
        if (reward.reward_type() == RW_ICON_RIM) {
            // A new pet comes with its base look, which isn't a reward of its own.
            const auto added = PetData->newPetSkinData.find(id);
            if (added != PetData->newPetSkinData.end() && added->second == id) continue;
        } else {
            ++RoleData->player_info.summon_num;
        }
        drawn.push_back({reward.reward_type(), id});
    }
    const std::string times = drawn.size() > 2 ? "10" : "1";
    SDKCenter->setEventInfo({{"userid", RoleData->user_id},
                             {"gachaid", std::to_string(RoleData->player_info.summon_num)},
                             {"rotation", times},
                             {"pinkdiamond", "0"},
                             {"staffid", times},
                             {"datetime", "0"},
                             {"dogcoin", "0"}},
                            146);
    QvEventCenter->DispichEvent(QvEvent::UpdataSummonInfoView);
}

// Handles the messages about pets and the staff team.
struct PetCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<PetCtrl>);

}  // namespace

void PetCtrl::init() {
    on<wire::SGetAllPets>([](const wire::SGetAllPets& msg) {
        for (const auto& pet : msg.pet_datas()) PetData->addPetData(pet);
        // The player already knows these.
        PetData->clearNewPetData();
    });
    on<wire::SNewPet>([](const wire::SNewPet& msg) {
        if (!msg.has_pet_data()) return;
        PetData->Local_New_PetId.insert(msg.pet_data().pet_id());
        PetData->addPetData(msg.pet_data());
    });
    on<wire::SNewPetSkin>(onNewPetSkin);
    onSuccess<wire::SPetExchange>(onPetExchange);
    onSuccess<wire::SPetSummon>(onPetSummon);
    on<wire::SPetAdvance>([](const wire::SPetAdvance& msg) {
        if (!msg.has_pet_data()) return;
        PetData->addBraks(msg.pet_data().pet_id(), msg.pet_data().advance());
        PetData->addPetBreak(msg.pet_data().pet_id(), msg.pet_data().advance());
    });

    on<wire::SPetExpChange>([](const wire::SPetExpChange& msg) {
        if (OwnPet* pet = ownPet(msg.pet_data().pet_id())) pet->exp = msg.pet_data().exp();
    });
    on<wire::SPetLevelUp>(onPetLevelUp);
    onSuccess<wire::SChangePetSkill>(onChangePetSkill);
    onSuccess<wire::SStudyPetNote>(onStudyPetNote);
    onSuccess<wire::SStudyExclusiveSkill>(onStudyExclusiveSkill);
    onSuccess<wire::SSetPetSkin>(onSetPetSkin);

    on<wire::SGetTeam>(onGetTeam);
    on<wire::SSetPet>(onSetPet);
    on<wire::SSetPetCapacity>(onSetPetCapacity);
    onSuccess<wire::SChangeJob>(onChangeJob);
    on<wire::SChangeFidelity>(onChangeFidelity);
    on<wire::SUnlockTeamGird>([](const wire::SUnlockTeamGird& msg) {
        for (const auto& job : msg.pet_jobs()) PetManagerData->addPetTeam(job);
    });

    // Pets can't be poached or rented yet, so messages about that are ignored.
    on<wire::SGetPetPage>([](const auto&) {});
    on<wire::SDigPet>([](const auto&) {});
    on<wire::SGetBackPet>([](const auto&) {});
    on<wire::SPetRent>([](const auto&) {});
    on<wire::SGetRentList>([](const auto&) {});
    on<wire::SRent>([](const auto&) {});
    on<wire::SDigOut>([](const auto&) {});
    on<wire::SGiveBackPet>([](const auto&) {});
    on<wire::SFlyBack>([](const auto&) {});
}
