#include "app/PetManage/CustomerCell.h"

#include <string>

#include "app/IconPath.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr Color met{63, 125, 54}, missed{200, 56, 42};
constexpr double nameWidth = 126, figureWidth = 50, praiseScale = 0.4;
// The scores, out of 10, from which a guest looks happy and below which he looks cross. While he is here, only a full
// score makes him happy; once he has paid, his face matches his comment and his stars.
struct Moods {
    int happyFrom, crossBelow;
};
constexpr Moods whileHere{customers::bestScore, 6}, inTheEnd{7, 5};
constexpr Vec2 praisePlace{-360, -16};

void showFigure(const LayoutMap& row, const std::string& name, std::int64_t wanted, bool isMet) {
    Label& text = row.text("Text_" + name);
    text.setText(std::to_string(wanted));
    text.setColor(isMet ? met : missed);
    row["Image_missed_" + name].setVisible(!isMet);
    fitWidth(text, figureWidth);
}

std::string faceOf(const CustomerTalk& guest) {
    const int score = guest.SmellData.score();
    const Moods& moods = guest.SmellData.add_player_exp ? inTheEnd : whileHere;
    const bool content = guest.SmellData.is_gold_OK && score >= moods.happyFrom;
    const char* mood = content ? "_happy" : score < moods.crossBelow ? "_cross" : "";
    return IconPath->ifThere("UI/managementUI/guest/" + std::to_string(guest.pet_id) + mood + ".png");
}

}  // namespace

void CustomerCell::init(const CustomerTalk& guest) {
    const LayoutMap row = map();
    const CustomerWishes& wishes = guest.SmellData;
    row.image("Image_face").load(faceOf(guest));
    row.text("Text_foodname_M").setText(guest.NameStr);
    fitWidth(row.text("Text_foodname_M"), nameWidth);

    showFigure(row, "gold", guest.money, wishes.is_gold_OK);
    const auto& dish = wishes.dish;
    constexpr const char* names[] = {"environment", "comfort", "wait", "color", "smell", "taste", "num", "shape"};
    const int wanted[] = {
        wishes.environment, wishes.comfort, wishes.patience_time, dish[0], dish[1], dish[2], dish[3], dish[4]};
    for (int i = 0; i < customers::CRITERION_COUNT; ++i) showFigure(row, names[i], wanted[i], wishes.verdict.met[i]);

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
