#include "app/Spare/ChooseLayer.h"

#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/Spare/TipUIHelper.h"
#include "app/events/StaffEvents.h"
#include "app/public/items/CellHelper.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

ChooseLayer::ChooseLayer(DyCall& call, DyCall::LimitedDraw first) : call(call) {
    loadCentered("CallUIall/CallUIView_servantChoose");
    closesOn("Button_X");
    onTap(uimap["Button_confirm"], [this] {
        this->call.chooseData = selected;
        QvEventCenter->DispichEvent(QvEvent::ServantChoose);
        close();
    });
    callHeroCell(first);
    showEffect();
}

void ChooseLayer::callHeroSelect() {
    const auto fill = [this](const LayoutMap& head, const DyCall::LimitedDraw& entry) {
        showHead(head, entry.hero_id, entry.hero_id == selected.hero_id);
        head.widget("Image_headIcon").setTouchEnabled(true);
        onTap(head["Image_headIcon"], [this, entry] { callHeroCell(entry); });
    };
    fillGrid(uimap["ScrollView_list"], "HeadUIall/HeadUI_withStar", call.limit_active_data, fill,
             {.cell = {94, 100}, .across = 4});
}

void ChooseLayer::callHeroCell(DyCall::LimitedDraw entry) {
    selected = entry;
    callHeroSelect();
    const DyCall::Hero& hero = call.st_hero.at(entry.hero_id);
    uimap.text("Text_servantName_N").setText(hero.name);
    showHead(QVutil->createMap(uimap["ProjectNode_head"]), entry.hero_id, false);
    for (std::size_t i = 0; i < hero.skills.size(); ++i) {
        const std::string slot = std::to_string(i + 1);
        auto& icon = uimap.image("Image_skill_0" + slot);
        icon.setVisible(hero.skills[i].has_value());
        if (const auto& skill = hero.skills[i]) {
            icon.load(skill->icon);
            TipUIHelper::registSkillTip(icon, skill->desc1);
        }
        CellHelper::setCell(QVutil->createMap(uimap["ProjectNode_consume_material_0" + slot]), RW_PROP, call.propid[i],
                            entry.prop_number[i]);
    }
    uimap.image("Image_baojuIcon").load(hero.baoju.icon);
    uimap.text("Text_baojuInfo_N").setText(hero.baoju.name + "\n" + hero.baoju.desc);
}

void ChooseLayer::showHead(const LayoutMap& head, int hero_id, bool marked) const {
    const DyCall::Hero& hero = call.st_hero.at(hero_id);
    head.image("Image_headIcon").load(hero.icon);
    head["Image_headIcon_out"].setVisible(false);
    head["Image_selected"].setVisible(marked);
    for (int count = 0; const auto& star : head["ProjectNode_star"].children())
        star->setVisible(count++ < hero.fullcardstar);
}
