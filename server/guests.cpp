// The guests of the open restaurant: who comes, what they want, what they pay.
#include "server/guests.h"

#include <algorithm>
#include <set>
#include <vector>

#include "server/levels.h"
#include "server/menus.h"
#include "server/missions.h"
#include "server/pets.h"
#include "server/props.h"
#include "server/world.h"

namespace {

enum State { ARRIVED, PAID, LEFT };

constexpr int FORGET_GUEST = 1800;  // seconds
constexpr int LATE_GUEST = 300;     // the client may have dropped a guest who is still here after so long
constexpr int MAX_GUESTS = 16;      // at a time
constexpr int MOOD_TIME = 60;       // seconds between two changes of the staff's loyalty
constexpr int BEST_SCORE = 10;
constexpr int MODELS[] = {5001, 5002, 5003, 5004, 5005, 5006, 6001, 6002, 7001, 7002, 7003, 7004, 7005, 7006};
constexpr int SCENE_EXP_PER_GUEST[] = {1, 2, 3, 4, 6, 10, 14, 20, 30, 45, 60, 80, 100, 120, 150};  // by level
constexpr int EXP_PER_GUEST = 100;                                                                 // times the chapter

// A team sits at a table of exactly its class.
int tableFor(int team) { return team <= 2 ? team : team <= 4 ? 4 : 8; }

std::vector<int> teamSizes(const Visit& visit, const Table::Row& chapter) {
    std::set<std::int64_t> tables;
    for (const auto& adorn : visit.player.adorns()) {
        const auto* row = adorn.state() == 1 ? visit.game.tables.st_res_furniture.find(adorn.config_id()) : nullptr;
        if (row) tables.insert(row->number("table_num"));
    }
    std::vector<int> sizes;
    for (auto size = int(chapter.number("customer_num_min")); size <= chapter.number("customer_num_max"); ++size) {
        if (tables.contains(tableFor(size))) sizes.push_back(size);
    }
    return sizes;
}

bool isStaffed(const save::Player& player) {
    std::set<int> jobs;
    for (const auto& slot : player.staff()) {
        if (slot.pet_id()) jobs.insert(slot.job());
    }
    return jobs.size() == 3;
}

const Table::Row& drawType(World& game, const Table::Row& chapter) {
    std::int64_t weights[5], all = 0;
    for (int i = 0; i < 5; ++i) all += weights[i] = chapter.number("weight" + std::to_string(i + 1));
    auto drawn = game.random(1, int(std::max<std::int64_t>(all, 1)));
    int type = 0;
    while (type < 4 && drawn > weights[type]) drawn -= int(weights[type++]);
    return game.tables.st_customer.at(chapter.number("customer_type" + std::to_string(type + 1)));
}

wire::CustomerRecord newGuest(World& game, const Table::Row& type) {
    const auto wish = [&](const std::string& column) {
        const auto spread = int(type.number(column + "_require_float"));
        return int(type.number(column + "_require")) + game.random(-spread, spread);
    };
    wire::CustomerRecord guest;
    guest.set_customer_type(int(type.number("customer_type_id")));
    guest.set_model_id(MODELS[game.random(0, std::size(MODELS) - 1)]);
    guest.set_colour(wish("color"));
    guest.set_incense(wish("smell"));
    guest.set_flavour(wish("taste"));
    guest.set_quantity(wish("quantity"));
    guest.set_appearance(wish("shape"));
    guest.set_environment(wish("environment"));
    guest.set_comfort(wish("comfort"));
    guest.set_patience_time(wish("wait"));
    return guest;
}

// A team shares one purse, so that either all its members can pay or none: half a team would sit there for ever.
void sendTeam(Visit& visit, const Table::Row& chapter) {
    World& game = visit.game;
    Guests& guests = visit.session->guests;
    const auto sizes = teamSizes(visit, chapter);
    if (sizes.empty() || visit.player.menu().empty() || !isStaffed(visit.player)) return;

    const int spread = int(chapter.number("gold_flaot"));
    const int wallet = int(chapter.number("gold")) + game.random(-spread, spread);
    std::vector<wire::MainMenu> dishes;
    for (const auto& dish : visit.player.menu()) {
        if (dish.sale_gold() <= wallet) dishes.push_back(dish);
    }
    if (dishes.empty()) dishes.assign(visit.player.menu().begin(), visit.player.menu().end());

    wire::SNewCustomer team;
    const int group_id = guests.last_id + 1;
    for (int size = sizes[game.random(0, int(sizes.size()) - 1)]; size > 0; --size) {
        const auto& dish = dishes[game.random(0, int(dishes.size()) - 1)];
        auto& guest = *team.add_customer_datas() = newGuest(game, drawType(game, chapter));
        guest.set_id(++guests.last_id);
        guest.set_group_id(group_id);
        guest.set_state(ARRIVED);
        guest.set_wallet(wallet);
        guest.set_menu_id(dish.menu_id());
        guest.set_gird_id(dish.gird_id());
        guests.known[guest.id()] = {game.now(), dish.menu_id(), dish.sale_gold(),
                                    materialCost(game.tables, visit.player, dish.menu_id(), dish.gird_id())};
    }
    visit.push(team);
}

int waitingGuests(const Guests& guests, std::int64_t now) {
    return int(std::ranges::count_if(guests.known, [now](const auto& entry) {
        return !entry.second.paid && entry.second.arrived + LATE_GUEST > now;
    }));
}

// What one guest brings in. The pay of the whole staff is due with each.
wire::CustomerReply settle(Visit& visit, Guest& guest, int score) {
    const auto& restaurant = visit.player.restaurant();
    const int pay = staffPay(visit.player);
    auto& finance = *visit.player.mutable_finance();
    if (finance.day() != visit.game.today()) finance.Clear();
    finance.set_day(visit.game.today());
    finance.set_turnover(finance.turnover() + guest.price);
    finance.set_cost(finance.cost() + guest.cost);
    finance.set_pay(finance.pay() + pay);

    const int level = std::clamp<int>(restaurant.level(), 1, std::size(SCENE_EXP_PER_GUEST));
    guest.payment.set_gjs(std::clamp(score, 0, BEST_SCORE));
    guest.payment.set_add_gold(guest.price - guest.cost - pay);
    guest.payment.set_add_player_exp(EXP_PER_GUEST * restaurant.chapter_id());
    guest.payment.set_add_main_scene_exp(SCENE_EXP_PER_GUEST[level - 1]);
    guest.paid = true;
    return guest.payment;
}

// A payment reported again brings the figures of the first time, and nothing into the till.
wire::SUpdateCustomer updateCustomer(Visit& visit, const wire::CUpdateCustomer& request) {
    auto& known = visit.session->guests.known;
    wire::SUpdateCustomer reply;
    std::int64_t gold = 0, exp = 0, scene_exp = 0;
    int score = 0;
    std::vector<int> sold;
    for (const auto& report : request.customer_datas()) {
        auto& result = *reply.add_customer_datas();
        const auto guest = known.find(report.id());
        if (guest == known.end()) {
            result.set_ret(wire::NOT_FIND_NPC_ID);
        } else if (report.state() == LEFT) {
            if (!guest->second.paid) known.erase(guest);
        } else if (report.state() != PAID) {
            result.set_ret(wire::BAD_REQUEST);
        } else if (guest->second.paid) {
            result = guest->second.payment;
            result.set_ret(wire::NPC_STATE_ERROR);
        } else {
            result = settle(visit, guest->second, report.gjs());
            gold += result.add_gold();
            exp += result.add_player_exp();
            scene_exp += result.add_main_scene_exp();
            score += result.gjs();
            sold.push_back(guest->second.menu_id);
        }
        result.set_id(report.id());
        result.set_group_id(report.group_id());
        result.set_state(report.state());
    }
    if (sold.empty()) return reply;

    visit.reply_first = true;  // a higher level closes the restaurant, and then the client ignores the reply
    auto& restaurant = *visit.player.mutable_restaurant();
    restaurant.set_sale_food_num(restaurant.sale_food_num() + int(sold.size()));
    restaurant.set_gjs(restaurant.gjs() + score);
    wire::SChangeGjs rating;
    rating.set_gjs(restaurant.gjs());
    visit.push(rating);
    give(visit, GOLD, gold);
    countMission(visit, SERVE_GUESTS, int(sold.size()));
    countMission(visit, SELL_DISHES, int(sold.size()));
    countMission(visit, EARN_GOLD, std::max<std::int64_t>(gold, 0));
    for (const int menu_id : sold) countMission(visit, SELL_RECIPE, 1, menu_id);
    gainExp(visit, exp);
    gainSceneExp(visit, scene_exp);
    return reply;
}

wire::SGetFianace getFianace(Visit& visit, const wire::CGetFianace&) {
    wire::SGetFianace reply;
    const auto& finance = visit.player.finance();
    if (finance.day() != visit.game.today()) return reply;
    reply.set_turnover(double(finance.turnover()));
    reply.set_cost(double(finance.cost()));
    reply.set_capacity(double(finance.pay()));
    reply.set_profit(double(finance.turnover() - finance.cost() - finance.pay()));
    return reply;
}

}  // namespace

void runRestaurant(Visit& visit) {
    Guests& guests = visit.session->guests;
    const auto now = visit.game.now();
    std::erase_if(guests.known, [now](const auto& entry) { return entry.second.arrived + FORGET_GUEST < now; });
    if (now >= guests.next_team) {
        const auto& chapter = visit.game.tables.st_chapter.at(visit.player.restaurant().chapter_id());
        guests.next_team = now + chapter.number("customer_time") / visit.game.settings.pace;
        if (waitingGuests(guests, now) < MAX_GUESTS) sendTeam(visit, chapter);
    }
    if (now >= guests.next_mood) {
        if (guests.next_mood) changeLoyalty(visit);
        guests.next_mood = now + MOOD_TIME;
    }
}

void answerGuests(Answers& answers) {
    answers.add(updateCustomer);
    answers.add(getFianace);
}
