#include "app/PetManage/CustomerCell.h"

#include "app/IconPath.h"
#include "app/public/TextFit.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr Color met{47, 125, 38}, missed{204, 44, 36};
constexpr double nameWidth = 136, wishWidth = 48, praiseScale = 0.5;
constexpr Vec2 praisePlace{-346, -20};

// By criterion.
constexpr const char* wishNames[] = {"environment", "comfort", "wait", "color", "smell", "taste", "num", "shape"};

void showWish(const LayoutMap& row, const std::string& name, std::int64_t wish, bool isMet) {
    Label& text = row.text("Text_" + name);
    text.setText(std::to_string(wish));
    text.setColor(isMet ? met : missed);
    fitWidth(text, wishWidth);
    row.image("Image_" + name + "Chip")
        .load(isMet ? "UI/managementUI/wish_met.png" : "UI/managementUI/wish_missed.png");
}

std::string faceOf(const CustomerTalk& guest) {
    return IconPath->ifThere("UI/managementUI/guest/" + std::to_string(guest.pet_id) + ".png");
}

}  // namespace

void CustomerCell::init(const CustomerTalk& guest) {
    const LayoutMap row = map();
    const CustomerWishes& wishes = guest.SmellData;
    row.image("Image_face").load(faceOf(guest));
    row.text("Text_foodname_M").setText(guest.NameStr);
    fitWidth(row.text("Text_foodname_M"), nameWidth);
    showWish(row, "gold", guest.money, wishes.is_gold_OK);
    const auto& dish = wishes.dish;
    const int wanted[] = {
        wishes.environment, wishes.comfort, wishes.patience_time, dish[0], dish[1], dish[2], dish[3], dish[4]};
    for (int i = 0; i < customers::CRITERION_COUNT; ++i) showWish(row, wishNames[i], wanted[i], wishes.verdict.met[i]);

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
    node().addChild(praise, 99);
    TX_gjs = praise.get();
}
