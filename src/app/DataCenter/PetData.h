#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "app/Shared.h"
#include "rules/Ids.h"
#include "rules/formulas/Recipes.h"
#include "rules/tables/PetRows.h"

namespace wire {
class PetData;
}
struct PropRow;

struct PetSkill {
    int gird_id = 0;
    int skill_id = 0;
    int exchange = 0;  // how often it was rolled again
    int x = 0;         // the value that was rolled; it counts in place of the skill's own
    friend bool operator==(const PetSkill&, const PetSkill&) = default;
};

// A pet that somebody owns, as last received from the server.
struct OwnPet {
    OwnPet() = default;
    explicit OwnPet(const wire::PetData& pet);

    int pet_id = 0;
    int own_id = 0;
    int level = 0;  // favour level
    int exp = 0;    // favour within the level
    int fidelity = 0;
    int cur_capacity = 0;                   // the salary that is paid
    int state = 0;                          // 0 idle, 1 in the staff team, 2 poached, 3 for rent, 4 rented out
    std::vector<PetSkill> skill_datas;      // by slot
    std::vector<int> notes;                 // rows of st_note_skill, as they were learned
    std::array<bool, 3> exclusive_skill{};  // which of its three unique skills are unlocked
};

// A pet in a list. `own` is null unless the player has it.
struct ListedPet {
    const PetRow* row;
    const OwnPet* own;
};

// The player's pets, and what they are worth.
class PetDataModule {
public:
    static constexpr int RESET_SKILL_PROPID = 50023;
    enum Skin_Way { SKIN_SHOP = 1, SKIN_ACTIVITY, SKIN_BETA, SKIN_LUCKY };
    enum New_Attribute_Type { TYPE_ACCOUNTANT = 1, TYPE_COOKING, TYPE_SETVE, TYPE_CHARM };
    enum Own_Type { OWN_ALL = 1, OWN_HAVE, OWN_HAVE_NOT };
    enum Sort_Type { SORT_FAVOUR = 1, SORT_GUIDE, SORT_ABILITY, SORT_QUALITY };

    void init() {}

    // ---- owned pets: a pet that the tables don't know is left out, with a line in the log ----
    void addPetData(const wire::PetData& pet);
    // Replaces only the pet's record: skins and breaks stay.
    void changeSkillData(const wire::PetData& pet);
    // Null for a pet that the player doesn't have. Pointers to a record are valid until the game restarts.
    const OwnPet* getOwnPetData(int pet_id) const;
    OwnPet* getOwnPetData(int pet_id) { return const_cast<OwnPet*>(std::as_const(*this).getOwnPetData(pet_id)); }
    bool isOwnPet(int pet_id) const { return getOwnPetData(pet_id) != nullptr; }
    std::vector<ListedPet> getOwnData(Own_Type which) const;
    std::vector<PetSkill> getSkillData(int pet_id) const;
    std::vector<int> getAloneSkilldata(int pet_id) const;  // its unlocked unique skills
    double getPetrOwnRate() const;                         // from 0 to 1

    // ---- new since the rewards were last shown ----
    std::unordered_set<int> newPetData;
    std::unordered_map<int, int> newPetSkinData;  // skin -> pet
    void clearNewPetData();

    // ---- the last recruitment, for its reveal ----
    struct Drawn {
        int reward_type = 0;  // RW_ICON_RIM is a skin, anything else a pet
        int item_id = 0;
        friend bool operator==(const Drawn&, const Drawn&) = default;
    };
    std::vector<Drawn> Local_Summon_PetId;
    std::unordered_set<int> Local_New_PetId;

    // ---- skins: the base look has the pet's own id ----
    void addPetSkinData(int pet_id, int skin_id, std::optional<int> worn = {});
    void setPetSkin(int pet_id, int skin_id);
    int getPetSkin(int pet_id) const;  // art is found by this id
    bool isOwnPetSkin(int pet_id, int skin_id) const;
    std::string getPetName(int pet_id) const;
    int getPetQuality(int pet_id) const;

    // ---- breaks: levels that a pet gains each time the player gets it again ----
    void addPetBreak(int pet_id, int advance) { petBreak[pet_id] = advance; }
    int getPetBreak(int pet_id) const;
    // Break levels that the reveal after a recruitment still has to show, by pet, the oldest first.
    std::unordered_map<int, std::vector<int>> petBreakTag;
    void addBraks(int pet_id, int advance) { petBreakTag[pet_id].push_back(advance); }
    void clearOldBrak(int pet_id);
    void clearAllBrak() { petBreakTag.clear(); }

    // How the pet reacts to a touch at `position`; null if it doesn't care.
    const PetFaceRow* getPetFaceData(int pet_id, int position, int level) const;
    // What the species eats: 1 dogs, 2 cats.
    std::vector<const PropRow*> getFavourProp(int species) const;

    // ---- values, with what breaks and the staff's skills add. Without a level: the pet's own, 1 if not owned ----
    int getGuide(int pet_id, std::optional<int> level = {}) const;
    int getAbility(int pet_id, std::optional<int> level = {}) const;
    int getSalary(int pet_id, int level) const;
    // How good one of the player's pets is at the job that `kind` stands for, or its charm. `career` is the job that it
    // has now. 0 for a pet that the player doesn't have.
    double getNewAttributeOfId(int career, int pet_id, New_Attribute_Type kind) const;
    static double forCareer(int career, StaffJob wanted, double ability);
    static int getCharm(int guide) { return guide / 10; }
    struct Bonus {
        int add_command = 0, add_ability = 0;
        friend bool operator==(const Bonus&, const Bonus&) = default;
    };
    Bonus getPetBreakAttributeOfId(int pet_id, std::optional<int> advance = {}) const;
    // The attributes of a dish with what the staff's skills add.
    recipes::Attributes getMenuDataForSkill(const recipes::Attributes& dish) const;
    int getFavourLevelForNum(int skillSlot) const;
    int getFavourLevelForExp(std::int64_t exp) const;  // 0 below the first

    void getSortData(Sort_Type order, std::vector<ListedPet>& pets) const;

    // The text of the skill, with the value that the pet rolled in this slot, if it is known.
    std::string skillDesc(const SkillRow& skill, int pet_id = 0, int gird_id = 0) const;
    static std::string SkillNoteDesc(const NoteRow& note);

private:
    struct Skins {
        std::vector<int> skins;
        int skin = 0;
    };
    const PetSkinRow* wornSkin(int pet_id) const;

    std::unordered_map<int, OwnPet> ownPetData;
    std::unordered_map<int, Skins> petOwnSkinsData;  // also of pets that the player doesn't have yet
    std::unordered_map<int, int> petBreak;
};
inline Shared<PetDataModule> PetData;
