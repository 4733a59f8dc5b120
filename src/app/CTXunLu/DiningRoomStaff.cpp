// The staff of a dining room: who stands where, cooking and serving.
#include <algorithm>
#include <cmath>

#include "app/CTXunLu/DiningRoom.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/PetData.h"
#include "engine/Random.h"

using namespace engine;

namespace {

constexpr double figureWide = 36, figureHigh = 90;  // on the map

void rest(CTPersonNode& waiter) { waiter.setAction("stand01", randomBetween(0, 1) ? 1 : -1); }

void employ(Ref<CTPersonNode>& figure, Employee employee) {
    if (figure) return figure->changeMode(employee);
    figure = make<CTPersonNode>(employee);
}

}  // namespace

// ---- who stands where ----

void DiningRoom::UpdataHeroTeam() {
    if (!isOpen()) return;
    placeCashier();
    placeChefs();
    placeWaiters();
    postStaff();
}

std::vector<CTPersonNode*> DiningRoom::staffFigures() const {
    std::vector<CTPersonNode*> figures{cashier.get()};
    for (const CookSlot& slot : CookSonTab) figures.push_back(slot.node.get());
    for (const WaiterSlot& slot : FuwuSonTab) figures.push_back(slot.node.get());
    std::erase(figures, nullptr);
    return figures;
}

void DiningRoom::placeCashier() {
    const auto managers = staffOf(MANAGER);
    if (desk && !managers.empty()) return employ(cashier, managers.front());
    if (cashier) std::exchange(cashier, nullptr)->removeFromParent();
}

// Places one chef at each stove. If there are more chefs than stoves, the others have no figure.
void DiningRoom::placeChefs() {
    const auto chefs = staffOf(CHEF);
    for (std::size_t k = CookSonTab.size(); k-- > 0;) {
        if (k < chefs.size()) {
            employ(CookSonTab[k].node, chefs[k]);
        } else if (CookSonTab[k].node) {
            dismiss(CookSonTab[k]);
        }
    }
}

void DiningRoom::placeWaiters() {
    const auto waiters = staffOf(WAITER);
    for (; FuwuSonTab.size() > waiters.size(); FuwuSonTab.pop_back()) dismiss(FuwuSonTab.back());
    auto next = waiters.begin();
    for (WaiterSlot& slot : FuwuSonTab) slot.node->changeMode(*next++);
    while (next != waiters.end() && addWaiter(*next)) ++next;
}

// Adds a waiter beside the stove that has the fewest waiters. He gets a cell of his own if there is one, and if
// possible not right in front of another figure or behind it. False if there is no place.
bool DiningRoom::addWaiter(Employee employee) {
    if (CookSonTab.empty()) return false;
    std::vector<int> waitersAt(CookSonTab.size());
    for (const WaiterSlot& slot : FuwuSonTab) ++waitersAt[slot.home];
    const std::size_t home = std::ranges::min_element(waitersAt) - waitersAt.begin();

    auto cells = CookSonTab[home].stove->getWrapToAbs();
    std::erase_if(cells, [this](TilePoint cell) { return !ReckonGukePath(Door_point, cell); });
    auto unused = cells;
    for (const WaiterSlot& slot : FuwuSonTab) std::erase(unused, slot.InitPoint);
    if (!unused.empty()) cells = unused;
    auto clear = cells;
    std::erase_if(clear, [this](TilePoint cell) { return standsInLine(cell); });
    const TilePoint* cell = customers::drawOne<TilePoint>(clear.empty() ? cells : clear, randomBetween);
    if (!cell) return false;

    const auto figure = make<CTPersonNode>(employee);
    figure->standOn(*cell);
    rest(*figure);
    TileMapUI->addChild(figure);
    FuwuSonTab.push_back({.node = figure, .home = home, .InitPoint = *cell});
    return true;
}

// Whether a figure on this cell would stand right in front of a chef or another waiter, or right behind.
bool DiningRoom::standsInLine(TilePoint cell) const {
    const Vec2 own = CTTileData->TileMapPointChangeForTouch(cell);
    const auto covers = [own](Vec2 other) {
        const Vec2 apart = other - own;
        return std::abs(apart.x) < figureWide && std::abs(apart.y) < figureHigh;
    };
    return std::ranges::any_of(CookSonTab,
                               [&](const CookSlot& slot) {
                                   const Node* place = slot.stove->pos_node.get();
                                   return place && covers(TileMapUI->fromWorld(place->worldPosition()));
                               }) ||
           std::ranges::any_of(FuwuSonTab, [&](const WaiterSlot& slot) {
               return covers(CTTileData->TileMapPointChangeForTouch(slot.InitPoint));
           });
}

// Removes the chef. The dish that he was cooking is begun again, before all other orders.
void DiningRoom::dismiss(CookSlot& slot) {
    if (const auto task = std::exchange(slot.Task, std::nullopt)) {
        std::exchange(slot.cooking, nullptr)->removeFromParent();
        slot.Put_Menu_Tab[task->PutIndex] = {};
        CookTaskList.push_front(*task);
    }
    std::exchange(slot.node, nullptr)->removeFromParent();
}

// Removes the waiter. If he was carrying a dish, it has to be cooked again; one that he was going to fetch still waits.
void DiningRoom::dismiss(WaiterSlot& slot) {
    if (slot.state == WaiterSlot::fetching) FuwuTaskList.push_front(slot.Cook_Task);
    if (slot.state == WaiterSlot::carrying) CookTaskList.push_front(slot.Cook_Task);
    slot.node->removeFromParent();
}

// Puts the cashier, the chefs and the dishes into their places in the furniture, if they are not there.
void DiningRoom::postStaff() {
    if (cashier && hang(cashier, desk->pos_node)) cashier->setActionToFix(*desk, "stand");
    for (CookSlot& slot : CookSonTab) {
        if (hang(slot.node, slot.stove->pos_node)) {
            slot.node->setActionToFix(*slot.stove, "stand");
            if (slot.Task) slot.node->setAction("cook");
        }
        for (std::size_t i = 0; i < slot.Put_Menu_Tab.size(); ++i)
            hang(slot.Put_Menu_Tab[i].menuSp, slot.stove->SitTab[i].menuUI);
    }
}

// ---- cooking ----

// Gives the oldest order to the first free chef whose stove has room for the dish.
void DiningRoom::CheckCookEnabled() {
    for (std::size_t k = 0; k < CookSonTab.size() && !CookTaskList.empty(); ++k) {
        CookSlot& slot = CookSonTab[k];
        const auto plate = std::ranges::find(slot.Put_Menu_Tab, false, &Plate::taken);
        if (!slot.node || slot.Task || plate == slot.Put_Menu_Tab.end() || !slot.stove->isRunning()) continue;
        plate->taken = true;
        slot.Task = {CookTaskList.front().guest, k, static_cast<std::size_t>(plate - slot.Put_Menu_Tab.begin())};
        CookTaskList.pop_front();
        slot.node->setAction("cook");
        clock->addChild(slot.cooking = make<Node>());
        slot.cooking->after(getCookTime(slot.node->employee(), slot.Task->guest->menu_id),
                            [this, &slot] { finishCooking(slot); });
        return;
    }
}

void DiningRoom::finishCooking(CookSlot& slot) {
    const CookTask task = *std::exchange(slot.Task, std::nullopt);
    std::exchange(slot.cooking, nullptr)->removeFromParent();
    slot.Put_Menu_Tab[task.PutIndex].menuSp = dishOf(*task.guest);
    slot.node->setActionToFix(*slot.stove, "stand");
    FuwuTaskList.push_back(task);
    postStaff();
}

// ---- serving ----

void DiningRoom::CheckFuwuEnabled() {
    if (FuwuTaskList.empty()) return;
    const auto idle = std::ranges::find(FuwuSonTab, WaiterSlot::idle, &WaiterSlot::state);
    if (idle == FuwuSonTab.end()) return;
    WaiterSlot& waiter = *idle;
    waiter.state = WaiterSlot::fetching;
    waiter.Cook_Task = FuwuTaskList.front();
    FuwuTaskList.pop_front();
    walk(
        *waiter.node, "walk", staffStepTime(waiter.node->employee()),
        [this, &waiter](TilePoint start) { return getNearPath(start, *CookSonTab[waiter.Cook_Task.CookIndex].stove); },
        [this, &waiter] { carry(waiter); });
}

void DiningRoom::carry(WaiterSlot& waiter) {
    const CookTask& task = waiter.Cook_Task;
    std::exchange(CookSonTab[task.CookIndex].Put_Menu_Tab[task.PutIndex], {}).menuSp->removeFromParent();
    waiter.state = WaiterSlot::carrying;
    Customer& guest = *task.guest;
    walk(
        *waiter.node, "serve", staffStepTime(waiter.node->employee()),
        [this, &guest](TilePoint start) { return getNearPath(start, *tableOf(guest.team)->node); },
        [this, &waiter, &guest] {
            playGukeForEat(guest, getEatTime(waiter.node->employee()));
            goRest(waiter);
        });
}

// Sends the waiter back to the cell where he rests. If furniture stands there now, he goes to any other cell by his
// stove, or stays where he is.
void DiningRoom::goRest(WaiterSlot& waiter) {
    waiter.state = WaiterSlot::returning;
    CTPersonNode& figure = *waiter.node;
    auto way = ReckonGukePath(figure.Pos, waiter.InitPoint);
    if (!way) way = getNearPath(figure.Pos, *CookSonTab[waiter.home].stove);
    figure.playSearchPath(way.value_or(Path()), "walk", staffStepTime(figure.employee()), [&waiter] {
        waiter.state = WaiterSlot::idle;
        rest(*waiter.node);
    });
}
