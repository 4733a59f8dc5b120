#include "app/League/LeaguePoster.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/public/items/HoldTip.h"
#include "app/public/text/TextFit.h"
#include "app/texts/LeagueTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/League.h"

using namespace engine;

namespace {

constexpr int barCount = 2;
constexpr double pipPitch = 38;
constexpr const char* tasteNames[] = {"sour", "sweet", "spicy", "saulty", "fresh"};

// Shows which levels of a taste the judges like. The bar has five pips of two levels each; if they like only one of the
// two, half the pip shows.
void showRange(const LayoutMap& bar, const TasteRange& liked) {
    const int low = std::max(liked.min, 1), high = std::min(liked.max, highestTaste);
    const Vec2 first = bar["Image_point"].position();
    const double quarter = bar["Image_point"].size().width / 4;
    bar["Image_point"].removeFromParent();
    for (int pip = (low + 1) / 2; 2 * pip - 1 <= high; ++pip) {
        const bool lower = 2 * pip - 1 >= low, upper = 2 * pip <= high;
        const auto image = make<Image>("UI/leagueUI/MSLS_03.png");
        image->setName("pip");
        image->setPosition(first + Vec2{(pip - 1) * pipPitch + (upper - lower) * quarter, 0});
        image->setScale(lower && upper ? 1 : 0.5, 1);
        bar.root->addChild(image);
    }
}

}  // namespace

void showPoster(const LayoutMap& scene, const ThemeLeagueRow& theme) {
    scene.text("Text_tittle_M").setText(theme.theme_name);
    scene.text("Text_time_M").setText(formatText("%d:00--%d:00", league::OPENTIME, league::CLOSETIME));
    scene.text("Text_desc_M").setText(Language->leagueui.league_desc);
    fitText(scene.text("Text_desc_M"));

    int filled = 0;
    const auto ranges = tasteRanges(theme);
    for (int taste = SOUR; taste < TASTE_COUNT && filled < barCount; ++taste) {
        if (ranges[taste].add <= 0) continue;
        const LayoutMap bar = QVutil->createMap(scene[formatText("Image_condition%d", ++filled)]);
        bar.root->setVisible(true);
        bar.image("Image_conditionbg").load(IconPath->leagueHobby(taste + 1));
        bar.text("Text_condition_M").setText(formatText("+%d%%", ranges[taste].add));
        bar.image("Image_taste").load(formatText("UI/menuUI/taste/icon_%s.png", tasteNames[taste]));
        showRange(bar, ranges[taste]);
    }
}

void showJapanPoster(const LayoutMap& scene, const ThemeLeagueRow& theme) {
    const LayoutMap poster = QVutil->createCellNode("JapanUI/Node_leagueUI_JP");
    poster.root->setPosition(scene["Image_bg1"].position());
    scene["Image_bg1"].removeFromParent();
    scene["Node_1"].addChild(poster.root);

    const auto cuisine = MenuData->menuTypeNmae.find(theme.cuisine);
    poster.text("Text_daily_M").setText(cuisine == MenuData->menuTypeNmae.end() ? "" : cuisine->second);
    poster.text("Text_rank_M").setText(formatText("+%d%%", theme.cuisine_add));
    const MenuRow* featured = ConfigData->st_menu.find(theme.theme_menu1);
    for (const char* name : {"Image_menu", "Image_menuadd", "Text_menu_M"}) poster[name].setVisible(featured);
    if (featured) {
        const std::string bonus = formatText("UI/japanUI/MSLS_add%dp.png", theme.theme_menu1_add);
        poster.image("Image_menu").load(IconPath->getMenuIcon(featured->menu_id));
        poster.image("Image_menuadd").load(IconPath->ifThere(bonus));
        poster.text("Text_menu_M").setText(featured->menu_name);
    }

    poster.text("Text_helpdesc_M").setText(Language->leagueui.league_desc);
    fitText(poster.text("Text_helpdesc_M"));
    showWhileHeld(poster.widget("Button_helpTip"), poster["Image_helpTipbg"]);
}
