// The toolkit at work: a popup with tabs, a long list, and buttons that repeat while they are held.

#include "../Screens.h"
#include "app/DataCenter/ConfigData.h"
#include "app/Define.h"
#include "app/QVutil.h"
#include "app/QvWidget/QvCheckBoxGroup.h"
#include "app/ScreenLayer.h"
#include "app/Spare/NewScrollView.h"
#include "app/public/items/CellHelper.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr Size popup{780, 590}, list{690, 390}, cell{138, 130};
constexpr int columns = 5, lines = 4;  // of the pool, which has one line more than the view shows
constexpr Color brown{90, 55, 34};

struct Shelf {
    const char* caption;
    int kind;  // a Reward_Type
    std::vector<int> ids;
};

template <class Rows, class Row>
std::vector<int> idsOf(const Rows& rows, int Row::* id) {
    std::vector<int> ids;
    for (const Row& row : rows) ids.push_back(row.*id);
    return ids;
}

class PantryLayer : public ScreenLayer {
public:
    PantryLayer() {
        uimap = LayoutMap(make<Node>());
        uimap.root->setPosition(size().width / 2, size().height / 2);
        addChild(uimap.root);
        auto board = put(make<Image>("UI/gonggong/popupd_di.png"), {0, -15});
        board->setMiddle(Rect{50, 50, 253, 80});
        board->setSize(popup);

        addTabs();
        addList();
        addStepper();
        QVutil->setAllTextOutLine(*uimap.root);
        tabs->setSelect(1);
        showEffect();
    }

private:
    template <class Kind>
    Ref<Kind> put(const Ref<Kind>& widget, Vec2 at) {
        widget->setPosition(at);
        uimap.root->addChild(widget);
        return widget;
    }

    Ref<Text> caption(const std::string& text, double fontSize, const char* name, Color color = {}) {
        auto label = make<Text>(text, TextStyle{.size = fontSize, .color = color});
        label->setName(name);
        return label;
    }

    void addTabs() {
        QvCheckBoxGroup::Boxes boxes;
        double x = -230;
        for (const Shelf& shelf : shelves) {
            auto box = put(make<CheckBox>(), {x, 305});
            x += 180;
            box->load({.background = "UI/presentUI/LB_libaoqieye.png", .mark = "UI/presentUI/LB_libaoqieyeliang.png"});
            auto label = caption(shelf.caption, 28, "Text_tab_N");
            label->setPosition(box->size().width / 2, box->size().height / 2);
            box->addChild(label);
            boxes.push_back(box.get());
        }
        tabs = put(make<QvCheckBoxGroup>(boxes), {0, 0});
        tabs->addSubChangeCallback([this](int position) { open(shelves[static_cast<std::size_t>(position - 1)]); });
    }

    void addList() {
        scroll = put(make<ScrollView>(), {-list.width / 2, -135});
        scroll->setSize(list);
        scroll->setClipping(true);
        cells = NewScrollView::create(
            *scroll, cell.height,
            [this](const LayoutMap& cell, int index, const NewScrollView::CellParams&) { return fill(cell, index); },
            NewScrollView::UP, lines, columns);
    }

    void open(const Shelf& shelf) {
        shown = &shelf;
        const int count = static_cast<int>(shelf.ids.size());
        scroll->setInnerSize({list.width, cell.height * ((count + columns - 1) / columns)});
        cells->setMaxIndex(count);
        cells->initScrollContent();
    }

    LayoutMap fill(LayoutMap card, int index) {
        if (!shown || index > static_cast<int>(shown->ids.size())) return {};
        if (!card) {
            card = CellHelper::createOneCell();
            auto name = caption("", 19, "Text_name_M", brown);
            name->setPosition(0, -57);
            card.root->addChild(name);
            QVutil->setAllTextOutLine(*name);
            scroll->addChild(card.root);
        }
        const int forever = -1;  // ingredients are lent
        const auto item = CellHelper::setCell(card, shown->kind, shown->ids[static_cast<std::size_t>(index - 1)],
                                              shown->kind == RW_MATERIALS ? forever : index);
        card.text("Text_name_M").setText(item.name);
        fitWidth(card.text("Text_name_M"), cell.width - 10);
        const int column = (index - 1) % columns, line = (index - 1) / columns;
        card.root->setPosition(cell.width * (column + 0.5), scroll->innerSize().height - cell.height * (line + 0.42));
        return card;
    }

    void addStepper() {
        auto number = put(caption("1", 34, "Text_num_N"), {-180, -230});
        const auto step = [this, number](const char* picture, Vec2 at, int way) {
            auto button = put(make<Button>(picture), at);
            button->setOwnSize(false);
            button->setSize({64, 64});
            const auto change = [this, number, way](int count) {
                amount = std::clamp(amount + way * count, 1, 9999);
                number->setText(QVutil->getNumString(amount));
            };
            QVutil->onTouchLongPressAdd(
                *button, {.longPressCallback = change, .callback = [change] { change(1); }, .accelerates = true});
        };
        step("UI/managementUI/manageUI_anniu1.png", {-290, -230}, -1);
        step("UI/leagueUI/MSLS_tianjia.png", {-70, -230}, 1);

        auto done = put(make<Button>("UI/petUI/petUI_anniu.png", "UI/petUI/petUI_anniu_liang.png"), {220, -230});
        done->setMiddle(Rect{20, 20, 69, 8});
        done->setOwnSize(false);
        done->setSize({210, 70});
        done->setTitle("담기");
        done->titleLabel().setFontSize(30);
        onTap(*done, [this] { close(); });
    }

    const std::vector<Shelf> shelves{
        {"재료", RW_MATERIALS, idsOf(ConfigData->st_menu_material, &MaterialRow::config_id)},
        {"요리", RW_MENU, idsOf(ConfigData->st_menu, &MenuRow::menu_id)},
        {"직원", RW_HERO, idsOf(ConfigData->st_pet, &PetRow::pet_id)},
    };
    const Shelf* shown = nullptr;
    Ref<QvCheckBoxGroup> tabs;
    Ref<ScrollView> scroll;
    Ref<NewScrollView> cells;
    int amount = 1;
};

const Screens toolkit{{"Toolkit", [] { ScreenLayer::open<PantryLayer>(); }}};

}  // namespace
