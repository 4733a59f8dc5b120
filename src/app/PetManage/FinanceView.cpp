#include "app/PetManage/FinanceView.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/GuestData.h"
#include "app/DataCenter/MenuData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr Size rowSize{824, 48};
constexpr int bestPlate = 6;
constexpr double nameWidth = 190, barWidth = 104, shortestBar = 30;
constexpr Color gain{196, 232, 160}, loss{255, 190, 176};

// The digit pictures of these labels show "/" as the sign and "." as the thousands separator.
void showDigits(const LayoutMap& panel, const char* label, std::int64_t amount) {
    panel.get<DigitLabel>(label).setText("/" + QVutil->getNumString(std::abs(amount), "."));
}

void showSigned(const LayoutMap& panel, const char* plus, const char* minus, std::int64_t amount) {
    panel[plus].setVisible(amount >= 0);
    panel[minus].setVisible(amount < 0);
    showDigits(panel, amount >= 0 ? plus : minus, amount);
}

void showAmounts(const LayoutMap& row, const SoldDish& sale) {
    row.text("Text_price_num").setText(std::to_string(sale.sale_gold));
    row.text("Text_cost_num").setText(std::to_string(sale.cb_gold));
    row.text("Text_salary_num").setText(std::to_string(sale.all_people_Money));
}

void setFinanceCell(const LayoutMap& row, const SoldDish& sale, int index, std::int64_t largest) {
    const MenuRow* recipe = ConfigData->st_menu.find(sale.menu_id);
    const FoodData* dish = MenuData->findFood(sale.menu_id, sale.gird_id);
    const int grade = dish ? MenuData->getMenuScorePassScore(sale.menu_id, dish->score) : 0;
    row["Image_jiange_shen"].setVisible(index % 2 == 0);
    row.image("Image_food").load(IconPath->getSmallMenuIcon(sale.menu_id));
    row.image("Image_food_bg").load(grade > 0 ? IconPath->Menu_Panzi(std::min(grade, bestPlate)) : "");
    row.text("Text_foodname").setText(recipe ? recipe->menu_name : "");
    fitWidth(row.text("Text_foodname"), nameWidth);
    showAmounts(row, sale);
    row["Image_outcome"].setTint(sale.add_gold >= 0 ? gain : loss);
    const double share = static_cast<double>(std::abs(sale.add_gold)) / static_cast<double>(largest);
    row["Image_outcome"].setSize({std::max(shortestBar, barWidth * share), row["Image_outcome"].size().height});
    row["Text_profit_add_num"].setVisible(sale.add_gold >= 0);
    row["Text_profit_mines_num"].setVisible(sale.add_gold < 0);
    row.text(sale.add_gold >= 0 ? "Text_profit_add_num" : "Text_profit_mines_num")
        .setText(std::to_string(sale.add_gold));
}

}  // namespace

void FinanceView::showSales(const LayoutMap& panel) {
    const auto& sales = GuestData->BuysMenuCellData;
    panel["Text_empty"].setVisible(sales.empty());
    std::int64_t largest = 1;
    for (const SoldDish& sale : sales) largest = std::max(largest, std::abs(sale.add_gold));
    const auto fill = [largest](const LayoutMap& row, const SoldDish& sale, int index) {
        setFinanceCell(row, sale, index, largest);
    };
    fillList(panel["ScrollView_1"], "ManagementUI/Node_finance_cell", sales, fill, {.cell = rowSize});
    SoldDish sum;
    for (const SoldDish& sale : sales) {
        sum.sale_gold += sale.sale_gold;
        sum.cb_gold += sale.cb_gold;
        sum.all_people_Money += sale.all_people_Money;
        sum.add_gold += sale.add_gold;
    }
    showAmounts(QVutil->createMap(panel["Image_geban"]), sum);
    showSigned(panel, "AtlasLabel_add", "AtlasLabel_minus", sum.add_gold);
}

void FinanceView::showDay(const LayoutMap& panel, const DayFigures& day) {
    showDigits(panel, "AtlasLabel_income", day.turnover);
    showSigned(panel, "AtlasLabel_profit_plus", "AtlasLabel_profit_minus", day.profit);
}
