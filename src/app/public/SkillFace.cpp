#include "app/public/SkillFace.h"

#include "app/DataCenter/PetData.h"
#include "app/IconPath.h"
#include "app/public/text/TextFit.h"
#include "app/texts/PetTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Pets.h"

namespace {

void showPicture(const LayoutMap& map, const SkillRow& skill) {
    map.image("Image_skill").load(IconPath->skillIcon(skill.skill_id));
    map.image("Image_kuang").load(IconPath->skillCircle(skill.career_limit));
}

}  // namespace

void showSkillFace(const LayoutMap& map, std::string_view nameLabel, const SkillRow& skill, int pet_id, int gird_id) {
    const bool ofOneJob = skill.career_limit >= MANAGER && skill.career_limit <= WAITER;
    const auto& job = Language->petui.skillCircle[ofOneJob ? skill.career_limit : effects::anyJob];
    showPicture(map, skill);
    map.text(nameLabel).setText(skill.skill_name);
    map.text("Text_desc").setText(PetData->skillDesc(skill, pet_id, gird_id) + "，" + job.careerLimitDesc);
    fitText(map.text("Text_desc"));
}

void showSkillSlot(const LayoutMap& cell, int slot, const SkillRow* skill) {
    for (const char* learned : {"Image_skill", "Image_kuang"}) cell[learned].setVisible(skill);
    for (const char* locked : {"Image_skill_lock", "Text_word_lvl", "Text_word_lock"}) cell[locked].setVisible(!skill);
    if (skill) return showPicture(cell, *skill);
    cell.text("Text_word_lvl").setText(std::to_string(PetData->getFavourLevelForNum(slot)));
}
