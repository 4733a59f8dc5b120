#include "app/Pet/PetAloneSkillLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PropData.h"
#include "app/IconPath.h"
#include "app/Pet/PetPortrait.h"
#include "app/QVutil.h"
#include "app/events/PetEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/money/Price.h"
#include "app/public/text/TextFit.h"
#include "app/texts/PetTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "pet.pb.h"
#include "rules/formulas/Pets.h"

using namespace engine;

namespace {

constexpr Color enough{90, 55, 34}, tooFew{202, 71, 71};

Price priceOf(const pets::UniqueSkill& skill) { return {skill.prop_id, skill.propNumber}; }

}  // namespace

PetAloneSkillLayer::PetAloneSkillLayer(int pet_id) : pet_id(pet_id) {
    loadCentered("PetUI/Node_skill_uniqueBG");
    standPet(uimap, pet_id);
    closesOn(tapOutside, atOnce);
    on(QvEvent::updateAloneSkill, [this] { updateAloneSkill(); });
    updateAloneSkill();
}

void PetAloneSkillLayer::updateAloneSkill() {
    uimap.text("Text_costNumInbag").setText(std::to_string(PropData->getPropNums(ITEM_UNIQUE_SKILL)));
    if (!PetData->isOwnPet(pet_id)) return;
    int pos = 0;
    for (const auto& skill : pets::uniqueSkills(ConfigData->st_pet.at(pet_id))) showSlot(++pos, skill);
}

void PetAloneSkillLayer::showSlot(int pos, const pets::UniqueSkill& skill) {
    const LayoutMap row = QVutil->createMap(uimap[formatText("FileNode_%d", pos)]);
    const SkillRow* known = ConfigData->st_skill.find(skill.skill_id);
    row.root->setVisible(known);
    if (!known) return;

    const OwnPet& pet = *PetData->getOwnPetData(pet_id);
    const bool learned = pet.exclusive_skill[pos - 1], learnable = !learned && pet.level >= skill.favourLevel;
    row["Image_zhezhao"].setVisible(!learned && !learnable);
    row["Image_complete"].setVisible(learned);
    row["Node_offer"].setVisible(!learned);
    onTap(row["Button_goto"], [this, pos, skill] { learn(pos, skill); });
    row.widget("Button_goto").setEnabled(learnable);

    row.image("Image_skill").load(IconPath->skillIcon(skill.skill_id));
    row.text("Text_name").setText(known->skill_name);
    row.text("Text_desc").setText(PetData->skillDesc(*known));
    fitText(row.text("Text_desc"));
    row.text("Text_favorlv").setText(std::to_string(skill.favourLevel));
    row.image("Image_costIcon").load(IconPath->getPropIcon(skill.prop_id));
    row.text("Text_costNum").setText(std::to_string(skill.propNumber));
    row.text("Text_costNum").setColor(priceOf(skill).isAffordable() ? enough : tooFew);
}

void PetAloneSkillLayer::learn(int pos, const pets::UniqueSkill& skill) const {
    if (!priceOf(skill).isAffordable()) return FastSkipHelper->skipLB(Language->petui.not_enough_BingGan, LB_PINK);
    wire::CStudyExclusiveSkill request;
    request.set_pet_id(pet_id);
    request.set_pos(pos);
    ask(Language->petui.is_activate_skill(skill.propNumber), [request] { NetEngine->sendMessage(request); });
}
