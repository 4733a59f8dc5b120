#include "server/neighbours.h"

#include <algorithm>

#include "rules/Days.h"
#include "rules/formulas/Chapters.h"
#include "rules/formulas/Decorations.h"
#include "rules/formulas/Pets.h"
#include "rules/formulas/Tutorial.h"
#include "server/adorns.h"
#include "server/heads.h"
#include "server/menus.h"
#include "server/neighbours_save.pb.h"
#include "server/newplayer.h"
#include "server/pets.h"
#include "server/recipes.h"
#include "server/staff.h"
#include "server/world.h"

namespace {

enum Theme { kitchen = 1, garden };

struct Neighbour {
    const char* name;
    int level;  // of the restaurant
    Theme theme;
    int manager;
    int popularity;
};
constexpr Neighbour village[] = {
    {"콩콩분식", 2, kitchen, 6002, 35},        {"낮잠다방", 3, garden, 6004, 80},
    {"발바닥빵집", 4, kitchen, 6015, 140},     {"수염국수", 5, garden, 6008, 230},
    {"킁킁밥상", 6, kitchen, 6001, 340},       {"달밤포차", 7, garden, 6006, 480},
    {"뼈다귀네", 8, kitchen, 6014, 650},       {"골골찻집", 9, garden, 6002, 860},
    {"살랑살랑식당", 10, kitchen, 6008, 1100}, {"꾹꾹이만두", 12, garden, 6014, 1500},
    {"왕꼬리회관", 14, kitchen, 6006, 2100},   {"별빛정원", 15, garden, 6016, 2800},
};

constexpr int slotsPerChef = 3;

void grow(const Tables& tables, save::Player& player, const Neighbour& who) {
    auto& info = *player.mutable_info();
    info.set_level(who.level * 7 / 2);
    info.set_guide(tutorial::finished);
    info.set_create_time(info.create_time() - std::int64_t{who.level} * who.level * secondsADay);
    player.set_popularity(who.popularity);

    auto& restaurant = *player.mutable_restaurant();
    restaurant.set_width(restaurant.width() + who.level - restaurant.level());
    restaurant.set_height(restaurant.width());
    restaurant.set_level(who.level);
    restaurant.set_theme_id(who.theme);
    restaurant.set_sale_food_num(who.popularity * who.level);
    restaurant.set_gjs(restaurant.sale_food_num() * 8);
    restaurant.set_make_food_num(who.level * who.level);
    for (const auto& chapter : tables.st_chapter) {
        const bool open = chapters::lockOf(chapter, who.level, info.level()) == chapters::Lock::open;
        if (open && !chapter.act) restaurant.set_chapter_id(chapter.chapter_id);
    }
}

// The rows of a table, beginning at a different one for each neighbour.
template <class Table>
auto fromOwnPlace(const Table& table, const Neighbour& who) {
    std::vector<decltype(&*table.begin())> rows;
    for (const auto& row : table) rows.push_back(&row);
    std::ranges::rotate(rows, rows.begin() + who.level * 5 % rows.size());
    return rows;
}

// Fills every staff slot, with pets that suit its job as long as there are any. The manager gets the level that it
// needs to lead the others.
void hire(Visit& visit, const Neighbour& who) {
    const Tables& tables = visit.game.tables;
    save::Player& player = visit.player;
    openStaffSlots(visit);
    player.clear_pets();
    auto free = fromOwnPlace(tables.st_pet, who);
    std::erase_if(free, [&](const PetRow* row) { return row->pet_id == who.manager; });

    const auto appoint = [&](save::StaffSlot& slot, int pet_id, int level) {
        auto& pet = *player.add_pets() = newPet(tables, player, pet_id);
        pet.set_level(level);
        pet.set_cur_capacity(expectedPay(tables, pet));
        pet.set_state(AT_WORK);
        slot.set_pet_id(pet_id);
        grantPortrait(visit, pet_id);
    };
    int abilities = 0;
    for (auto& slot : *player.mutable_staff()) {
        if (slot.job() == MANAGER) continue;
        slot.set_job(slot.gird_id() % slotsPerChef == CHEF ? CHEF : WAITER);
        auto chosen = std::ranges::find(free, slot.job(), &PetRow::career);
        if (chosen == free.end()) chosen = free.begin();
        appoint(slot, (*chosen)->pet_id, who.level);
        abilities += pets::ability(**chosen, who.level);
        free.erase(chosen);
    }
    int level = who.level;
    while (level < tables.st_pet_exp.back().favour_level &&
           pets::leadership(tables.st_pet.at(who.manager), level) < abilities)
        ++level;
    appoint(*player.mutable_staff(0), who.manager, level);
    player.mutable_info()->set_icon_id(who.manager);
}

void writeMenu(const Tables& tables, save::Player& player, const Neighbour& who) {
    const auto& chapter = tables.st_chapter.at(player.restaurant().chapter_id());
    player.clear_recipes();
    for (const MenuRow* row : fromOwnPlace(tables.st_menu, who)) {
        if (player.menu_size() == tables.st_res_lv.at(who.level).menu_max) break;
        const auto& recipe = *player.add_recipes() = newRecipe(tables, row->menu_id, who.level * 4);
        auto& entry = *player.add_menu();
        entry.set_menu_id(row->menu_id);
        entry.set_gird_id(1);
        entry.set_sale_gold(offerOf(tables, chapter, recipe.food_datas(0)).price);
    }
}

// Furnishes a room with an aisle around every piece, so that each can be reached from the door.
class Decorator {
public:
    Decorator(const Tables& tables, save::Player& player, const Neighbour& who)
        : tables(tables), player(player), who(who), room(player.restaurant().width() - 2) {}

    void furnish() {
        player.clear_adorns();
        lineRoom(player, idOf(FURNITURE_FLOOR), idOf(FURNITURE_WALLPAPER));
        put(player, {idOf(FURNITURE_DOOR), room + 1, room - 3, 4});
        for (int cell = 2; cell < room; cell += 3) {
            put(player, {idOf(FURNITURE_WALL_ORNAMENT), 0, cell, 1});
            put(player, {idOf(FURNITURE_WALL_ORNAMENT), cell, 0, 2});
        }
        place(*piecesOf(FURNITURE_CHECKOUT).front(), 2);
        const auto stoves = piecesOf(FURNITURE_STOVE);
        for (const auto& slot : player.staff()) {
            if (slot.job() == CHEF) place(*stoves[std::min<std::size_t>(who.level / 6, stoves.size() - 1)], 1);
        }
        placeTablesAndOrnaments();
        for (auto& adorn : *player.mutable_adorns()) adorn.set_level(bestLevel(adorn.config_id()));
    }

private:
    std::vector<const FurnitureRow*> piecesOf(Furniture_Type type) const {
        std::vector<const FurnitureRow*> pieces;
        for (const auto& row : tables.st_res_furniture) {
            if (row.theme_type == who.theme && row.furniture_type == type) pieces.push_back(&row);
        }
        if (pieces.empty()) throw std::runtime_error("no furniture of the kind " + std::to_string(type));
        return pieces;
    }
    int idOf(Furniture_Type type) const { return piecesOf(type).front()->furniture_id; }

    int bestLevel(int furniture_id) const {
        int level = 1;
        for (const auto& row : tables.st_res_furniture_level.find(furniture_id)) {
            if (row.use_lvl <= who.level) level = row.furniture_lvl;
        }
        return level;
    }

    // In each round, places one table for each size of party, the largest first, and one ornament.
    void placeTablesAndOrnaments() {
        const int largest =
            decorations::seatsForTeam(tables.st_chapter.at(player.restaurant().chapter_id()).customer_num_max);
        auto seats = piecesOf(FURNITURE_TABLE);
        std::erase_if(seats, [=](const FurnitureRow* table) { return table->table_num > largest; });
        std::ranges::sort(seats, std::greater(), &FurnitureRow::table_num);
        const auto ornaments = piecesOf(FURNITURE_FLOOR_ORNAMENT);
        for (int round = 0; round < who.level / 2 + 1; ++round) {
            for (const auto* table : seats) place(*table, 1 + round % 2) || place(*table, 2 - round % 2);
            place(*ornaments[(who.level + round) % ornaments.size()], 1) || place(*ornaments.front(), 1);
        }
    }

    // Puts the piece on the first free spot, beginning at the back wall. False if there is none.
    bool place(const FurnitureRow& row, int direction) {
        decorations::Cells spot = cellsOf(row, 1, 1, direction);
        for (spot.m = 1; spot.m + spot.wide - 1 <= room; ++spot.m) {
            for (spot.n = 1; spot.n + spot.deep - 1 <= room; ++spot.n) {
                if (std::ranges::any_of(taken, [&](const auto& other) { return touch(spot, other); })) continue;
                taken.push_back(spot);
                put(player, {row.furniture_id, spot.m, spot.n, direction});
                return true;
            }
        }
        return false;
    }
    static bool touch(const decorations::Cells& a, const decorations::Cells& b) {
        return a.m <= b.m + b.wide && b.m <= a.m + a.wide && a.n <= b.n + b.deep && b.n <= a.n + a.deep;
    }

    const Tables& tables;
    save::Player& player;
    const Neighbour& who;
    const int room;                                                     // cells a side
    std::vector<decorations::Cells> taken{{room + 1, room - 3, 1, 1}};  // at first only the door's cell
};

int moveIn(Transaction& transaction, const Neighbour& who) {
    World& game = transaction.game;
    std::string name = game.say(who.name);
    for (int number = 2; game.players.named(name); ++number) name = game.say(who.name) + std::to_string(number);
    Visit& visit = newPlayer(transaction, name);
    grow(game.tables, visit.player, who);
    hire(visit, who);
    writeMenu(game.tables, visit.player, who);
    Decorator(game.tables, visit.player, who).furnish();
    visit.player.set_seen_at(game.now());
    game.players.store(visit.player);  // the caller may look at the stored players next
    return visit.player_id;
}

}  // namespace

std::vector<int> neighbours(Transaction& transaction) {
    auto& ids = *transaction.shared<save::Neighbours>().mutable_ids();
    while (ids.size() < std::ssize(village)) ids.Add(moveIn(transaction, village[ids.size()]));
    return {ids.begin(), ids.end()};
}

bool isNeighbour(Transaction& transaction, int player_id) {
    return std::ranges::count(transaction.shared<save::Neighbours>().ids(), player_id) > 0;
}
