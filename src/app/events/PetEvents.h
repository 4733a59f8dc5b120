#pragma once

#include <vector>

#include "app/QvEventCenter/QvEvent.h"

struct NewSkills {
    struct Skill {
        int skill_id = 0;
        int grid_id = 0;
    };
    int pet_id = 0;
    std::vector<Skill> skills;
};

namespace QvEvent {

inline constexpr Event<> ClosePetLayer{"Pet.ClosePetLayer"};
inline constexpr Event<> UpdataZhaoPinView{"Pet.UpdataZhaoPinView"};
inline constexpr Event<> UpdataSummonInfoView{"Pet.UpdataSummonInfoView"};
inline constexpr Event<> updatePetLevel{"Pet.updatePetLevel"};
inline constexpr Event<NewSkills> updatePetLevelUpSkill{"Pet.updatePetLevelUpSkill"};
inline constexpr Event<> updatePetSkin{"Pet.updatePetSkin"};
inline constexpr Event<int> petExchanged{"Pet.petExchanged"};  // the new pet
inline constexpr Event<> petUpdateExp{"Pet.petUpdateExp"};
inline constexpr Event<> petUpdateSkillReset{"Pet.petUpdateSkillReset"};
inline constexpr Event<> petUpdateSkillResetProp{"Pet.petUpdateSkillResetProp"};
inline constexpr Event<> updateAloneSkill{"Pet.updateAloneSkill"};
inline constexpr Event<> updateNote{"Pet.updateNote"};
inline constexpr Event<> FreeLotteryChange{"Pet.FreeLotteryChange"};

}  // namespace QvEvent
