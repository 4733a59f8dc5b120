#include "app/MainUI/RestaurantCard.h"

#include <algorithm>
#include <cmath>

#include "app/DataCenter/CTRankData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/IconPath.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Bars.h"

using namespace engine;

namespace {

constexpr double nameWidth = 196, levelWidth = 40;

double progressOf(int level, std::int64_t exp) {
    const auto* row = ConfigData->st_res_lv.find(level);
    if (level >= Max_CT_Level || !row) return 100;
    return std::floor(barPercent(exp, row->res_exp));
}

}  // namespace

RestaurantCard RestaurantCard::own() {
    const auto& player = RoleData->player_info;
    return {.name = player.name,
            .icon_id = player.icon_id,
            .grade = CTRankData->selfDan,
            .player_level = player.level,
            .restaurant_level = player.ct_level,
            .progress = progressOf(player.ct_level, player.ct_exp),
            .popularity = player.Hot_num};
}

RestaurantCard RestaurantCard::of(const FriendInfo& who, const FriendDataModule::Restaurant& where) {
    return {.name = who.name,
            .icon_id = who.icon,
            .grade = where.dan_rank,
            .player_level = who.level,
            .restaurant_level = where.scene_level,
            .progress = 100.0 * where.scene_level / Max_CT_Level,  // the server doesn't send a friend's experience
            .popularity = where.moods};
}

void RestaurantCard::show(const LayoutMap& map, const Names& names) const {
    const auto named = [&](std::string_view stem, std::string_view last = "") {
        return std::string(stem) + std::string(names.ending) + std::string(last);
    };
    Label& title = map.text(named("Text_name"));
    title.setText(name);
    fitWidth(title, nameWidth);
    if (const auto head = IconPath->PetHeadIcon(icon_id); !head.empty()) map.image(named("Image_head")).load(head);
    if (const auto medal = IconPath->PlayerCTRankLevel(grade); !medal.empty())
        map.image(named("Image_playerlvl")).load(medal);
    Label& level = map.text(named("Text_playerlvl", "_M"));
    level.setText(std::to_string(player_level));
    fitWidth(level, levelWidth);
    map.text(named("Text_exp", "_M")).setText(std::to_string(restaurant_level));
    map.get<LoadingBar>(named("LoadingBar_resexp")).setPercent(progress);
    map.get<DigitLabel>(names.popularity).setText(std::to_string(popularity));
}
