#include "app/League/SettleresaultLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyLeague.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/public/text/TextFit.h"
#include "engine/Strings.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double rowStep = 84, widestName = 230, nameAboveStars = 14, starsOnBar = 8;

void showDish(const LayoutMap& row, const FoodData& dish) {
    const auto verdict = DyLeague->getJudgeScore(dish);
    row.image("Image_munu").load(IconPath->getMenuIcon(dish.menu_id));
    row.image("Image_quality").load(IconPath->getMenuScoreImage(verdict.grade));
    row.text("Text_name_M").setText(ConfigData->st_menu.at(dish.menu_id).menu_name);
    fitWidth(row.text("Text_name_M"), widestName);
    row["Text_name_M"].setPosition(row["Text_name_M"].position().x, verdict.stars > 0 ? nameAboveStars : 0);
    row.get<LoadingBar>("LoadingBar_stars").setPercent(100 * verdict.stars / starsOnBar);
    row.text("Text_score_M").setText(QVutil->getNumString(verdict.score));
    row.text("Text_add_M").setText(formatText("+%d%%", verdict.bonus));
    row["Text_add_M"].setVisible(verdict.bonus > 0);
}

}  // namespace

SettleresaultLayer::SettleresaultLayer(const std::vector<FoodData>& dishes) {
    loadCentered("LeagueUI/Node_settleresault");
    closesOn("Button_sure", atOnce);

    const auto& info = DyLeague->infoData;
    const auto share = DyLeague->topShare();
    uimap.get<DigitLabel>("AtlasLabel_score").setText(QVutil->getNumString(info.score, "/"));
    uimap.get<DigitLabel>("AtlasLabel_rank").setText(std::to_string(share.value_or(info.rank.value_or(0))));
    for (const char* name : {"Image_prerank", "Image_persent"}) uimap[name].setVisible(share.has_value());

    for (double y = 0; const FoodData& dish : dishes) {
        const LayoutMap row = QVutil->createCellNode("LeagueUI/Node_resaultItem");
        showDish(row, dish);
        row.root->setPosition(0, y);
        uimap["FileNode_item"].addChild(row.root);
        y -= rowStep;
    }
    Armature& effect = uimap.get<Armature>("ArmatureNode_1");
    effect.whenPassed([&effect](const auto&) { effect.removeFromParent(); });
}
