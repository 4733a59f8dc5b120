#pragma once

#include <map>
#include <optional>

#include "app/PetManage/EmployeeCell.h"
#include "app/PetManage/FinanceView.h"
#include "app/PetManage/FoodMenuCell.h"
#include "app/QvWidget/QvCheckBoxGroup.h"
#include "app/ScreenLayer.h"

// The management window: the staff, the menu, the guests who are there, and the accounts.
class PetManageLayer : public ScreenLayer {
public:
    // Opens on the given ManageTab once the server has sent the day's figures, or after a second without them. If none
    // is given, opens on the staff at once.
    explicit PetManageLayer(int open_index = 0);

    void SetLeftGroupSelect(int tab) { leftGroup->setSelect(tab); }
    void turnPage(int tab, int page);
    void onDayFigures(FinanceView::DayFigures figures);
    void CloseLayer() { removeFromParent(); }

    // For the tutorial. Rows count from 1 and are scrolled into sight. Null while the tab of the row has not been open.
    engine::Node* CheckGuide(int step) const;
    EmployeeCell* employeeRow(int number) const;
    FoodMenuCell* menuRow(int number) const;
    FoodMenuCell* CheckGuideForMenu(int menu_id) const;

private:
    LayoutMap panelOf(int tab) const;
    template <class Row>
    Row* rowOf(int tab, int number) const;

    void makeTabs();
    void openStartTab();
    void select(int tab);
    void updatePetManageScrollView();

    void showTab();
    void showStaff();
    void showMenu();
    void showGuests();
    void showFinances();
    void dress(const ManageRow& row, int index, bool chosen) const;
    template <class Subject>
    void addTalkLayer(int key, const Subject& subject);

    engine::Ref<QvCheckBoxGroup> leftGroup;
    int open_index = 0;
    int saveLeftIndex = 0;    // the open tab
    int ChooseCellIndex = 0;  // a row's number, or a guest's id; 0 = none
    std::map<int, int> View_State{{ManageTab::staff, 1}, {ManageTab::menu, 1}};  // the page of a tab
    std::optional<FinanceView::DayFigures> FianaceMsgData;
};
