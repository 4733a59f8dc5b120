#include "app/PetManage/CustomerCell.h"

#include <algorithm>
#include <vector>

#include "app/IconPath.h"
#include "app/public/TextFit.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Bars.h"

using namespace engine;

namespace {

constexpr Color met{47, 125, 38}, missed{204, 44, 36};
constexpr double nameWidth = 146, wishWidth = 52, praiseScale = 0.5;
constexpr double complaintWidth = 116, iconWidth = 54, complaintsRoom = 408, bubbleRim = 34, praiseRim = 92;
constexpr int mostInWords = 4;
constexpr int crossBelow = 8;  // of 10
constexpr Vec2 praisePlace{-336, -24};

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

void showWish(Label& text, const Wish& wish) {
    text.setText(std::to_string(wish.wanted));
    text.setColor(wish.isMet ? met : missed);
    fitWidth(text, wishWidth);
}

// His bubble holds the wishes that are missed, and is as long as they need. Of many it shows only the icons.
void showComplaints(const LayoutMap& row, const std::vector<Wish>& wishes) {
    const bool inWords = std::ranges::count(wishes, false, &Wish::isMet) <= mostInWords;
    double length = 0;
    for (const Wish& wish : wishes) {
        Node& complaint = row["Node_" + wish.name];
        complaint.setVisible(!wish.isMet);
        if (wish.isMet) continue;
        showWish(dynamic_cast<Label&>(*complaint.child("Text_missed")), wish);
        complaint.setPosition(length, 0);
        for (const char* word : {"Text_wish", "Text_missed"}) complaint.child(word)->setVisible(inWords);
        length += inWords ? complaintWidth : iconWidth;
    }
    const double shown = std::min(length, complaintsRoom);
    Node &content = row["Text_content"], &bubble = row["Image_complaints"];
    content.setVisible(length == 0);
    if (length > 0) row["Node_complaints"].setScale(shown / length);
    bubble.setSize({length > 0 ? shown + bubbleRim : content.size().width + praiseRim, bubble.size().height});
}

std::string faceOf(const CustomerTalk& guest, bool content) {
    const char* mood = content ? "_happy" : guest.SmellData.verdict.gjs() < crossBelow ? "_cross" : "";
    return IconPath->ifThere("UI/managementUI/guest/" + std::to_string(guest.pet_id) + mood + ".png");
}

}  // namespace

void CustomerCell::init(const CustomerTalk& guest) {
    const LayoutMap row = map();
    const CustomerWishes& wishes = guest.SmellData;
    const auto all = wishesOf(guest);
    row.image("Image_face").load(faceOf(guest, std::ranges::all_of(all, &Wish::isMet)));
    row.text("Text_foodname_M").setText(guest.NameStr);
    fitWidth(row.text("Text_foodname_M"), nameWidth);
    row.get<LoadingBar>("LoadingBar_mood").setPercent(barPercent(wishes.verdict.gjs(), customers::bestScore));
    for (const Wish& wish : all) showWish(row.text("Text_" + wish.name), wish);
    showComplaints(row, all);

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
