#include "app/CTRank/CTRankCell.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/RoleData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/public/boards/BoardParts.h"
#include "app/public/text/TextFit.h"
#include "engine/Strings.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Boards.h"

using namespace engine;

namespace {

constexpr double widestName = 280, widestLevel = 34;
constexpr Vec2 alone{-386, -1}, besidePercent{-391, -12};  // where the player's own rank stands

// The place as a percentage of the board, rounded up to tens, and at most 99.
int topShare(std::int64_t place, std::int64_t total) {
    return static_cast<int>(std::min<std::int64_t>((place * 10 + total - 1) / total * 10, 99));
}

// The digit pictures show "/" as a comma and "." as a minus sign.
std::string stripText(std::int64_t score) {
    std::string text = QVutil->getNumString(score, "/");
    std::ranges::replace(text, '-', '.');
    return text;
}

void showScore(const LayoutMap& line, int board, std::int64_t score) {
    const bool isCollection = board == boards::pets || board == boards::recipes;
    const auto all = board == boards::pets ? std::ssize(ConfigData->st_pet) : std::ssize(ConfigData->st_menu);
    line["Image_percent1"].setVisible(isCollection);
    line["AtlasLabel_collection1"].setVisible(isCollection);
    line["AtlasLabel_collection2"].setVisible(!isCollection);
    if (isCollection)
        line.get<DigitLabel>("AtlasLabel_collection1")
            .setText(std::to_string(boards::percent(std::clamp<std::int64_t>(score, 0, all), all)));
    else
        line.get<DigitLabel>("AtlasLabel_collection2").setText(stripText(score));
}

void showPlayer(const LayoutMap& line, const std::string& name, int icon, int level, int dan) {
    line.text("Text_name1_M").setText(name);
    fitWidth(line.text("Text_name1_M"), widestName);
    line.text("Text_playerlvl_M").setText(std::to_string(level));
    fitWidth(line.text("Text_playerlvl_M"), widestLevel);
    line.image("Image_head").load(IconPath->PetHeadIcon(icon));
    line.image("Image_playerlvl").load(IconPath->PlayerCTRankLevel(dan));
}

}  // namespace

void CTRankCell::showRow(const LayoutMap& row, int board, const wire::RankPlayerData& entry) {
    const bool medal = hasMedal(entry.rank());
    row["FileNode_rank1"].setVisible(medal);
    row["FileNode_rankqita"].setVisible(!medal);
    const LayoutMap line = QVutil->createMap(row[medal ? "FileNode_rank1" : "FileNode_rankqita"]);
    if (medal) {
        line.image("Image_rankdi").load(medalOf(entry.rank()));
        line.image("Image_di").load(formatText("UI/rankUI/bg/PH_diban%02d.png", entry.rank()));
    } else {
        line.get<DigitLabel>("AtlasLabel_rank").setText(std::to_string(entry.rank()));
    }
    showPlayer(line, entry.name(), entry.icon(), entry.level(), entry.dan());
    showScore(line, board, entry.score());
}

void CTRankCell::showOwn(const LayoutMap& bar, int board, const wire::SGetSelfRank& own, int total) {
    const int place = own.rank();
    const bool isShare = place > lastPlainPlace && total > 0;
    auto& number = bar.get<DigitLabel>("AtlasLabel_rank");
    number.setText(std::to_string(isShare ? topShare(place, total) : place));
    number.setVisible(!hasMedal(place));
    number.setPosition(isShare ? besidePercent : alone);
    for (const char* part : {"Image_pre", "Image_percentme"}) bar[part].setVisible(isShare);
    bar["Image_rankpic"].setVisible(!isShare);
    bar.image("Image_rankpic").load(number.isVisible() ? "UI/rankUI/bg/PH_diban05.png" : medalOf(place));

    const auto& player = RoleData->player_info;
    showPlayer(bar, player.name, player.icon_id, player.level, own.dan());
    showScore(bar, board, own.score());
}
