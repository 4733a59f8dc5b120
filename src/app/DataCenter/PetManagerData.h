#pragma once

#include <deque>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "app/DataCenter/PetData.h"
#include "app/Shared.h"
#include "rules/formulas/Pets.h"

namespace wire {
class PetJob;
}

// What a member of the staff has said.
struct PetTalkEntry {
    std::string time, comment;
    int talk_type = 0;
};

// A place in the staff team.
struct StaffSlot {
    int gird_id = 0;
    int job = 0;  // a StaffJob; 0 = not open yet
    std::optional<OwnPet> pet_data;
    std::deque<PetTalkEntry> talkData;  // oldest first
};

// The tabs of the management window.
namespace ManageTab {
enum : int { staff = 1, menu = 2, customers = 3, finances = 4 };
}

// The staff team. Its pets are told apart by their kind and their owner, as some may be hired.
class PetManagerDataModule {
public:
    static constexpr int lowLoyalty = pets::lowLoyalty;

    void init();

    // The ManageTab that is open in the management window; 0 = closed.
    int UpdataTip = 0;
    // Refreshes the rows of this tab, if it is the open one.
    void refreshTab(int tab) const;

    std::vector<StaffSlot> PetTeam;  // by gird_id, from 1
    template <class Jobs>
    void initPetTeam(const Jobs& pet_jobs) {
        init();
        for (const auto& job : pet_jobs) addPetTeam(job);
        initTeamSkillData();
    }
    // If the message names no pet for a place, the place keeps the pet it had.
    void addPetTeam(const wire::PetJob& pet_job);
    void changeGirdJob(int gird_id, int job);
    // The pets that do this job, in the order of their places.
    std::vector<const StaffSlot*> getJobTeam(int job) const;
    std::vector<const StaffSlot*> getCookTeam() const { return getJobTeam(CHEF); }
    std::vector<const StaffSlot*> getFuwuTeam() const { return getJobTeam(WAITER); }
    int getCashID() const;  // the manager; 0 = none
    // Whether somebody does each of the three jobs.
    bool CheckPetIsOK() const { return getCashID() && !getCookTeam().empty() && !getFuwuTeam().empty(); }
    // The pet's place, with its job and its comments. Nothing for one that is not at work.
    const StaffSlot* findSlot(int pet_id, int own_id) const;
    // Returns the latest record of a member. The record in its StaffSlot may be out of date, but a hired pet has no
    // other.
    const OwnPet& asItIsNow(const OwnPet& member) const;
    // The wages that are due with every dish sold.
    std::int64_t getAllPetCapacity() const;
    // Adds a comment by everybody in the team to StaffSlot::talkData.
    void addPetTalkData();

    void setPetCapacity(int pet_id, int own_id, int cur_capacity);
    // For the player's own pets only.
    void setPetFidelity(int pet_id, int fidelity);
    void setPropForFidelity(int pet_id, int own_id, int fidelity);
    // Whether somebody thinks of leaving.
    bool CheckPetFidelity() const;

    // What the skills of the whole team add up to: `_N` and `_Num` in points, `_M` in percent.
    struct PetSkills {
        int lingdaoli_N = 0, lingdaoli_M = 0;  // leadership
        int xinzi_N = 0, xinzi_M = 0;          // off the expected salary
        int Sudu_M = 0;
    };
    struct TeamSkills {
        int Guke_Sudu_M = 0, AllPet_Sudu_M = 0;
        int AllPet_Xinzi_N = 0, AllPet_Xinzi_M = 0;
        int Menu_Se_Num = 0, Menu_Se_Num_M = 0, Menu_Xiang_Num = 0, Menu_Xiang_Num_M = 0;
        int Menu_Wei_Num = 0, Menu_Wei_Num_M = 0, Menu_Liang_Num = 0, Menu_Liang_Num_M = 0;
        std::unordered_map<int, PetSkills> pets;  // of the pets at work
    };
    TeamSkills PetTeam_Skill;
    // What skills change for this pet. Null for a pet that is not at work.
    const PetSkills* skillsOf(int pet_id) const;
    void initTeamSkillData();
    // The notes that the pets at work have learned. Some make materials cheaper.
    std::vector<const NoteRow*> PetTeam_Talent_Effect;

    // The favour level up to which the manager can still lead this pet. Nothing where the team sets no limit.
    std::optional<int> getPetMaxLevelForTeam(int pet_id) const;

private:
    OwnPet* member(int pet_id, int own_id);
    void setTeamSkillData(int pet_id, int value, int type);
    double getPetAttribute(int job, const OwnPet& member) const;
};
inline Shared<PetManagerDataModule> PetManagerData;
