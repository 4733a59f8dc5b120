#include "app/CTXunLu/CTPersonCircle.h"

#include <algorithm>

#include "app/CTAdorn/AdornControls.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/Ways.h"
#include "app/public/MapFrame.h"
#include "app/public/Requests.h"
#include "app/public/WayOut.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/texts/StaffTexts.h"
#include "engine/scene/Loop.h"
#include "rules/Ids.h"

using namespace engine;

namespace {

constexpr const char* choices[] = {"Image_managerbg", "Image_cookbg", "Image_waiterbg"};  // by job, from 1
constexpr Vec2 lifted{0, 50};
constexpr double ringScale = 0.7, pressedScale = 1.1;
constexpr double swiftness = 12;  // in a frame, the ring covers `swiftness * dt` of its remaining way

// Covers the whole screen, wherever the map has been moved to, and takes every touch that the ring doesn't.
class CatchLayer : public Widget {
public:
    bool hits(Vec2) const override { return true; }
};

void onPress(Node& node, std::function<void()> tapped) {
    auto& image = dynamic_cast<Widget&>(node);
    image.setTouchEnabled(true);
    image.onTouch([tapped = std::move(tapped)](const TouchEvent& event) {
        if (event.name != TouchEvent::moved) event.target.setScale(event.name == TouchEvent::began ? pressedScale : 1);
        if (event.name == TouchEvent::ended) tapped();
    });
}

void setPet(Employee pet, int gird_id) { requests::setPet(pet.pet_id, pet.own_id, gird_id); }

auto changeJobTo(int job) {
    return [job](const StaffSlot& slot) { requests::changeJob(slot.gird_id, job); };
}

bool isLast(int job) { return PetManagerData->getJobTeam(job).size() <= 1; }

}  // namespace

CTPersonCircle::CTPersonCircle() : uimap(QVutil->createCellNode("MainUI/Node_preview2")) {
    setScale(ringScale);
    setVisible(false);
    addCatchLayer();
    addChild(uimap.root, 2);
    uimap.widget("Image_1").setTouchEnabled(true);  // a touch on the disc leaves the ring open

    const auto does = [this](void (CTPersonCircle::*action)()) {
        return [this, action] {
            if (person_Node) (this->*action)();
        };
    };
    onPress(uimap["Image_managerbg"], does(&CTPersonCircle::chooseManager));
    onPress(uimap["Image_cookbg"], does(&CTPersonCircle::chooseCook));
    onPress(uimap["Image_waiterbg"], does(&CTPersonCircle::chooseWaiter));
    for (const char* choice : choices)
        onPress(*uimap[choice].child("Image_chosen"), [] { MoveMessage->show(Language->petManage.on_was_job); });
    onTap(uimap["Button_leave"], does(&CTPersonCircle::dismiss));
    onTap(uimap["Button_favor"], does(&CTPersonCircle::showPet));
    onTap(uimap["Button_sure"], [this] { Clean(); });
    markWayOut(uimap["Button_sure"]);
}

void CTPersonCircle::addCatchLayer() {
    const auto layer = make<CatchLayer>();
    layer->setTouchEnabled(true);
    layer->onTouch([this](const TouchEvent& event) {
        if (event.name != TouchEvent::began) return;
        Clean();
        MapFrame->closedByTapAt(event.touch.position);
    });
    addChild(layer, 1);
}

// ---- where it stands ----

void CTPersonCircle::SetPersonCircle(CTPersonNode& figure, int job) {
    if (job < MANAGER || job > WAITER) return Clean();
    for (int each = MANAGER; each <= WAITER; ++each)
        uimap[choices[each - 1]].child("Image_chosen")->setVisible(each == job);
    person_Node = &figure;
    person_Job = job;
    setVisible(true);
    showUpLevelTips(false);
    aside = {};
    follow(1);
}

void CTPersonCircle::Clean() {
    if (isVisible()) {
        showUpLevelTips(true);
        MapFrame->comeBack();
    }
    setVisible(false);
    person_Node = {};
    person_Job = 0;
}

void CTPersonCircle::onEnter() { Loop::current()->startAnimating(*this); }

void CTPersonCircle::animate(double dt) {
    if (!isVisible()) return;
    if (!person_Node || !person_Node->isRunning()) return Clean();
    follow(std::min(1.0, dt * swiftness));
}

// Moves the ring along with the figure. When a waiter walks behind controls, the ring glides around them.
void CTPersonCircle::follow(double share) {
    const Vec2 middle = getAdornPos() + lifted;
    aside += (MapFrame->inward(*this, *uimap.root, middle) - aside) * share;
    setPosition(middle + aside);
}

// Returns the middle of the furniture at which the pet works, or a waiter's own position.
Vec2 CTPersonCircle::getAdornPos() const {
    for (const Node* node = person_Node.get(); node; node = node->parent()) {
        if (const auto* furniture = dynamic_cast<const AdornNode*>(node))
            return furniture->position() + furniture->middle();
    }
    return person_Node->position();
}

// ---- what it does ----

void CTPersonCircle::chooseManager() {
    ask(Language->petManage.is_put_manager(petName()),
        [pet = person_Node->employee()](const StaffSlot&) { setPet(pet, 1); });
}

void CTPersonCircle::chooseCook() {
    const auto& text = Language->petManage;
    if (person_Job == MANAGER) return MoveMessage->show(text.manager_not_change);
    if (isLast(WAITER)) return Alert->show(text.need_one_fuwu);
    if (std::ssize(PetManagerData->getCookTeam()) >= CTAdornData->getStoveNums())
        return MoveMessage->show(text.not_enough_cook);
    ask(text.is_put_cooker(petName()), changeJobTo(CHEF));
}

void CTPersonCircle::chooseWaiter() {
    const auto& text = Language->petManage;
    if (person_Job == MANAGER) return MoveMessage->show(text.manager_not_change);
    if (isLast(CHEF)) return MoveMessage->show(text.need_one_cook);
    ask(text.is_put_fuwu(petName()), changeJobTo(WAITER));
}

void CTPersonCircle::dismiss() {
    const auto& text = Language->petManage;
    if (person_Job == MANAGER) return MoveMessage->show(text.manage_not_leave);
    if (isLast(person_Job)) return MoveMessage->show(person_Job == WAITER ? text.need_one_fuwu : text.need_one_cook);
    ask(text.pet_out_team(petName()), [](const StaffSlot& slot) { setPet({}, slot.gird_id); });
}

void CTPersonCircle::showPet() {
    const Employee pet = person_Node->employee();
    if (pet.own_id != RoleData->player_info.player_id) return MoveMessage->show(Language->petManage.not_look_me_pet);
    Ways::petDetail(pet.pet_id);
    Clean();
}

void CTPersonCircle::ask(const std::string& question, std::function<void(const StaffSlot&)> yes) {
    Alert->show(question, AlertModule::TYPE_YES_NO, [pet = person_Node->employee(), yes = std::move(yes)](bool agreed) {
        const StaffSlot* slot = PetManagerData->findSlot(pet.pet_id, pet.own_id);
        if (agreed && slot) yes(*slot);
    });
}

std::string CTPersonCircle::petName() const {
    const PetRow* row = ConfigData->st_pet.find(person_Node->employee().pet_id);
    return row ? row->pet_name : "";
}
