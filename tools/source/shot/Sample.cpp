#include "Sample.h"

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"
#include "engine/text/Catalogue.h"
#include "rules/formulas/Player.h"

namespace {

constexpr int usualLevel = 8;

// The furniture of a room of `usualLevel`, with the kitchen and most tables in the first view.
const std::vector<SamplePlace> homely{
    // The door, the stoves and the checkout.
    {1010801, 0, 0, 4, 8},
    {1010402, 6, 6, 1, 8},
    {1010401, 6, 10, 1, 8},
    {1010301, 11, 6, 1, 8},
    // Tables; one of them can still be upgraded.
    {1010203, 9, 9, 2, 8},
    {1010202, 8, 13, 2, 4},
    {1010201, 6, 13, 2, 8},
    {1010201, 9, 6, 1, 8},
    {1010201, 13, 12, 3, 8},
    {1010204, 1, 1, 1, 8},
    {1010204, 8, 1, 1, 8},
    {1010201, 1, 12, 1, 8},
    // Plants, a pond, and the windows.
    {1010711, 2, 6, 1, 8},
    {1010703, 13, 6, 1, 8},
    {1010703, 8, 6, 1, 8},
    {1010703, 13, 8, 1, 8},
    {1010601, 3, 0, 2, 8},
    {1010601, 6, 0, 2, 8},
    {1010601, 9, 0, 2, 8},
    {1010601, 12, 0, 2, 8},
    {1010601, 0, 3, 1, 8},
    {1010601, 0, 6, 1, 8},
    {1010601, 0, 9, 1, 8},
    {1010601, 0, 12, 1, 8},
};

// Moves the furniture to the front, so that a larger room has its bare floor at the back, out of sight.
std::vector<SamplePlace> nearTheDoor(std::vector<SamplePlace> places, int more) {
    for (SamplePlace& place : places) {
        if (place.m) place.m += more;
        if (place.n) place.n += more;
    }
    return places;
}

}  // namespace

void furnish(int floor, int wallpaper, const std::vector<SamplePlace>& places) {
    const int room = player::roomAt(RoleData->player_info.ct_level);
    CTTileData->Tile_M = CTTileData->Tile_N = room;
    auto& placed = CTAdornData->OnMap_Adorn_Data;
    placed.clear();
    const auto put = [&](const SamplePlace& place) {
        const int id = static_cast<int>(placed.size()) + 1;
        placed[id] = {.id = id,
                      .config_id = place.config_id,
                      .level = place.level,
                      .m = place.m,
                      .n = place.n,
                      .direction = place.direction};
    };
    for (int m = 1; m <= room; ++m) {
        put({wallpaper, m, 0});
        put({wallpaper, 0, m});
        for (int n = 1; n <= room; ++n) put({floor, m, n});
    }
    for (const auto& place : places) put(place);
}

std::string said(const std::string& korean) {
    static const engine::Value texts =
        *engine::fromJson(*engine::files.readIfThere(PROJECT_ROOT "/tools/source/shot/texts.json"));
    return texts[korean][std::string(edition().name)].text(engine::translated(korean));
}

std::vector<std::function<void(Sample::Kind)>>& Sample::domains() {
    static std::vector<std::function<void(Kind)>> all;
    return all;
}

void Sample::load(Kind kind) {
    const auto either = [kind](auto usualValue, auto extremeValue) {
        return kind == usual ? usualValue : extremeValue;
    };
    auto& player = RoleData->player_info;
    player.player_id = either(100'417, 2'147'483'647);
    player.name = said(either("몽이네식당", "곰돌이식당주인장"));
    player.icon_id = 6001;
    player.level = either(14, 1999);
    player.exp = either(5'120, 1'234'567);
    player.guide = 10000;
    player.gold = either(486'250, 7'999'999'999);
    player.pink_diamond = either(320, 999'999);
    player.blue_diamond = either(1'480, 9'999'999);
    player.zelk_coin = either(85, 999'999);
    player.adorn_coin = either(260, 999'999);
    player.friend_point = either(140, 999'999);
    player.ad_coin = either(25, 999'999);
    player.ct_level = either(usualLevel, 14);
    player.ct_exp = either(1'240, 49'999);
    player.chapter_id = 3;
    player.rating = either(1'240, 999'999);
    player.Hot_num = either(356, 99'999);
    player.summon_num = either(23, 12'345);
    player.sale_food_num = either(3'418, 123'456'789);
    player.make_food_num = either(57, 123'456'789);
    furnish(1010101, 1010501, nearTheDoor(homely, player.ct_level - usualLevel));
    for (const auto& add : domains()) add(kind);
}
