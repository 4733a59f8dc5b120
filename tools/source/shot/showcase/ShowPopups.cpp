#include "ShowPopups.h"

#include <cmath>

#include "app/DataCenter/ConfigData.h"
#include "app/Define.h"
#include "app/QVutil.h"
#include "app/public/CellHelper.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Button.h"

using namespace engine;

namespace {

constexpr double narrowestColumn = 192, rowHeight = 300;
constexpr int cuisines[] = {0, 1, 3, 4, 5};  // of the tabs; 0 shows all
constexpr Color ink{90, 55, 34}, white{255, 255, 255};

}  // namespace

ShowPopups::ShowPopups() {
    load("ShowPopups");
    makeTabs();
    makeItems();
    wireControls();
    reward(300);
    offer("다이아 20개로\n새 요리를 바로 완성할까요?");
}

// ---- the recipe book ----

void ShowPopups::makeTabs() {
    QvCheckBoxGroup::Boxes boxes;
    for (int i = 1; i <= 5; ++i) boxes.push_back(&uimap.get<CheckBox>("CheckBox_" + std::to_string(i)));
    tabs = make<QvCheckBoxGroup>(boxes);
    uimap.root->addChild(tabs);
    tabs->addSubChangeCallback([this, boxes](int chosen) {
        for (int i = 1; i <= 5; ++i)
            LayoutMap(Ref<Node>(boxes[i - 1])).text("Text_tab").setColor(i == chosen ? ink : white);
        showDishes(cuisines[chosen - 1]);
    });
    tabs->setSelect(1);
}

void ShowPopups::showDishes(int cuisine) {
    dishes.clear();
    for (const MenuRow& row : ConfigData->st_menu) {
        if (cuisine == 0 || row.cuisine == cuisine) dishes.push_back(&row);
    }
    ScrollView& view = uimap.scroll("ScrollView_dishes");
    columns = int(view.size().width / narrowestColumn);
    const int rows = (int(dishes.size()) + columns - 1) / columns;
    view.removeAllChildren();
    view.setInnerSize({view.size().width, rows * rowHeight});
    if (list) list->removeFromParent();
    const int shownRows = int(std::ceil(view.size().height / rowHeight)) + 1;
    list = NewScrollView::create(
        view, rowHeight, [this](LayoutMap card, int index, const auto&) { return fillDish(card, index); },
        NewScrollView::UP, shownRows, columns);
    list->setMaxIndex(int(dishes.size()));
}

LayoutMap ShowPopups::fillDish(LayoutMap card, int index) {
    if (index < 1 || index > int(dishes.size())) return {};
    const MenuRow& dish = *dishes[index - 1];
    ScrollView& view = uimap.scroll("ScrollView_dishes");
    if (!card) {
        card = QVutil->createCellNode("ShowDish");
        view.addChild(card.root);
    }
    const double column = view.size().width / columns;
    const int row = (index - 1) / columns;
    card.root->setPosition(column * ((index - 1) % columns + 0.5), view.innerSize().height - rowHeight * (row + 0.5));

    static constexpr const char* qualities[] = {"N", "R", "SR", "UR", "MR"};
    card.image("Image_card").load("UI/furnitureUI/furniture_diwen0" + std::to_string(dish.menu_quality) + ".png");
    card.image("Image_dish").load("UI/Icon/menu/" + std::to_string(dish.menu_id) + ".png");
    card.text("Text_quality_M").setText(qualities[dish.menu_quality - 1]);
    card.text("Text_level_N").setText("Lv " + std::to_string(1 + dish.menu_id * 7 % 12));
    card.text("Text_name_N").setText(dish.menu_name);
    card.text("Text_price").setText(QVutil->getNumString(dish.a_price));
    for (int star = 1; star <= 5; ++star) {
        card.image("Image_star" + std::to_string(star))
            .load(star <= dish.menu_quality ? "UI/gonggong/star.png" : "UI/MainUI/CTJB_xingxing01.png");
    }
    card["Image_new"].setVisible(marksNew && dish.menu_id % 6 == 1);
    onTap(card["Image_card"], [this, &dish] { offer("다이아 20개로\n" + dish.menu_name + " 요리를 완성할까요?"); });
    return card;
}

// ---- the column beside it ----

void ShowPopups::makeItems() {
    const std::pair<int, int> items[] = {
        {PROP_PINK_DIAMOND_ID, 12}, {ITEM_SUMMON_TICKET, 3}, {50010, 8}, {50011, 1}, {50017, 40}};
    int place = 0;
    for (const auto& [item, number] : items) {
        const LayoutMap cell = CellHelper::initWithNode(uimap["FileNode_item" + std::to_string(++place)]);
        CellHelper::setCell(cell, RW_PROP, item, number);
    }
}

void ShowPopups::wireControls() {
    onTap(uimap["Button_close"], [this] { close(); });
    onTap(uimap["Button_no"], [this] { QVutil->windowEffCloseToRemove(uimap["Node_offer"]); });
    onTap(uimap["Button_yes"],
          [this] { QVutil->windowEffCloseToRemove(uimap["Node_offer"], nullptr, [this] { reward(20); }); });
    onTap(uimap["Button_take"], [this] { reward(300); });
    onTap(uimap["Button_all"], [this] { setDone(100); });
    onTap(uimap["Button_end"], [this] { uimap.scroll("ScrollView_dishes").scrollTo(ScrollView::End::bottom, 0.6); });

    auto& slider = uimap.get<Slider>("Slider_done");
    slider.onSlide([this, &slider](Slider::Event) { setDone(slider.percent()); });
    uimap.get<CheckBox>("CheckBox_new").onSelect([this](bool on) {
        marksNew = on;
        list->onlyUpdateScrollContent();
    });
}

void ShowPopups::offer(const std::string& question) {
    uimap.text("Text_question").setText(question);
    uimap["Node_offer"].stopAllActions();
    QVutil->windowShowEff(uimap["Node_offer"]);
}

void ShowPopups::reward(int gold) {
    CellHelper::setCell(CellHelper::initWithNode(uimap["FileNode_reward"]), RW_PROP, PROP_GOLD_ID, gold);
    uimap.text("Text_sum_N").setText("+" + std::to_string(gold));
    Node& toast = uimap["Node_toast"];
    toast.stopAllActions();
    toast.setScale(0.6);
    toast.setOpacity(0);
    toast.run(together(eased(backOut, scaleTo(0.35, 1)), fadeTo(0.2, 255)));
}

void ShowPopups::setDone(double percent) {
    uimap.get<LoadingBar>("Bar_done").setPercent(percent);
    uimap.get<Slider>("Slider_done").setPercent(percent);
    uimap.text("Text_done_N").setText(std::to_string(std::lround(percent)) + " / 100");
}
