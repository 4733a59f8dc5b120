#include "app/Pet/SkillGetLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/public/SkillFace.h"

using namespace engine;

namespace {

constexpr double panelHeight = 130;
constexpr double comeTime = 0.03, stayTime = 2, goTime = 0.3;

}  // namespace

SkillGetLayer::SkillGetLayer(NewSkills learned) : ScreenLayer(clear), learned(std::move(learned)) {
    loadCentered("PetUI/Node_skill_get");
    showNext();
}

void SkillGetLayer::showNext() {
    if (shown == learned.skills.size()) return removeSelf();
    const auto [skill_id, grid_id] = learned.skills[shown++];
    const SkillRow* skill = ConfigData->st_skill.find(skill_id);
    if (!skill) return showNext();

    showSkillFace(uimap, "Text_skill_name_M", *skill, learned.pet_id, grid_id);
    Node& panel = uimap["Node_skill_get"];
    panel.setPosition(0, -panelHeight);
    panel.run(sequence(moveTo(comeTime, {0, 0}), delay(stayTime),
                       moveTo(goTime, {0, (size().height + panelHeight) / 2}), call([this] { showNext(); })));
}
