#include "app/PetManage/EmployeeCell.h"

#include <algorithm>

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/IconPath.h"
#include "app/PetManage/PetChooseLayer.h"
#include "app/PetManage/addZClayer.h"
#include "app/QVutil.h"
#include "app/net/NetEngine.h"
#include "app/public/Requests.h"
#include "app/public/SkillFace.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/items/TipNodeHelper.h"
#include "app/public/text/TextFit.h"
#include "app/texts/FurnitureTexts.h"
#include "app/texts/PetTexts.h"
#include "app/texts/StaffTexts.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "pet.pb.h"
#include "rules/Ids.h"

using namespace engine;

namespace {

constexpr int skillSlots = 10;
constexpr double nameWidth = 88, nameAboveLoyalty = 19, warningScale = 0.6;
constexpr double levelAboveWord = 12, levelAlone = 1.25, opacityOfLater = 170;
// The skills of all rows line up in columns. Skills after the next one to learn are smaller.
constexpr double firstSkill = -183, skillStep = 62, learnedSize = 1.03, laterSize = 0.8;
constexpr Vec2 warningPlace{-392, 26};
constexpr Color tooLittle{255, 0, 0};

bool isOwn(const OwnPet& pet) { return pet.own_id == RoleData->player_info.player_id; }

bool setSalary(const OwnPet& pet, int amount) {
    if (!isOwn(pet)) {
        Alert->show(Language->petui.not_self_pet_change_money);
        return false;
    }
    wire::CSetPetCapacity request;
    request.set_pet_id(pet.pet_id);
    request.set_capacity(amount);
    NetEngine->sendMessage(request, false);
    return true;
}

}  // namespace

EmployeeCell::EmployeeCell(Node& root) : ManageRow(root), salary(root) {
    const LayoutMap row = map();
    for (const char* opener : {"Image_head", "Button_Add"}) onTap(row[opener], [this] { openChoosePetLayer(); });
    onTap(row["Image_chef"], [this] { changeJob(CHEF); });
    onTap(row["Image_waiter"], [this] { changeJob(WAITER); });
    onTap(row["Button_loyaltyplus"], [this] { openTreats(); });
}

void EmployeeCell::init(const StaffSlot& shown, int page, const std::function<void()>& tapped) {
    slot = shown;
    const State state = !slot.job ? locked : slot.pet_data ? filled : vacant;
    setState(state, page);
    Node& name = map()["Text_foodname_M"];
    name.setPosition(name.position().x, page == 1 ? nameAboveLoyalty : 0);
    if (state == filled) {
        setCheckBoxTouch([this, tapped] {
            if (!salary.hideBubble()) tapped();
        });
        return setUI(*slot.pet_data);
    }
    setCheckBoxTouch({});
    salary.show({});
    if (state == locked) showOpeningLevel(&RestaurantLevelRow::employee_max, slot.gird_id);
}

void EmployeeCell::openChoosePetLayer() const { ScreenLayer::open<PetChooseLayer>(slot); }

void EmployeeCell::openTreats() const {
    ScreenLayer::open<addZClayer>(*slot.pet_data, map()["Button_loyaltyplus"].worldPosition());
}

// ---- the pet ----

void EmployeeCell::setUI(const OwnPet& pet) {
    const LayoutMap row = map();
    const OwnPet& grown = PetManagerData->asItIsNow(pet);
    const PetRow* kind = ConfigData->st_pet.find(pet.pet_id);
    row.image("Image_head").load(IconPath->PetHeadIcon(pet.pet_id));
    row.text("Text_foodname_M").setText(kind ? kind->pet_name : "");
    fitWidth(row.text("Text_foodname_M"), nameWidth);
    row.text("Text_time").setText(isOwn(pet) ? "-" : "00:00:00");
    row["Button_loyaltyplus"].setVisible(isOwn(pet));
    row.text("Text_lead").setText(std::to_string(PetData->getGuide(pet.pet_id, grown.level)));
    row.text("Text_ability").setText(std::to_string(PetData->getAbility(pet.pet_id, grown.level)));
    showSalary(pet, grown.level);
    showLoyalty(pet.fidelity);
    showJob();
    showSkills(grown);
}

void EmployeeCell::showSalary(const OwnPet& pet, int level) {
    const int expected = PetData->getSalary(pet.pet_id, level);
    salary.show({.subject = pet.pet_id,
                 .stored = pet.cur_capacity,
                 .least = 0,
                 .most = std::max(0, ConfigData->st_const_data.number("max_staff_pay") - 1),
                 .isUnderWay = NetEngine->isAwaited<wire::SSetPetCapacity>(),
                 .suggested = expected,
                 .colorOf = [=](int amount) { return amount < expected ? std::optional(tooLittle) : std::nullopt; },
                 .send = [pet](int amount) { return setSalary(pet, amount); }});
}

void EmployeeCell::showLoyalty(int fidelity) {
    map().text("Text_loyalty").setText(std::to_string(fidelity));
    map().get<LoadingBar>("LoadingBar_loyalty").setPercent(fidelity);
    if (fidelity >= PetManagerDataModule::lowLoyalty) {
        if (TX_zc) TX_zc->removeFromParent();
        TX_zc = {};
        return;
    }
    if (TX_zc) return;
    const auto warning = IconPath->otherArmatureModle("TX_glygbuzu");
    if (!warning) return;
    warning->setPosition(warningPlace);
    warning->setScale(warningScale);
    warning->play("TX_glygbuzu");
    map()["Node_center"].addChild(warning, 99);
    TX_zc = warning.get();
}

void EmployeeCell::showJob() const {
    const LayoutMap row = map();
    row["Image_managerquan"].setVisible(slot.job == MANAGER);
    for (const auto& [name, job] : {std::pair{"Image_chef", CHEF}, {"Image_waiter", WAITER}}) {
        Node& toggle = row[name];
        toggle.setVisible(slot.job != MANAGER);
        toggle.setOpacity(slot.job == job ? 255 : 150);
        toggle.child("Image_xuanzhong")->setVisible(slot.job == job);
    }
}

void EmployeeCell::showSkills(const OwnPet& pet) const {
    const int learned = std::min<int>(std::ssize(pet.skill_datas), skillSlots);
    for (int place = 1; place <= skillSlots; ++place) {
        const LayoutMap cell = QVutil->createMap(map()["FileNode_skill" + std::to_string(place)]);
        const PetSkill* skill = place <= std::ssize(pet.skill_datas) ? &pet.skill_datas[place - 1] : nullptr;
        const SkillRow* known = skill ? ConfigData->st_skill.find(skill->skill_id) : nullptr;
        showSkillSlot(cell, place, known);
        const bool isNext = place == learned + 1;
        cell.root->setPosition(firstSkill + skillStep * (place - 1), 0);
        cell.root->setScale(place > learned + 1 ? laterSize : learnedSize);
        cell.root->setOpacity(place > learned + 1 ? opacityOfLater : 255);
        cell["Text_word_lock"].setOpacity(isNext ? 255 : 0);
        cell["Text_word_lvl"].setPosition(0, isNext ? levelAboveWord : 0);
        cell["Text_word_lvl"].setScale(isNext ? 1 : levelAlone);
        cell.image("Image_skill_lock").load(isNext ? "UI/managementUI/socket_next.png" : "UI/managementUI/socket.png");
        if (!known) continue;
        TipNodeHelper->registItemTip(
            cell.widget("Image_kuang"),
            {.tipType = Skill_Info, .skill_id = known->skill_id, .petId = pet.pet_id, .gird_id = skill->gird_id});
    }
}

// ---- chef or waiter ----

void EmployeeCell::changeJob(int job) const {
    if (slot.job == job) return;
    if (PetManagerData->getJobTeam(slot.job).size() <= 1)
        return Alert->show(slot.job == WAITER ? Language->petManage.need_one_fuwu : Language->petManage.need_one_cook);
    if (job == CHEF && std::ssize(PetManagerData->getCookTeam()) >= CTAdornData->getStoveNums())
        return Alert->show(Language->adorn.not_kitchen);
    requests::changeJob(slot.gird_id, job);
}
