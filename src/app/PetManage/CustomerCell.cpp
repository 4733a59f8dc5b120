#include "app/PetManage/CustomerCell.h"

#include <algorithm>
#include <vector>

#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Bars.h"

using namespace engine;

namespace {

constexpr Color met{138, 101, 72}, missed{204, 44, 36};
constexpr double nameWidth = 146, wishWidth = 78, figureWidth = 50, praiseScale = 0.4, holdTime = 0.25;
constexpr double bubbleTail = 16, bubbleRoom = 426, iconWidth = 50, wordsBesideIcon = 36;
constexpr std::ptrdiff_t mostWorded = 3;
constexpr int crossBelow = 6;  // of 10
constexpr Vec2 praisePlace{-346, -17};

struct Wish {
    std::string name;
    std::int64_t wanted;
    bool isMet;
};

std::vector<Wish> wishesOf(const CustomerTalk& guest) {
    const CustomerWishes& asked = guest.SmellData;
    const auto& dish = asked.dish;
    constexpr const char* names[] = {"environment", "comfort", "wait", "color", "smell", "taste", "num", "shape"};
    const int wanted[] = {asked.environment, asked.comfort, asked.patience_time, dish[0], dish[1], dish[2],
                          dish[3],           dish[4]};
    std::vector<Wish> wishes{{"gold", guest.money, asked.is_gold_OK}};
    for (int i = 0; i < customers::CRITERION_COUNT; ++i) wishes.push_back({names[i], wanted[i], asked.verdict.met[i]});
    return wishes;
}

void showWish(const LayoutMap& row, const Wish& wish) {
    Label& text = row.text("Text_" + wish.name);
    text.setText(std::to_string(wish.wanted));
    text.setColor(wish.isMet ? met : missed);
    fitWidth(text, figureWidth);
}

// They share the bubble evenly. A few are spelled out; of many it holds the icons alone.
void showComplaints(const LayoutMap& row, const std::vector<Wish>& wishes) {
    const auto count = std::ranges::count(wishes, false, &Wish::isMet);
    const bool worded = count <= mostWorded;
    const double step = bubbleRoom / static_cast<double>(std::max<std::ptrdiff_t>(count, 1));
    const double scale = std::min(1.0, step / iconWidth);
    double middle = bubbleTail + step / 2 - (worded ? wordsBesideIcon : 0);
    for (const Wish& wish : wishes) {
        Node& complaint = row["Node_" + wish.name + "Missed"];
        complaint.setVisible(!wish.isMet);
        if (wish.isMet) continue;
        complaint.setPosition(middle, complaint.position().y);
        complaint.setScale(scale);
        row["Node_" + wish.name + "Words"].setVisible(worded);
        row.text("Text_" + wish.name + "Missed").setText(std::to_string(wish.wanted));
        for (const char* part : {"Name", "Missed"}) fitWidth(row.text("Text_" + wish.name + part), wishWidth);
        middle += step;
    }
    row["Image_complaints"].setVisible(count > 0);
}

std::string faceOf(const CustomerTalk& guest, bool content) {
    const char* mood = content ? "_happy" : guest.SmellData.verdict.gjs() < crossBelow ? "_cross" : "";
    return IconPath->ifThere("UI/managementUI/guest/" + std::to_string(guest.pet_id) + mood + ".png");
}

}  // namespace

CustomerCell::CustomerCell(Node& root) : ManageRow(root) {
    const auto hold = [this](int) { showWishes(true); };
    const auto tap = [this] {
        const auto opens = tapped;  // a tap fills the row again
        if (opens) opens();
    };
    const auto touch = [this](const TouchEvent& event, bool) {
        if (event.name != TouchEvent::moved) showWishes(false);
    };
    QVutil->onTouchLongPressAdd(
        map().widget("Image_bg"),
        {.longPressCallback = hold, .callback = tap, .eventback = touch, .threshold = holdTime});
}

void CustomerCell::showWishes(bool shown) const {
    map()["Node_wishes"].setVisible(shown);
    map()["Node_remark"].setVisible(!shown);
}

void CustomerCell::init(const CustomerTalk& guest) {
    const LayoutMap row = map();
    const CustomerWishes& wishes = guest.SmellData;
    const auto all = wishesOf(guest);
    const bool content = std::ranges::all_of(all, &Wish::isMet);
    row.image("Image_face").load(faceOf(guest, content));
    row.text("Text_foodname_M").setText(guest.NameStr);
    fitWidth(row.text("Text_foodname_M"), nameWidth);
    row.get<LoadingBar>("LoadingBar_mood").setPercent(barPercent(wishes.verdict.gjs(), customers::bestScore));
    for (const Wish& wish : all) showWish(row, wish);
    showComplaints(row, all);
    row["Image_content"].setVisible(content);

    const bool paid = wishes.add_player_exp.has_value();
    row["Text_foodeating_M"].setVisible(!paid);
    for (const char* earned : {"Image_foodexp", "Text_foodexp_M"}) row[earned].setVisible(paid);
    row.text("Text_foodexp_M").setText("+" + std::to_string(wishes.add_player_exp.value_or(0)));
    showPraise(wishes.gjs >= customers::bestScore);
}

void CustomerCell::showPraise(bool delighted) {
    if (TX_gjs) return TX_gjs->setVisible(delighted);
    const auto praise = delighted ? IconPath->otherArmatureModle("TX_glgkzan") : nullptr;
    if (!praise) return;
    praise->setPosition(praisePlace);
    praise->setScale(praiseScale);
    praise->play("TX_glgkzan");
    map()["Node_row"].addChild(praise, 99);
    TX_gjs = praise.get();
}
