#include "server/levels.h"

#include "server/adorns.h"
#include "server/staff.h"
#include "server/world.h"

namespace {

// Adds experience, and turns it into levels as long as there is a next one. Returns whether the level has risen.
template <class Record, class Levels, class Row>
bool levelUp(Record& record, const Levels& levels, int Row::* needed, std::int64_t amount) {
    const int before = record.level();
    record.set_exp(record.exp() + amount);
    for (;;) {
        const auto* row = levels.find(record.level());
        if (!row || row->*needed <= 0 || record.exp() < row->*needed || !levels.find(record.level() + 1)) {
            return record.level() > before;
        }
        record.set_exp(record.exp() - row->*needed);
        record.set_level(record.level() + 1);
    }
}

}  // namespace

void gainExp(Visit& visit, std::int64_t amount) {
    auto& info = *visit.player.mutable_info();
    if (levelUp(info, visit.game.tables.st_player_lv, &PlayerLevelRow::player_exp, amount)) {
        wire::SChangeLevel change;
        change.set_cur_level(info.level());
        change.set_cur_exp(info.exp());
        visit.push(change);
        visit.tell(happened::LooksChanged{});
    } else {
        wire::SChangeExp change;
        change.set_cur_exp(info.exp());
        visit.push(change);
    }
}

void gainSceneExp(Visit& visit, std::int64_t amount) {
    auto& restaurant = *visit.player.mutable_restaurant();
    const int before = restaurant.level();
    if (!levelUp(restaurant, visit.game.tables.st_res_lv, &RestaurantLevelRow::res_exp, amount)) {
        wire::SSceneChangeExp change;
        change.set_exp(restaurant.exp());
        return visit.push(change);
    }
    for (int level = before; level < restaurant.level(); ++level) growRoom(visit.player);
    openStaffSlots(visit);
    wire::SSceneChangeLevel change;
    change.set_level(restaurant.level());
    change.set_exp(restaurant.exp());
    change.set_width(restaurant.width());
    change.set_height(restaurant.height());
    visit.push(change);
    visit.tell(RestaurantGrew{});
}
