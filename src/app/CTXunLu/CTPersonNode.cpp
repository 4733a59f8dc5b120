#include "app/CTXunLu/CTPersonNode.h"

#include <algorithm>

#include "app/CTAdorn/CTPropNode.h"
#include "app/CTXunLu/CTPersonCircle.h"
#include "app/CTXunLu/Customer.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/GuestData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/MapTile/MainMapListener.h"
#include "app/ScreenLayer.h"
#include "app/public/CTGuideManage.h"
#include "app/public/story/StoryNode.h"
#include "engine/Log.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Widget.h"

using namespace engine;

namespace {

constexpr Vec2 feet{0, -10};
constexpr double stature = 0.86;  // scale, so that neighbours at a table don't hide each other
constexpr Size touchSize{54, 100};
constexpr int touchZ = 99, storyZ = 99;
constexpr double fastestLegs = 3;  // times the animation's own speed

// The area in which a figure can be tapped. While the player arranges the room, touches go through it to the furniture
// behind the figure.
class TouchArea : public Widget {
    bool hits(Vec2 point) const override { return !CTAdornData->isArranging && Widget::hits(point); }
};

std::string viewOf(std::string_view pose, bool fromBehind) { return std::string(pose) + (fromBehind ? "02" : "01"); }

}  // namespace

CTPersonNode::CTPersonNode(Customer& guest) : guest(&guest) {
    wear(IconPath->loadCsrModle(guest.record.model_id()));
    addTouchLayer();
}

CTPersonNode::CTPersonNode(Employee employee) {
    changeMode(employee);
    addTouchLayer();
}

void CTPersonNode::changeMode(Employee employee) {
    staff = employee;
    const int skin = PetData->getPetSkin(staff.pet_id);
    if (std::exchange(mode_id, skin) != skin || !mode) wear(IconPath->loadPetModle(skin));
}

void CTPersonNode::wear(Ref<Armature> body) {
    body->setPosition(feet);
    body->setScale(mode ? mirror() * stature : stature, stature);
    if (mode) mode->removeFromParent();
    addChild(mode = body);
    if (!acting.empty()) setAction(std::exchange(acting, ""));
}

void CTPersonNode::onEnter() { Loop::current()->startAnimating(*this); }

void CTPersonNode::onLeave() {
    if (overhead) std::exchange(overhead, nullptr)->removeFromParent();
}

// ---- walking ----

void CTPersonNode::standOn(TilePoint cell) {
    Pos = cell;
    setPosition(CTTileData->TileMapPointChangeForTouch(cell));
    setPersonZorder();
}

void CTPersonNode::setPersonZorder() {
    const TileCellData* cell = CTTileData->checkOnTileMap(Pos) ? CTTileData->cell(Pos) : nullptr;
    setZ(cell ? cell->z : TileMap_Zorde::Street + std::max(1, Pos.m + Pos.n));
}

void CTPersonNode::playSearchPath(Path path, std::string_view pose, double seconds, std::function<void()> then) {
    way = std::move(path);
    next = 0;
    gait = pose;
    stepTime = seconds;
    arrived = std::move(then);
    headStart.reset();
    beginStep();
}

void CTPersonNode::inTurn(double delay, std::function<void()> act) {
    const double due = Loop::current()->time() + delay;
    after(delay, [this, due, act = std::move(act)] {
        act();
        headStart = std::max(0.0, Loop::current()->time() - due);
    });
}

// Begins the next step of the walk. At the end of the walk, calls `arrived` instead, which may begin another one.
// Returns whether the figure is walking now.
bool CTPersonNode::beginStep() {
    while (isWalking() && way[next] == Pos) ++next;
    if (!isWalking()) {
        if (const auto then = std::exchange(arrived, nullptr)) then();
        return isWalking() && isRunning();
    }
    playWalkAction(way[next]);
    from = position();
    to = CTTileData->TileMapPointChangeForTouch(Pos);
    stepped = 0;
    return true;
}

void CTPersonNode::playWalkAction(TilePoint cell) {
    const TilePoint step = cell - std::exchange(Pos, cell);
    setAction(viewOf(gait, step.m + step.n < 0), step.m > step.n ? 1 : -1);
}

// If a step ends within a frame, the rest of the frame goes into the next step. So walks are smooth, however long
// frames are.
void CTPersonNode::animate(double dt) {
    if (!isWalking()) {
        if (parent() == CTTileData->TileMapUI.get()) setPersonZorder();  // the furniture round him may have moved
        return;
    }
    if (headStart) dt = std::min(dt, *std::exchange(headStart, std::nullopt));
    const double pace = std::min(customers::baseStep / std::max(stepTime, 0.01), fastestLegs);
    if (pace > 1) mode->animate(dt * (pace - 1));  // otherwise the feet of a fast walker would slide
    while (stepped + dt >= stepTime) {
        dt -= stepTime - stepped;
        standOn(Pos);
        if (!beginStep()) return;
    }
    stepped += dt;
    setPosition(from + (to - from) * (stepped / stepTime));
    if (2 * stepped >= stepTime) setPersonZorder();
}

// ---- poses ----

void CTPersonNode::setAction(const std::string& name, int mirror) {
    if (mirror) mode->setScale(mirror * stature, stature);
    if (name == acting) return;
    acting = name;
    IconPath->checkAction(*mode, name, mode->animationName());
}

void CTPersonNode::setLastActionToOn(std::string_view pose) { setAction(viewOf(pose, acting.ends_with("02"))); }

// The figure is a part of the furniture here, so mirrored furniture mirrors the figure once more.
void CTPersonNode::setActionToFix(const CTPropNode& furniture, std::string_view pose, int seat) {
    if (furniture.type_id == FURNITURE_STOVE) return setAction(viewOf(pose, true), furniture.size_type == 2 ? -1 : 1);
    const bool hasRows = furniture.type_id == FURNITURE_TABLE && furniture.size_type > 1;
    const bool behind = hasRows ? seat <= furniture.size_type / 2 : furniture.fix <= 2;
    setAction(viewOf(pose, !behind), behind ? -1 : 1);
}

void CTPersonNode::playPayAction(int cash_fix) {
    setAction(viewOf("stand", cash_fix == 1 || cash_fix == 2), cash_fix == 2 || cash_fix == 3 ? -1 : 1);
}

// ---- over its head ----

Overhead* CTPersonNode::above() {
    if (overhead) return overhead.get();
    overhead = Overhead::over(*this);
    if (overhead && guest && guest->record.is_vip()) overhead->showVipSign();
    return overhead.get();
}

void CTPersonNode::showQiPaoUI(GuestBubble code) {
    if (!guest || !above()) return;
    if (!offersStory()) return overhead->showBubble(code, guest->menu_id);
    overhead->showBubble(guest->record.has_finsh_story_id() ? GuestBubble::storyAgain : GuestBubble::story, 0,
                         [this] { tellStory(); });
}

void CTPersonNode::hideQpUI() {
    if (overhead) overhead->hideBubble();
}

void CTPersonNode::playEndReward(std::int64_t res_exp, std::int64_t player_exp, std::int64_t gold) {
    if (FriendData->isVisiting() || !above()) return;
    showQiPaoUI(GuestBubble::paying);
    overhead->showEarnings(res_exp, player_exp, gold);
}

// Whether the guest has a story to tell. In Korea, guests wait with their stories until the tutorial is over.
bool CTPersonNode::offersStory() const {
    return guest->record.story_id() > 0 &&
           (!edition().storiesWaitForTutorial || RoleData->player_info.guide == CTGuideManageModule::Finished);
}

void CTPersonNode::tellStory() {
    const wire::CustomerRecord teller = guest->record;
    if (teller.story_id() <= 0) return;
    guest->record.clear_story_id();  // he tells it once
    hideQpUI();
    StoryNode->showGuestStory(teller, guest->NameStr, storyZ);
}

// ---- a tap ----

void CTPersonNode::addTouchLayer() {
    const auto area = make<TouchArea>();
    area->setName("Panel_person");
    area->setSize(touchSize);
    area->setPosition(feet - Vec2{touchSize.width / 2, 0});
    area->setSwallow(false);
    onTap(*area, [this] { tapped(); });
    addChild(area, touchZ);
}

void CTPersonNode::tapped() {
    const bool arranging = CTTileData->CircleNode && CTTileData->CircleNode->isVisible();
    if (arranging || FriendData->isVisiting() || !above() || !MainMapListener->takeTap()) return;
    if (guest) {
        const CustomerTalk* talk = GuestData->findTalk(guest->record.id());
        if (talk && !talk->talkData.empty()) overhead->showComment(talk->talkData.back().comment);
    } else if (const StaffSlot* slot = PetManagerData->findSlot(staff.pet_id, staff.own_id)) {
        if (!slot->talkData.empty()) overhead->showComment(slot->talkData.back().comment);
        if (auto* ring = dynamic_cast<CTPersonCircle*>(CTTileData->CirclePerson.get()))
            ring->SetPersonCircle(*this, slot->job);
    }
}
