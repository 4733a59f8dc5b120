// The guests of the open restaurant: who comes, what they want, what they pay.
#include "server/guests.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <set>
#include <span>
#include <vector>

#include "rules/formulas/Chapters.h"
#include "rules/formulas/Customers.h"
#include "rules/formulas/Decorations.h"
#include "rules/formulas/Kitchen.h"
#include "rules/formulas/Tutorial.h"
#include "server/adorns.h"
#include "server/adverts.h"
#include "server/dates.h"
#include "server/dice.h"
#include "server/levels.h"
#include "server/menus.h"
#include "server/recipes.h"
#include "server/rewards.h"
#include "server/staff.h"
#include "server/stories.h"
#include "server/world.h"

namespace {

constexpr int lateGuest = 300;   // seconds, after which the client may have dropped a guest who hasn't paid
constexpr int maxGuests = 16;    // at a time
constexpr int remembered = 100;  // a guest who has paid is forgotten after this many others
constexpr int moodTime = 60;     // seconds between two changes of the staff's loyalty
// A game that is left open while its owner sleeps should earn little more than a closed one. So after `awake` seconds
// without a touch, only one team of guests in `teamsForOne` comes.
constexpr int awake = 1800, teamsForOne = 40;
constexpr int models[] = {5001, 5002, 5003, 5004, 5005, 5006, 7001, 7002, 7003, 7004, 7005, 7006, 6001, 6002};
constexpr std::span vipModels(models, 12);  // the others share their large portraits with two of the staff
// The restaurant's experience for each guest, by its level. A player who plays forty minutes a day enters the league on
// his third day, and has the largest room after a month.
constexpr int sceneExpPerGuest[] = {1, 2, 2, 2, 2, 2, 2, 3, 4, 6, 7, 8, 9, 10, 10};
constexpr int expPerGuest = 30, expPerGuestAndLevel = 2;

constexpr int reviewsAPoint = 8;  // good reviews for a point of popularity, times the restaurant's level

constexpr int vipGap = 300, vipRefill = 3600;  // seconds between two VIP guests, and until one more is waiting
constexpr int firstVips = 3, mostVips = 10;
// What a VIP gives for the best score: blue diamonds, and with a chance of `vipGiftPercent` also a gift from the pool.
constexpr int vipCoins = 5, vipGiftPercent = 30, vipGiftPool = 5;

// The sizes of teams that can come: those that find a table of their size. If no team does, those that fit at a larger
// table. If there is none either, all sizes come anyway, and show at the door what is missing.
std::vector<int> teamSizes(const Visit& visit, const ChapterRow& chapter) {
    std::set<std::int64_t> tables;
    for (const auto& adorn : visit.player.adorns()) {
        const auto* row =
            adorn.state() == PLACED ? visit.game.tables.st_res_furniture.find(adorn.config_id()) : nullptr;
        if (row && row->furniture_type == FURNITURE_TABLE) tables.insert(row->table_num);
    }
    std::vector<int> all, sizes, smaller;
    for (auto size = chapter.customer_num_min; size <= chapter.customer_num_max; ++size) {
        all.push_back(size);
        const int seats = decorations::seatsForTeam(size);
        if (tables.contains(seats)) sizes.push_back(size);
        if (tables.upper_bound(seats) != tables.end()) smaller.push_back(size);
    }
    return !sizes.empty() ? sizes : !smaller.empty() ? smaller : all;
}

bool isStaffed(const save::Player& player) {
    std::set<int> jobs;
    for (const auto& slot : player.staff()) {
        if (slot.pet_id()) jobs.insert(slot.job());
    }
    return jobs.size() == 3;
}

// How much running adverts and the staff at work add to this effect.
int bonus(Visit& visit, effects::Effect_Type type) {
    return advertised(visit, type) + staffEffect(visit.game.tables, visit.player, type);
}

int withSales(Visit& visit, int price) {
    return effects::raised(price, bonus(visit, effects::SALES), bonus(visit, effects::SALES_PERCENT));
}

const CustomerRow& drawType(World& game, const ChapterRow& chapter) {
    const std::array types = {chapter.customer_type1, chapter.customer_type2, chapter.customer_type3,
                              chapter.customer_type4, chapter.customer_type5};
    const std::array weights = {chapter.weight1, chapter.weight2, chapter.weight3, chapter.weight4, chapter.weight5};
    auto drawn = game.random(1, std::max(std::reduce(weights.begin(), weights.end()), 1));
    std::size_t type = 0;
    while (type + 1 < types.size() && drawn > weights[type]) drawn -= weights[type++];
    return game.tables.st_customer.at(types[type]);
}

wire::CustomerRecord newGuest(World& game, const CustomerRow& type) {
    const auto wish = [&game](int usual, int spread) { return usual + game.random(-spread, spread); };
    wire::CustomerRecord guest;
    guest.set_customer_type(type.customer_type_id);
    guest.set_model_id(drawOne(game, models));
    guest.set_colour(wish(type.color_require, type.color_require_float));
    guest.set_incense(wish(type.smell_require, type.smell_require_float));
    guest.set_flavour(wish(type.taste_require, type.taste_require_float));
    guest.set_quantity(wish(type.quantity_require, type.quantity_require_float));
    guest.set_appearance(wish(type.shape_require, type.shape_require_float));
    guest.set_environment(wish(type.environment_require, type.environment_require_float));
    guest.set_comfort(wish(type.comfort_require, type.comfort_require_float));
    guest.set_patience_time(wish(type.wait_require, type.wait_require_float));
    return guest;
}

// Whether it is time for the next team, change of mood or VIP guest.
bool hasCome(std::int64_t time, std::int64_t now) { return isOver(time, now, vipGap); }

// ---- VIP guests: one more waits every hour, and they come one by one while the player is there ----

save::Vips& waitingVips(Visit& visit) {
    auto& vips = visit.saved<save::Vips>();
    const auto now = visit.game.now();
    if (!vips.counted_at()) vips.set_stock(firstVips);
    if (!vips.counted_at() || vips.counted_at() > now) vips.set_counted_at(now);
    const auto hours = (now - vips.counted_at()) / vipRefill;
    vips.set_stock(int(std::min<std::int64_t>(vips.stock() + hours, mostVips)));
    vips.set_counted_at(vips.counted_at() + hours * vipRefill);
    return vips;
}

// Makes the team's leader a VIP if it is time for one. A VIP leaves the stock only when he pays, so one who found no
// table comes again. The next one comes only if the owner has touched the screen since the last.
void addVip(Visit& visit, wire::SNewCustomer& team) {
    if (visit.player.info().guide() < tutorial::finished) return;
    auto& guests = visit.passing<save::Guests>();
    const auto now = visit.game.now();
    const auto isHere = [](const auto& entry) { return entry.second.is_vip() && !entry.second.paid(); };
    int waiting = waitingVips(visit).stock() - int(std::ranges::count_if(guests.known(), isHere));
    if (!guests.next_vip()) guests.set_next_vip(now + vipGap);
    guests.set_last_vip(std::min(guests.last_vip(), now));
    if (waiting > 0 && hasCome(guests.next_vip(), now) && guests.touched_at() > guests.last_vip()) {
        auto& leader = *team.mutable_customer_datas(0);
        leader.set_is_vip(true);
        leader.set_model_id(drawOne(visit.game, vipModels));
        (*guests.mutable_known())[leader.id()].set_is_vip(true);
        guests.set_last_vip(now);
        guests.set_next_vip(now + vipGap);
        --waiting;
    }
    team.set_vip_customer_inventory(waiting);
}

// The score that the VIP's panel shows. He judges the dish itself, without what the staff's skills add to it.
int verdictOfVip(const Visit& visit, const save::Guest& guest, int score) {
    using namespace effects;
    const auto* dish = findDish(visit.player, guest.menu_id(), guest.gird_id());
    if (!dish) return std::clamp(score, 0, customers::bestScore);
    const std::array own{dish->colour(), dish->incense(), dish->flavour(), dish->quantity()};
    constexpr std::array points{DISH_COLOR, DISH_SMELL, DISH_TASTE, DISH_QUANTITY},
        percent{DISH_COLOR_PERCENT, DISH_SMELL_PERCENT, DISH_TASTE_PERCENT, DISH_QUANTITY_PERCENT};
    const auto added = [&](Effect_Type type) { return staffEffect(visit.game.tables, visit.player, type); };
    for (int i = 0; i < guest.wishes_size(); ++i) {
        const int wish = guest.wishes(i);
        score -= own[i] < wish && wish <= raised(own[i], added(points[i]), added(percent[i]));
    }
    return std::clamp(score, 0, customers::bestScore);
}

// Gives the owner the VIP's gifts. They come on top of the bill, and don't count in the day's accounts. The gold
// depends on what the dish is worth, however high its price is.
void takeVipGifts(Visit& visit, save::Guest& guest, int score) {
    auto& vips = waitingVips(visit);
    vips.set_stock(std::max(vips.stock() - 1, 0));
    wire::CustomerReply& payment = *guest.mutable_payment();
    const int worth = std::min(guest.price(), withSales(visit, worthOf(visit, guest.menu_id(), guest.gird_id())));
    payment.set_vip_gold(std::int64_t{worth} * score * score);
    grant(visit, RW_PROP, PROP_GOLD_ID, int(payment.vip_gold()));
    if (score < customers::bestScore) return;
    *payment.add_rewards() = reward(RW_PROP, PROP_BLUE_DIAMOND_ID, vipCoins);
    if (visit.game.random(1, 100) <= vipGiftPercent) *payment.add_rewards() = drawFromPool(visit, vipGiftPool);
    for (const auto& gift : payment.rewards()) grant(visit, gift);
}

// ---- all guests ----

// How many guests come for a dish at its price, where 1 stands for those who come at the usual price of its grade. A
// higher price loses more by the guests who stay away than it gains from the others. A bargain brings more guests, but
// not enough to make up for the lower price.
double drawnByPrice(const Visit& visit, const wire::MainMenu& entry) {
    const int usual = worthOf(visit, entry.menu_id(), entry.gird_id());
    if (!usual) return 0;
    const double asked = double(entry.sale_gold()) / usual;
    return asked > 1 ? std::pow(asked, -3) : 1 + (1 - asked) / 2;
}

// If the staff has no joy in its work, half of the guests stay away.
double drawnByStaff(const save::Player& player) { return 0.5 + 0.5 * staffJoy(player); }

// How many guests come at the menu's prices: the average over its dishes. Each dish brings its own guests, so a bargain
// doesn't draw guests for an expensive dish.
double drawnByPrices(const Visit& visit) {
    double sum = 0;
    for (const auto& entry : visit.player.menu()) sum += drawnByPrice(visit, entry);
    return sum / std::max(visit.player.menu_size(), 1);
}

// A team shares one purse: either all its members can pay or none.
void sendTeam(Visit& visit, const ChapterRow& chapter) {
    World& game = visit.game;
    auto& guests = visit.passing<save::Guests>();
    const auto sizes = teamSizes(visit, chapter);
    if (visit.player.menu().empty() || !isStaffed(visit.player)) return;

    const int spread = chapter.gold_flaot;
    const int wallet = chapter.gold + game.random(-spread, spread);
    std::vector<wire::MainMenu> dishes;
    for (const auto& dish : visit.player.menu()) {
        if (dish.sale_gold() <= wallet) dishes.push_back(dish);
    }
    if (dishes.empty()) dishes.assign(visit.player.menu().begin(), visit.player.menu().end());

    wire::SNewCustomer team;
    const int group_id = guests.last_id() + 1;
    for (int size = drawOne(game, sizes); size > 0; --size) {
        const auto* wanted = drawByWeight(
            game, dishes, [&](const auto& entry) { return int(std::lround(100 * drawnByPrice(visit, entry))); });
        const auto& dish = wanted ? *wanted : drawOne(game, dishes);
        auto& guest = *team.add_customer_datas() = newGuest(game, drawType(game, chapter));
        guests.set_last_id(guests.last_id() + 1);
        guest.set_id(guests.last_id());
        guest.set_group_id(group_id);
        guest.set_state(customers::arrived);
        guest.set_wallet(wallet);
        guest.set_patience_time(effects::raised(guest.patience_time(), bonus(visit, effects::PATIENCE),
                                                bonus(visit, effects::PATIENCE_PERCENT)));
        guest.set_menu_id(dish.menu_id());
        guest.set_gird_id(dish.gird_id());
        auto& known = (*guests.mutable_known())[guest.id()];
        known.set_arrived(game.now());
        known.set_menu_id(dish.menu_id());
        known.set_gird_id(dish.gird_id());
        known.set_price(std::min(dish.sale_gold(), wallet));
        known.set_is_poor(dish.sale_gold() > wallet);
        for (const int wish : {guest.colour(), guest.incense(), guest.flavour(), guest.quantity()})
            known.add_wishes(wish);
    }
    addVip(visit, team);
    bringStory(visit, *team.mutable_customer_datas(0));
    visit.push(team);
}

int waitingGuests(const save::Guests& guests, std::int64_t now) {
    return int(std::ranges::count_if(guests.known(), [now](const auto& entry) {
        return !entry.second.paid() && entry.second.arrived() + lateGuest > now;
    }));
}

// A guest who can't afford the dish that he came for orders it once its price has come down far enough. If it leaves
// the menu, he orders another one that he can pay. From then on he keeps his dish at that price, like everybody else,
// whatever happens to the menu.
void takeOrders(Visit& visit, const MenuChanged&) {
    std::vector<customers::DishOnMenu> menu;
    for (const auto& dish : visit.player.menu()) menu.push_back({dish.menu_id(), dish.gird_id(), dish.sale_gold()});
    std::ranges::sort(menu, {}, &customers::DishOnMenu::menu_id);
    for (auto& [id, guest] : *visit.passing<save::Guests>().mutable_known()) {
        if (!guest.is_poor()) continue;
        const auto* dish = customers::orderOf(menu, id, {guest.menu_id(), guest.gird_id()}, guest.price());
        if (!dish) continue;
        guest.set_menu_id(dish->menu_id);
        guest.set_gird_id(dish->gird_id);
        guest.set_price(dish->sale_gold);
        guest.set_is_poor(false);
    }
}

// The guest's score, lowered if the staff has little joy in its work. A VIP's score stays as his panel shows it.
int impressionOf(const Visit& visit, const save::Guest& guest, int score) {
    if (guest.is_vip()) return verdictOfVip(visit, guest, score);
    return std::clamp(int(std::lround(score * drawnByStaff(visit.player))), 0, customers::bestScore);
}

// Books what one guest brings in. The whole staff is paid for each guest.
wire::CustomerReply settle(Visit& visit, save::Guest& guest, int score) {
    const auto& restaurant = visit.player.restaurant();
    const int cost = materialCost(visit.game.tables, visit.player, guest.menu_id(), guest.gird_id());
    const int pay = staffPay(visit.player), tips = staffTips(visit.player);
    guest.set_price(withSales(visit, guest.price()));
    auto& finance = visit.saved<save::Finance>();
    if (finance.day() != visit.game.today()) finance.Clear();
    finance.set_day(visit.game.today());
    finance.set_turnover(finance.turnover() + guest.price() + tips);
    finance.set_cost(finance.cost() + cost);
    finance.set_pay(finance.pay() + pay);

    const Experience exp = experienceOfGuest(restaurant);
    auto& payment = *guest.mutable_payment();
    payment.set_gjs(impressionOf(visit, guest, score));
    payment.set_add_gold(guest.price() + tips - cost - pay);
    payment.set_add_player_exp(exp.player);
    payment.set_add_main_scene_exp(exp.restaurant);
    guest.set_paid(true);
    if (guest.is_vip()) takeVipGifts(visit, guest, payment.gjs());
    return payment;
}

// How many good reviews a guest adds to his score: one for each full 100 percent of the chance, and perhaps one more
// for the rest.
int extraReviews(Visit& visit) {
    const int chance = bonus(visit, effects::GOOD_REVIEW_PERCENT), rest = chance % 100;
    return chance / 100 + (rest > 0 && visit.game.random(1, 100) <= rest);
}

// Raises the popularity by the reviews that were just added to the rating. A larger restaurant needs more of them for a
// point.
void gainPopularity(Visit& visit, int reviews) {
    const auto& restaurant = visit.player.restaurant();
    const int needed = reviewsAPoint * restaurant.level();
    const int gain = int(restaurant.gjs() / needed - (restaurant.gjs() - reviews) / needed);
    if (gain == 0) return;
    visit.player.set_popularity(visit.player.popularity() + gain);
    wire::SChnageCustome popularity;
    popularity.set_moods(visit.player.popularity());
    visit.push(popularity);
}

void forgetPaid(save::Guests& guests) {
    auto& known = *guests.mutable_known();
    for (auto guest = known.begin(); guest != known.end();) {
        const bool isLongGone = guest->second.paid() && guest->first <= guests.last_id() - remembered;
        guest = isLongGone ? known.erase(guest) : std::next(guest);
    }
}

// If the client reports a payment again, it gets the same figures as the first time, and no more gold.
wire::SUpdateCustomer updateCustomer(Visit& visit, const wire::CUpdateCustomer& request) {
    auto& known = *visit.passing<save::Guests>().mutable_known();
    visit.placeReply();  // the guest pays before the client hears of the level that his visit brings
    wire::SUpdateCustomer reply;
    std::int64_t gold = 0, exp = 0, scene_exp = 0;
    int score = 0;
    std::vector<happened::DishSold> sold;
    for (const auto& report : request.customer_datas()) {
        auto& result = *reply.add_customer_datas();
        const auto guest = known.find(report.id());
        if (guest == known.end()) {
            result.set_ret(wire::NOT_FIND_NPC_ID);
        } else if (report.state() == customers::gone) {
            if (!guest->second.paid()) known.erase(guest);
        } else if (report.state() != customers::checkedOut || guest->second.is_poor()) {
            result.set_ret(wire::BAD_REQUEST);
        } else if (guest->second.paid()) {
            result = guest->second.payment();
            result.set_ret(wire::NPC_STATE_ERROR);
        } else {
            result = settle(visit, guest->second, report.gjs());
            gold += result.add_gold();
            exp += result.add_player_exp();
            scene_exp += result.add_main_scene_exp();
            score += result.gjs() + extraReviews(visit);
            sold.push_back({guest->second.menu_id(), guest->second.price(), result.add_gold()});
        }
        result.set_id(report.id());
        result.set_group_id(report.group_id());
        result.set_state(report.state());
    }
    if (sold.empty()) return reply;
    forgetPaid(visit.passing<save::Guests>());

    auto& restaurant = *visit.player.mutable_restaurant();
    restaurant.set_sale_food_num(restaurant.sale_food_num() + int(sold.size()));
    restaurant.set_gjs(restaurant.gjs() + score);
    wire::SChangeGjs rating;
    rating.set_gjs(restaurant.gjs());
    visit.push(rating);
    gainPopularity(visit, score);
    grant(visit, RW_PROP, PROP_GOLD_ID, int(gold));
    for (const auto& sale : sold) visit.tell(sale);
    gainExp(visit, exp);
    gainSceneExp(visit, scene_exp);
    return reply;
}

// Estimates the figures of the whole day from those so far. The day's first hours say little about the rest, so until
// six in the morning a quarter of the day counts as over.
wire::SGetFianace getFianace(Visit& visit, const wire::CGetFianace&) {
    wire::SGetFianace reply;
    const auto& finance = visit.saved<save::Finance>();
    if (finance.day() != visit.game.today()) return reply;
    const auto passed = (visit.game.now() + visit.game.settings.zone * secondsAnHour) % secondsADay;
    const auto wholeDay = [share = double(std::max(passed, secondsADay / 4)) / secondsADay](std::int64_t soFar) {
        return std::round(double(soFar) / share);
    };
    reply.set_turnover(wholeDay(finance.turnover()));
    reply.set_cost(wholeDay(finance.cost()));
    reply.set_capacity(wholeDay(finance.pay()));
    reply.set_profit(wholeDay(finance.turnover() - finance.cost() - finance.pay()));
    return reply;
}

int percentDrawnByMenu(const save::Player& player, const ChapterRow& chapter) {
    std::vector<Tastes> menu;
    for (const auto& entry : player.menu()) {
        if (const auto* dish = findDish(player, entry.menu_id(), entry.gird_id()))
            menu.push_back(kitchen::tastesOf(*dish));
    }
    return chapters::percentDrawnBy(menu, chapter);
}

// Adverts, skills, bargains and tastes that the guests like make the next team come sooner. The clock counts whole
// seconds, so the fraction is added to the next wait.
int secondsToNextTeam(Visit& visit, const ChapterRow& chapter, double drawn) {
    const int more = bonus(visit, effects::CUSTOMERS_PERCENT) + percentDrawnByMenu(visit.player, chapter);
    auto& guests = visit.passing<save::Guests>();
    const double exact = guests.seconds_owed() +
                         chapter.customer_time * 100.0 / (100 + more) / visit.game.settings.pace / std::max(drawn, 1.0);
    const int seconds = int(exact);
    guests.set_seconds_owed(exact - seconds);
    return seconds;
}

// Whether the next team comes in. If the restaurant draws fewer guests, some teams stay away, but the time between
// teams stays the same. So a better price works at once.
bool isTempted(save::Guests& guests, double share) {
    const double tempted = guests.tempted() + share;
    guests.set_tempted(tempted < 1 ? tempted : tempted - 1);
    return tempted >= 1;
}

bool isBusy(const save::Guests& guests, std::int64_t now) {
    return guests.open() && (hasCome(guests.next_team(), now) || hasCome(guests.next_mood(), now));
}

// What happens in an open restaurant without a request: guests come, and the staff's loyalty changes.
void runRestaurant(Visit& visit) {
    auto& guests = visit.passing<save::Guests>();
    const auto now = visit.game.now();
    if (hasCome(guests.next_team(), now)) {
        const auto& chapter = visit.game.tables.st_chapter.at(visit.player.restaurant().chapter_id());
        const double drawn = drawnByPrices(visit) * drawnByStaff(visit.player);
        const std::int64_t following = now + secondsToNextTeam(visit, chapter, drawn);
        auto& arrivals = visit.saved<save::Arrivals>();
        const bool comes = hasCome(arrivals.next_team(), now);
        guests.set_next_team(comes ? following : std::min(arrivals.next_team(), following));
        arrivals.set_next_team(guests.next_team());
        const bool alone = now >= guests.touched_at() + awake;
        const double share = std::min(drawn, 1.0) / (alone ? teamsForOne : 1);
        if (comes && isTempted(guests, share) && waitingGuests(guests, now) < maxGuests) sendTeam(visit, chapter);
    }
    if (hasCome(guests.next_mood(), now)) {
        if (guests.next_mood()) changeLoyalty(visit);
        guests.set_next_mood(now + moodTime);
    }
}

const Domain domain("guests", [](Duties& duties) {
    duties.answer(updateCustomer);
    duties.answer(getFianace);
    duties.hear(takeOrders);
    duties.whenDue(isBusy, runRestaurant);
});

}  // namespace

Experience experienceOfGuest(const wire::SGetMainSceneInfo& restaurant) {
    const int level = std::clamp<int>(restaurant.level(), 1, std::size(sceneExpPerGuest));
    return {.player = expPerGuest + expPerGuestAndLevel * level, .restaurant = sceneExpPerGuest[level - 1]};
}

// Forgets all guests, both when the restaurant closes and when it opens. The clocks run on, so that opening again
// brings no guest sooner.
void setOpen(save::Guests& guests, bool business, std::int64_t now) {
    guests.set_open(business);
    guests.clear_known();
    if (business) guests.set_touched_at(now);
    if (guests.next_mood() < now) guests.set_next_mood(0);
}
