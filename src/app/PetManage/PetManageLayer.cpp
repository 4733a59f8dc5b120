#include "app/PetManage/PetManageLayer.h"

#include <algorithm>
#include <cmath>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/RoleData.h"
#include "app/JapanUI/HelpButtonNode.h"
#include "app/PetManage/CustomerCell.h"
#include "app/PetManage/ManageTalkLayer.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/TabGroup.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/StaffEvents.h"
#include "app/public/CTGuideManage.h"
#include "app/public/Replies.h"
#include "app/public/dialogs/Alert.h"
#include "app/texts/PetTexts.h"
#include "engine/ui/Image.h"
#include "menu.pb.h"

using namespace engine;

namespace {

const Offer offer(Ways::management, opens<PetManageLayer>);

const std::string tabKeys[] = {"employee", "menu", "customer", "finance"};
constexpr int firstPageId = 17;  // of the staff tab, in the reports of the Japan edition
constexpr Size rowSize{824, 88}, guestSize{824, 64};
constexpr double longestWait = 1;  // seconds to wait for the day's figures, before the start tab opens without them
constexpr Vec2 helpPlace{-506, 268};
constexpr std::int64_t popupZ = 5;

// Returns the places of the staff: the manager first, then those at work, then the free places.
std::vector<StaffSlot> staffInOrder() {
    std::vector<StaffSlot> slots = PetManagerData->PetTeam;
    std::ranges::stable_partition(
        slots, [](const StaffSlot& slot) { return slot.gird_id == 1 || (slot.job && slot.pet_data); });
    return slots;
}

// The dishes on the menu, and an empty entry for each further place that the largest restaurant has.
std::vector<MainMenu> menuInOrder() {
    std::vector<MainMenu> entries;
    for (const auto& [menu_id, entry] : MenuData->mainMenuData) entries.push_back(entry);
    entries.resize(std::max<std::size_t>(entries.size(), ConfigData->st_res_lv.back().menu_max));
    return entries;
}

void reportPage(int tab) {
    if (tab) SDKCenter->reportPage(firstPageId + tab - 1);
}

// Rounds up a number from the server, which may be NaN or too large for an integer.
std::int64_t roundedUp(double amount) {
    constexpr double most = 1e15;
    return std::isnan(amount) ? 0 : static_cast<std::int64_t>(std::ceil(std::clamp(amount, -most, most)));
}

}  // namespace

PetManageLayer::PetManageLayer(int open_index) : open_index(open_index) {
    QvEventCenter->DispichEvent(QvEvent::pauseEventListener);
    load("ManagementUI/managementUI");
    CTGuideManage->initGuideOnPetManage(uimap, *this);
    closesOn(backKey, tapOutside, atOnce);
    makeTabs();
    addHelpButton(uimap["Node_help"], MANAGE_HELP, helpPlace);

    on(QvEvent::updatePetManageScrollView, [this] { updatePetManageScrollView(); });
    on(QvEvent::ClosePetManageLayer, [this] { CloseLayer(); });
    onReply<wire::SGetFianace>(*this, [this](const auto& reply) {
        if (reply.ret() == wire::SUCCESS) onDayFigures({roundedUp(reply.turnover()), roundedUp(reply.profit())});
        openStartTab();
    });
    // While the new price was being sent, a sale may have refreshed the row with the old one.
    onSuccess<wire::SSetMainMenuSale>(*this, [this] { showTab(); });
    whenShown([] { NetEngine->sendMessage(wire::CGetFianace()); });
    whenLeft([] {
        PetManagerData->UpdataTip = 0;
        QvEventCenter->DispichEvent(QvEvent::resumeEventListener);
    });
    if (open_index < ManageTab::staff || open_index > ManageTab::finances)
        SetLeftGroupSelect(ManageTab::staff);
    else
        after(longestWait, [this] { openStartTab(); });
}

// ---- tabs and pages ----

LayoutMap PetManageLayer::panelOf(int tab) const { return QVutil->createMap(uimap["FileNode_" + tabKeys[tab - 1]]); }

void PetManageLayer::makeTabs() {
    leftGroup = makeTabGroup(uimap, namesOf(tabKeys));
    leftGroup->addSubChangeCallback([this](int tab) { select(tab); });
    for (const int tab : {ManageTab::staff, ManageTab::menu}) {
        turnPage(tab, 1);
        onTap(panelOf(tab)["Button_fanye1"], [=, this] { turnPage(tab, 1); });
        onTap(panelOf(tab)["Button_fanye2"], [=, this] { turnPage(tab, 2); });
    }
}

void PetManageLayer::turnPage(int tab, int page) {
    View_State[tab] = page;
    const LayoutMap panel = panelOf(tab);
    for (const char* first : {"Node_right1", "Button_fanye2"}) panel[first].setVisible(page == 1);
    for (const char* second : {"Node_right2", "Button_fanye1"}) panel[second].setVisible(page == 2);
    showTab();
}

void PetManageLayer::onDayFigures(FinanceView::DayFigures figures) {
    FianaceMsgData = figures;
    if (saveLeftIndex == ManageTab::finances) showFinances();
}

// Does nothing if the player has already chosen a tab.
void PetManageLayer::openStartTab() {
    if (!saveLeftIndex) SetLeftGroupSelect(open_index);
}

void PetManageLayer::select(int tab) {
    if (std::exchange(saveLeftIndex, tab) == tab) return;
    PetManagerData->UpdataTip = tab;
    for (int each = ManageTab::staff; each <= ManageTab::finances; ++each) panelOf(each).root->setVisible(each == tab);
    reportPage(tab);
    ChooseCellIndex = tab == ManageTab::customers ? 0 : 1;
    showTab();
    CellList::of(panelOf(tab)["ScrollView_1"]).jumpToStart();
    if (tab == ManageTab::finances && !FianaceMsgData) Alert->show(Language->petui.too_time_conn);
}

void PetManageLayer::updatePetManageScrollView() {
    if (saveLeftIndex != ManageTab::customers) ChooseCellIndex = 0;
    reportPage(saveLeftIndex);
    showTab();
    QvEventCenter->DispichEvent(QvEvent::UpdataTalkScrollView);
}

// ---- the lists ----

void PetManageLayer::showTab() {
    if (saveLeftIndex == ManageTab::staff) showStaff();
    if (saveLeftIndex == ManageTab::menu) showMenu();
    if (saveLeftIndex == ManageTab::customers) showGuests();
    if (saveLeftIndex == ManageTab::finances) showFinances();
}

void PetManageLayer::showStaff() {
    const auto fill = [this](const LayoutMap& cell, const StaffSlot& slot, int index) {
        auto& row = ManageRow::in<EmployeeCell>(cell);
        row.init(slot, View_State[ManageTab::staff],
                 [this, index, pet = slot.pet_data] { addTalkLayer(index + 1, *pet); });
        dress(row, index, slot.pet_data && ChooseCellIndex == index + 1);
    };
    fillList(panelOf(ManageTab::staff)["ScrollView_1"], "ManagementUI/Node_employee_cell", staffInOrder(), fill,
             {.cell = rowSize});
}

void PetManageLayer::showMenu() {
    const auto fill = [this](const LayoutMap& cell, const MainMenu& entry, int index) {
        auto& row = ManageRow::in<FoodMenuCell>(cell);
        row.init(entry, index + 1, View_State[ManageTab::menu], [=, this] { addTalkLayer(index + 1, entry); });
        dress(row, index, entry.menu_id && ChooseCellIndex == index + 1);
    };
    fillList(panelOf(ManageTab::menu)["ScrollView_1"], "ManagementUI/Node_food_cell", menuInOrder(), fill,
             {.cell = rowSize});
}

void PetManageLayer::showGuests() {
    std::vector<CustomerTalk> guests;
    for (const auto& [id, guest] : GuestData->GukeTalkData) guests.push_back(guest);
    if (!GuestData->findTalk(ChooseCellIndex)) ChooseCellIndex = guests.empty() ? 0 : guests.front().id;
    const auto fill = [this](const LayoutMap& cell, const CustomerTalk& guest, int index) {
        auto& row = ManageRow::in<CustomerCell>(cell);
        row.init(guest);
        row.setCheckBoxTouch([this, guest] { addTalkLayer(guest.id, guest); });
        dress(row, index, ChooseCellIndex == guest.id);
    };
    const LayoutMap panel = panelOf(ManageTab::customers);
    panel["Text_empty"].setVisible(guests.empty());
    fillList(panel["ScrollView_1"], "ManagementUI/Node_customer_cell", guests, fill, {.cell = guestSize});
}

void PetManageLayer::showFinances() {
    const LayoutMap panel = panelOf(ManageTab::finances);
    FinanceView::showSales(panel);
    if (FianaceMsgData) FinanceView::showDay(panel, *FianaceMsgData);
}

void PetManageLayer::dress(const ManageRow& row, int index, bool chosen) const {
    row.setBgVisible(index % 2 == 0);
    row.setChosen(chosen);
}

template <class Subject>
void PetManageLayer::addTalkLayer(int key, const Subject& subject) {
    addChild(make<ManageTalkLayer>(subject), popupZ);
    ChooseCellIndex = key;
    showTab();
}

// ---- the tutorial ----

template <class Row>
Row* PetManageLayer::rowOf(int tab, int number) const {
    CellList& list = CellList::of(panelOf(tab)["ScrollView_1"]);
    list.bringIntoSight(number - 1);
    const LayoutMap cell = list.cellAt(number - 1);
    return cell ? &ManageRow::in<Row>(cell) : nullptr;
}

EmployeeCell* PetManageLayer::employeeRow(int number) const { return rowOf<EmployeeCell>(ManageTab::staff, number); }

FoodMenuCell* PetManageLayer::menuRow(int number) const { return rowOf<FoodMenuCell>(ManageTab::menu, number); }

FoodMenuCell* PetManageLayer::CheckGuideForMenu(int menu_id) const {
    const auto entries = menuInOrder();
    const auto found = std::ranges::find(entries, menu_id, &MainMenu::menu_id);
    return found == entries.end() ? nullptr : menuRow(static_cast<int>(found - entries.begin()) + 1);
}

Node* PetManageLayer::CheckGuide(int step) const {
    const ManageRow* row = nullptr;
    if (step == 5 || step == 7 || step == 9) row = employeeRow((step - 3) / 2);
    if (step == 12) return &uimap["CheckBox_menu"];
    if (step == 13 || step == 15) row = menuRow((step - 11) / 2);
    return row ? &row->node() : nullptr;
}
