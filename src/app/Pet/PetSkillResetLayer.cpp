#include "app/Pet/PetSkillResetLayer.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PropData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/Pet/PetPortrait.h"
#include "app/QvWidget/CellList.h"
#include "app/events/PetEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/SkillFace.h"
#include "app/texts/PetTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "pet.pb.h"
#include "rules/formulas/Pets.h"

using namespace engine;

namespace {

constexpr Size rowSize{560, 100};
constexpr double rowGap = 8;
constexpr Color enough{255, 255, 255}, tooFew{255, 130, 110};

}  // namespace

PetSkillResetLayer::PetSkillResetLayer(int pet_id, int gird_id) : petId(pet_id), girdId(gird_id) {
    loadCentered("PetUI/Node_skill_reset");
    standPet(uimap, pet_id);
    closesOn(tapOutside);
    onTapOnce(uimap["Button_reset"], [this] { reroll(); });
    on(QvEvent::petUpdateSkillReset, [this] { showSkills(); });
    on(QvEvent::petUpdateSkillResetProp, [this] { updateSpend(); });
    showSkills();

    const auto skills = PetData->getSkillData(petId);
    if (const auto chosen = std::ranges::find(skills, girdId, &PetSkill::gird_id); chosen != skills.end())
        CellList::of(uimap["ScrollView_1"]).bringIntoSight(static_cast<int>(chosen - skills.begin()));
    showEffect();
}

void PetSkillResetLayer::showSkills() {
    fillList(uimap["ScrollView_1"], "PetUI/Node_skill", PetData->getSkillData(petId),
             [this](const LayoutMap& row, const PetSkill& skill) { updateSkillCellData(row, skill); },
             {.cell = rowSize, .gap = rowGap});
    const auto chosen = chosenSkill();
    uimap["Node_wish"].setVisible(chosen.has_value());
    if (chosen) uimap.image("Image_old").load(IconPath->skillIcon(chosen->skill_id));
    updateSpend();
}

void PetSkillResetLayer::updateSkillCellData(const LayoutMap& row, const PetSkill& skill) {
    const SkillRow* known = ConfigData->st_skill.find(skill.skill_id);
    showSkillFace(row, "Text_name", known ? *known : SkillRow{}, petId, skill.gird_id);
    const bool chosen = skill.gird_id == girdId;
    row["Image_normal"].setVisible(!chosen);
    row["Image_choose"].setVisible(chosen);
    row["Image_skill_chosen"].setVisible(chosen);
    row["Image_choose2_KE"].setVisible(chosen && edition().framesChosenSkill);
    onTap(row["Image_normal"], [this, gird_id = skill.gird_id] {
        girdId = gird_id;
        showSkills();
    });
}

std::optional<PetSkill> PetSkillResetLayer::chosenSkill() const {
    for (const PetSkill& skill : PetData->getSkillData(petId))
        if (skill.gird_id == girdId) return skill;
    return {};
}

std::optional<Price> PetSkillResetLayer::price() const {
    const SkillExchangeRow* row = ConfigData->st_skill_exchange.find(PetDataModule::RESET_SKILL_PROPID);
    const auto skill = chosenSkill();
    if (!row || !skill) return {};
    return Price{row->prop, effects::rerollPrice(*row, skill->exchange)};
}

void PetSkillResetLayer::updateSpend() {
    Label& counts = uimap.text("Text_propnum_M");
    const auto due = price();
    if (!due) return counts.setText("0");
    uimap.image("Image_pricestyle").load(IconPath->getPropIcon(due->prop_id));
    counts.setText(formatText("%d/%d", due->amount, PropData->getPropNums(due->prop_id)));
    counts.setColor(due->isAffordable() ? enough : tooFew);
}

void PetSkillResetLayer::reroll() {
    const auto due = price();
    if (!due) return;
    if (!due->isAffordable()) return FastSkipHelper->skipLB(Language->petui.not_enough_skill_can, LB_PINK);
    wire::CChangePetSkill request;
    request.set_pet_id(petId);
    request.set_gird_id(girdId);
    request.set_prop_id(due->prop_id);
    NetEngine->sendMessage(request);
}
