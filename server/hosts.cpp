// A restaurant as friends find it: to look at, to sell a dish in, and to bring materials to. Neighbours, the made-up
// players of server/neighbours.h, are such friends too.
#include <algorithm>

#include "engine/Strings.h"
#include "friend.pb.h"
#include "rules/Days.h"
#include "rules/formulas/Friends.h"
#include "rules/formulas/Kitchen.h"
#include "rules/formulas/Recipes.h"
#include "server/adorns.h"
#include "server/boards.h"
#include "server/dates.h"
#include "server/dice.h"
#include "server/friends.h"
#include "server/friends_save.pb.h"
#include "server/mails.h"
#include "server/neighbours.h"
#include "server/recipes.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

constexpr int mostWishes = 5;
constexpr int giftKeeps = secondsADay;
constexpr int thanks = 1;                        // friend points for a material that was wished for
constexpr int mostThanks = friendship::most;     // friend points a day for such materials
constexpr int shoppingTime = secondsAnHour / 4;  // until a neighbour brings what the player wishes for
constexpr int neighbourGifts = 2;                // materials a day that a player gets from neighbours

Visit& hostOf(Visit& visit, int friend_id) {
    if (!isFriend(visit, friend_id)) throw Refused{wire::NOT_FRIENDS};
    return visit.other(friend_id);
}

// Each day, a neighbour wishes for a better kind of a main material in one of his dishes.
void makeUpWish(Visit& neighbour, save::Host& record) {
    const Tables& tables = neighbour.game.tables;
    const auto& menu = neighbour.player.menu();
    if (menu.empty()) return;
    const MenuRow& recipe = tables.st_menu.at(menu[record.day() % menu.size()].menu_id());
    const int group = tables.st_menu_material.at(recipes::mainMaterials(recipe).front().id).group_id;
    record.clear_wishes();
    for (const MaterialRow& row : tables.st_menu_material)
        if (row.group_id == group && row.quality == 2) record.add_wishes(row.config_id);
}

save::Host& recordOf(Visit& host) {
    auto& record = host.saved<save::Host>();
    if (record.day() != host.game.today()) {
        record.set_day(host.game.today());
        record.clear_gifts();
        record.clear_thanks();
        if (isNeighbour(host.transaction, host.player_id)) makeUpWish(host, record);
    }
    if (isOver(record.sale().end_time(), host.game.now(), secondsADay)) record.clear_sale();
    return record;
}

// How many days the player must wait before he can put another dish on sale at a friend's.
int waitForSale(const Visit& visit, const save::Host& seller) {
    constexpr int between = friendship::daysBetweenSales;
    const int today = visit.game.today(), next = seller.sent_dish_on() + between;
    return seller.sent_dish_on() && !isOver(next, today, between) ? next - today : 0;
}

wire::SGetFriendScene getFriendScene(Visit& visit, const wire::CGetFriendScene& request) {
    Visit& host = hostOf(visit, request.friend_id());
    const save::Player& player = host.player;
    wire::SGetFriendScene reply;
    reply.set_chapter_id(player.restaurant().chapter_id());
    reply.set_scene_level(player.restaurant().level());
    reply.set_moods(player.popularity());
    reply.set_custmer_time(visit.game.tables.st_chapter.at(reply.chapter_id()).customer_time);
    reply.set_dan_rank(gradeOf(visit.transaction, host.player_id));
    for (const auto& adorn : player.adorns()) {
        if (adorn.state() != PLACED) continue;
        auto& shown = *reply.add_friend_adorns();
        shown.set_id(adorn.id());
        shown.set_config_id(adorn.config_id());
        shown.set_level(adorn.level());
        shown.set_m(adorn.m());
        shown.set_n(adorn.n());
        shown.set_direction(adorn.direction());
    }
    for (const auto& slot : player.staff()) {
        auto& shown = *reply.add_friend_team();
        shown.set_pet_id(slot.pet_id());
        shown.set_gird_id(slot.gird_id());
        shown.set_job(slot.job());
    }
    for (const auto& dish : player.menu()) reply.add_menus(dish.menu_id());
    const auto& record = recordOf(host);
    *reply.mutable_need_materials() = record.wishes();
    if (record.has_sale()) *reply.mutable_food_sale() = record.sale();
    reply.set_sale_wait(waitForSale(visit, recordOf(visit)));
    return reply;
}

// ---- a dish on sale ----

// A single sale earns as much as a good day in the player's own restaurant, so it is possible only every few days.
wire::SAddFoodSale addFoodSale(Visit& visit, const wire::CAddFoodSale& request) {
    Visit& host = hostOf(visit, request.friend_id());
    auto& recipe = ownRecipe(visit.player, request.menu_id());
    const wire::FoodData* dish = findDish(visit.player, request.menu_id(), request.gird_id());
    if (!dish) throw Refused{wire::NOT_OWNED};
    if (recipe.consignor()) throw Refused{wire::ALREADY_DONE};
    if (recordOf(host).has_sale()) throw Refused{wire::HOST_IS_SELLING};
    save::Host& seller = recordOf(visit);
    static_assert(wire::SALE_TOMORROW + friendship::daysBetweenSales - 1 == wire::SALE_IN_THREE_DAYS);
    if (const int wait = waitForSale(visit, seller)) throw Refused{wire::error_message(wire::SALE_TOMORROW + wait - 1)};

    const MenuRow& row = visit.game.tables.st_menu.at(request.menu_id());
    const int grade = recipes::gradeOf(row, dish->score());
    const std::int64_t end = visit.game.now() + friendship::hoursOnSale(grade) * secondsAnHour;
    for (const auto& material : dish->materials())
        if (!kitchen::lasts(materialTimeLeft(visit, material.material_id()), end - visit.game.now()))
            throw Refused{wire::MATERIAL_NOT_ENOUGH};

    recipe.set_consignor(true);
    seller.set_sent_dish_on(visit.game.today());
    auto& sale = *recordOf(host).mutable_sale();
    sale.set_player_id(visit.player_id);
    sale.set_name(visit.player.info().name());
    sale.set_icon(visit.player.info().icon_id());
    sale.set_menu_id(row.menu_id);
    sale.set_score(dish->score());
    sale.set_end_time(static_cast<int>(end));

    save::SaleIsOver over;
    over.set_menu_id(row.menu_id);
    over.set_host(host.player.info().name());
    over.set_gold(static_cast<int>(recipes::incomeAtFriends(recipes::priceOf(row, grade), grade)));
    over.set_host_id(host.player_id);
    over.set_chips(recipes::chipsAtFriends(grade));
    visit.tellAt(end, over);

    wire::SAddFoodSale reply;
    reply.set_menu_id(row.menu_id);
    reply.set_end_time(end);
    return reply;
}

// Pays the player for the dish that he had on sale at a friend's, even if the two are no longer friends. The friend's
// popularity at the end of the sale is added to the gold, as the screen shows it rise until then.
void payOut(Visit& visit, const save::SaleIsOver& over) {
    const MenuRow& row = visit.game.tables.st_menu.at(over.menu_id());
    auto& recipe = ownRecipe(visit.player, over.menu_id());
    recipe.set_consignor(false);
    wire::SChangeMenuLevel change;
    *change.mutable_menu_datas() = recipe;
    visit.push(change);
    const int bonus = over.host_id() ? visit.other(over.host_id()).player.popularity() : 0;
    sendMail(visit,
             {"맡긴 요리가 다 팔렸어요",
              engine::formatText(visit.game.say("%s, 한 접시도 남기지 않고 다 팔았어요.\n번 돈과 비법 쪽지를 보내요. "
                                                "맡긴 날부터 3일 뒤에 또 맡겨요."),
                                 row.menu_name),
              {reward(RW_PROP, PROP_GOLD_ID, over.gold() + bonus), reward(RW_PROP, row.menu_chip_id, over.chips())},
              over.host()});
}

// ---- materials ----

// Refuses materials of the first quality, as everybody has those.
const MaterialRow& betterMaterial(const Visit& visit, int material_id) {
    const MaterialRow* row = visit.game.tables.st_menu_material.find(material_id);
    if (!row || row->quality <= 1) throw Refused{wire::NOT_FOUND};
    return *row;
}

// Removes the material from the host's wishes. Returns false if it wasn't among them.
bool dropWish(save::Host& record, int material_id) {
    const auto wish = std::ranges::find(record.wishes(), material_id);
    if (wish == record.wishes().end()) return false;
    record.mutable_wishes()->erase(wish);
    return true;
}

void awaitNeighbour(Visit& visit, save::Host& record, int seconds) {
    if (record.awaits_neighbour()) return;
    record.set_awaits_neighbour(true);
    visit.tellAt(visit.game.now() + seconds, save::NeighbourSeesWish());
}

wire::SAddNeedMaterial addWish(Visit& visit, const wire::CAddNeedMaterial& request) {
    auto& record = recordOf(visit);
    dropWish(record, request.material_id());
    record.add_wishes(betterMaterial(visit, request.material_id()).config_id);
    if (record.wishes_size() > mostWishes) dropWish(record, record.wishes(0));
    awaitNeighbour(visit, record, shoppingTime);
    return {};
}

void deliverGift(Visit& host, Visit& giver, const MaterialRow& row) {
    auto& gift = *recordOf(host).add_gifts();
    gift.set_giver(giver.player_id);
    gift.set_material_id(row.config_id);
    Letter letter{"재료 선물이 왔어요",
                  engine::formatText(host.game.say("%s 보내요. 받은 날부터 하루 동안 마음껏 쓰세요."), row.name),
                  {reward(RW_MATERIALS, row.config_id, giftKeeps)},
                  giver.player.info().name()};
    // If the host has the material for ever, the letter comes without it. Otherwise the mail would pay him its price,
    // though the gift costs the giver nothing.
    if (materialTimeLeft(host, row.config_id) == kitchen::forEver) letter.rewards.clear();
    sendMail(host, letter);
}

// Each neighbour brings at most one material a day. Wishes that are left over wait until the next day.
void grantWishesAsNeighbours(Visit& visit, const save::NeighbourSeesWish&) {
    auto& record = recordOf(visit);
    record.set_awaits_neighbour(false);
    std::vector<int> free;
    int brought = 0;
    for (const int id : neighbours(visit.transaction)) {
        const bool gave = std::ranges::count(record.gifts(), id, &save::Host::Gift::giver) > 0;
        brought += gave;
        if (!gave && isFriend(visit, id)) free.push_back(id);
    }
    for (; !record.wishes().empty() && !free.empty() && brought < neighbourGifts; ++brought) {
        const int giver = drawOne(visit.game, free), material_id = record.wishes(0);
        deliverGift(visit, visit.other(giver), betterMaterial(visit, material_id));
        dropWish(record, material_id);
        std::erase(free, giver);
    }
    if (!record.wishes().empty()) awaitNeighbour(visit, record, secondsADay);
}

// The giver must have the material for ever, and keeps it. The friend can use it for a day. The giver can bring the
// same friend each material only once a day.
wire::SGiveMaterial giveMaterial(Visit& visit, const wire::CGiveMaterial& request) {
    Visit& host = hostOf(visit, request.friend_id());
    const MaterialRow& row = betterMaterial(visit, request.material_id());
    if (materialTimeLeft(visit, row.config_id) != kitchen::forEver) throw Refused{wire::NOT_OWNED};
    auto& record = recordOf(host);
    for (const auto& gift : record.gifts())
        if (gift.giver() == visit.player_id && gift.material_id() == row.config_id) throw Refused{wire::MATERIAL_GIVEN};
    deliverGift(host, visit, row);
    auto& own = recordOf(visit);
    if (dropWish(record, row.config_id) && own.thanks() < mostThanks) {
        own.set_thanks(own.thanks() + 1);
        sendMail(visit, {"재료 고마워요!",
                         engine::formatText(visit.game.say("%s, 꼭 필요했는데 잘 쓸게요."), row.name),
                         {reward(RW_PROP, PROP_FRIEND_POINT, thanks)},
                         host.player.info().name()});
    }
    return {};
}

const Domain domain("hosts", [](Duties& duties) {
    duties.answer(getFriendScene);
    duties.answer(addFoodSale);
    duties.hear(payOut);
    duties.answer(addWish);
    duties.answer(giveMaterial);
    duties.hear(grantWishesAsNeighbours);
});

}  // namespace
