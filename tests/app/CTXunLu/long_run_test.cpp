// Hours of business with the real server, in rooms furnished by chance, while the player does what he can to disturb
// it.
#include <set>

#include "Played.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/CTXunLu/CTSearchPath.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/StaffEvents.h"
#include "app/models/AdornSaving.h"
#include "app/net/NetEngine.h"
#include "engine/Random.h"
#include "menu.pb.h"
#include "pet.pb.h"
#include "server/guests_save.pb.h"
#include "server/visit.h"

using engine::randomBetween;

namespace {

constexpr int pets[] = {6001, 6005, 6007};  // manager, chef, waiter

int draw(int lowest, int highest) { return static_cast<int>(randomBetween(lowest, highest)); }

// Furnishes the room by chance. Every piece has a free cell all around it, so that the restaurant can open.
void furnishByChance(save::Player& player) {
    const int room = draw(13, 16);
    player.clear_adorns();
    const auto put = [&player](int config_id, int m, int n, int direction) {
        auto& adorn = *player.add_adorns();
        adorn.set_id(player.adorns_size());
        adorn.set_config_id(config_id);
        adorn.set_level(1);
        adorn.set_state(1);
        adorn.set_m(m);
        adorn.set_n(n);
        adorn.set_direction(direction);
    };
    put(1010801, room + 1, room - 3, 4);
    for (int cell = 0; cell < room * room; ++cell) put(1010101, cell / room + 1, cell % room + 1, 1);

    struct Piece {
        int config_id, m, n, directions;
    };
    std::set<TilePoint> taken;
    for (const Piece& piece : std::initializer_list<Piece>{{1010301, 2, 2, 4},
                                                           {1010401, 1, 3, 2},
                                                           {1010202, 1, 4, 2},
                                                           {1010203, 2, 4, 2},
                                                           {1010204, 4, 4, 2},
                                                           {1010402, 2, 3, 2},
                                                           {1010201, 1, 2, 4},
                                                           {1010201, 1, 2, 4},
                                                           {1010703, 1, 1, 1},
                                                           {1010703, 1, 1, 1}}) {
        for (int attempt = 0; attempt < 200; ++attempt) {
            const int direction = draw(1, piece.directions);
            const TilePoint size = direction % 2 ? TilePoint{piece.m, piece.n} : TilePoint{piece.n, piece.m};
            const TilePoint first{draw(2, room - size.m), draw(2, room - size.n)}, end = first + size;
            const auto isNear = [&](TilePoint cell) {
                return cell.m >= first.m - 1 && cell.m <= end.m && cell.n >= first.n - 1 && cell.n <= end.n;
            };
            if (std::ranges::any_of(taken, isNear)) continue;
            for (int cell = 0; cell < size.m * size.n; ++cell)
                taken.insert(first + TilePoint{cell / size.n, cell % size.n});
            put(piece.config_id, first.m, first.n, direction);
            break;
        }
    }
    auto& restaurant = *player.mutable_restaurant();
    restaurant.set_width(room + 2);
    restaurant.set_height(room + 2);
    restaurant.set_level(15);  // it grows no more
    restaurant.set_chapter_id(9);
}

void prepare(save::Player& player, int seed) {
    engine::seedRandom(seed);
    furnishByChance(player);
    for (int slot = 0; slot < 3; ++slot) player.mutable_staff(slot)->set_pet_id(pets[slot]);
    for (const auto& [menu_id, price] : {std::pair(20002, 50), {20005, 120}}) {
        auto& dish = *player.add_menu();
        dish.set_menu_id(menu_id);
        dish.set_gird_id(1);
        dish.set_sale_gold(price);
    }
}

struct LongRun : Played, testing::WithParamInterface<int> {
    LongRun() : Played({.player = [](save::Player& player) { prepare(player, GetParam()); }}) {
        longFrame = 0.5;
        window.on(QvEvent::updatePetManageScrollView, [this] { noteSales(); });
    }

    // ---- what the player does ----
    static CTPropNode& anyFurniture() {
        const auto& all = CTTileData->Prop_info;
        return static_cast<CTPropNode&>(*all[draw(0, int(all.size()) - 1)]->node);
    }
    static void shove(CTPropNode& piece, TilePoint way) {
        piece.MoveTouchEvent({way, {}});
        piece.EndTouchEvent();
    }
    // Moves a piece away for a while, perhaps into everybody's way.
    void moveAndPutBack() {
        CTPropNode& piece = anyFurniture();
        const TilePoint home = piece.Origin_Point;
        shove(piece, {draw(-9, 9), draw(-9, 9)});
        watch(draw(5, 40));
        shove(piece, home - piece.Origin_Point);
    }
    void rearrangeAndCancel() {
        for (int change = 0; change < 4; ++change) {
            shove(anyFurniture(), {draw(-5, 5), draw(-5, 5)});
            anyFurniture().changeMyFix();
            if (change == 2) anyFurniture().removeProp();
            watch(draw(1, 10));
        }
        CTAdornData->CancelPreviewData();
    }
    // Moves a piece for good, to the first place found where the restaurant still works.
    void moveAndSave() {
        CTPropNode& piece = anyFurniture();
        const TilePoint home = piece.Origin_Point;
        for (int attempt = 0; attempt < 20; ++attempt) {
            shove(piece, {draw(-6, 6), draw(-6, 6)});
            if (const auto changes = piece.outMapState ? std::nullopt : CTAdornData->SavePreviewData()) {
                AdornSaving->send(*changes);
                settle();
                const auto stored = record().adorns(piece.only_id - 1);
                EXPECT_TRUE((TilePoint{stored.m(), stored.n()}) == piece.Origin_Point);
                saves += piece.Origin_Point != home;
                return;
            }
            shove(piece, home - piece.Origin_Point);
        }
    }
    // Sends a request about the staff over a slow connection and, if possible, at the very moment of a payment.
    void tellAboutStaff(const google::protobuf::Message& request) {
        const auto isAtDesk = [](const auto& entry) { return entry.second.anyIs(Customer::paying, Customer::paying); };
        std::ignore = playUntil([&] { return std::ranges::any_of(CTSearchCenter->teams(), isAtDesk); }, 15);
        network.holdsReplies = true;
        NetEngine->sendMessage(request);
        watch(3);
        network.holdsReplies = false;
        settle();
    }
    // Changes a price between the announcement of a party and its first step.
    void changeAPrice() {
        std::ignore = playUntil([] { return !GuestData->GukeTeamMsg.empty(); }, 30);
        wire::CSetMainMenuSale request;
        *request.mutable_main_menu() = record().menu(draw(0, 1));
        request.mutable_main_menu()->set_sale_gold(draw(30, 60));
        NetEngine->sendMessage(request);
        settle();
    }
    void replaceOneOfTheStaff() {
        wire::CSetPet place;
        place.set_gird_id(draw(1, 3));
        tellAboutStaff(place);
        watch(draw(0, 30));
        place.set_pet_id(pets[place.gird_id() - 1]);
        tellAboutStaff(place);
        wire::CSetPetCapacity pay;
        pay.set_pet_id(place.pet_id());
        pay.set_capacity(draw(5, 60));
        tellAboutStaff(pay);
    }
    void loseTheConnection() {
        network.holdsReplies = true;
        watch(draw(1, 6));
        draw(0, 1) ? server.restart() : cutConnection();
        network.holdsReplies = false;
        settle();
    }

    // ---- what must hold ----
    void watch(int seconds) {
        for (int second = 0; second < seconds; ++second) {
            pass(1);
            for (const TableSlot& table : CTSearchPath->tables()) {
                const auto team = CTSearchCenter->teams().find(table.index);
                const bool isNeeded =
                    team != CTSearchCenter->teams().end() && team->second.anyIs(Customer::street, Customer::finished);
                ASSERT_TRUE(table.index == 0 || isNeeded) << "a table is held for " << table.index;
            }
        }
    }
    // Copies the new sales, as the client's list holds only the last forty.
    void noteSales() {
        for (const SoldDish& sale : GuestData->BuysMenuCellData) {
            if (!sales.emplace(sale.id, sale).second) break;
        }
    }
    std::int64_t sum(std::int64_t SoldDish::* column) const {
        std::int64_t all = 0;
        for (const auto& [id, sale] : sales) all += sale.*column;
        return all;
    }

    Listening window;
    std::map<int, SoldDish> sales;
    int saves = 0;
};

TEST_P(LongRun, NobodyGetsStuckAndTheAccountsAgree) {
    ASSERT_TRUE(playUntil([] { return RoleData->player_info.business; }));
    const auto end = server.now() + 40 * minute;
    while (server.now() < end && !HasFatalFailure()) {
        watch(draw(10, 60));
        const int whim = draw(1, 12);
        if (whim <= 2) {
            moveAndPutBack();
        } else if (whim <= 5) {
            moveAndSave();
        } else if (whim <= 7) {
            replaceOneOfTheStaff();
        } else if (whim <= 9) {
            changeAPrice();
        } else if (whim <= 11) {
            loseTheConnection();
        } else if (server.now() < end - 15 * minute) {  // reopening would hide guests who are stuck
            rearrangeAndCancel();
        }
    }

    server.edit(playerId(), [](save::Player& player) { player.clear_menu(); });  // no more guests are sent
    ASSERT_TRUE(
        playUntil([] { return GuestData->GukeTeamMsg.empty() && CTSearchCenter->teams().empty(); }, 10 * minute));
    settle();
    watch(10);
    EXPECT_FALSE(CTSearchPath->checkSonForSound());
    EXPECT_TRUE(GuestData->GukeTalkData.empty() && GuestData->BuysMenuData.empty());
    ASSERT_EQ(CTSearchPath->staffFigures().size(), 3u);
    for (const CTPersonNode* figure : CTSearchPath->staffFigures())
        EXPECT_THAT(figure->actName(), testing::StartsWith("stand"));

    EXPECT_GT(saves, 0);
    EXPECT_GT(sales.size(), 40u);
    server.happen(playerId(), [this](Visit& visit) {
        const auto& accounts = visit.saved<save::Finance>();
        EXPECT_EQ(sum(&SoldDish::sale_gold), accounts.turnover());
        EXPECT_EQ(sum(&SoldDish::cb_gold), accounts.cost());
        EXPECT_EQ(sum(&SoldDish::all_people_Money), accounts.pay());
        EXPECT_EQ(sum(&SoldDish::add_gold), accounts.turnover() - accounts.cost() - accounts.pay());
    });
    EXPECT_EQ(RoleData->player_info.gold, record().info().gold());
}

// The check of an arrangement takes no account of the guests.
TEST_P(LongRun, WhoIsWalledInWhileHeEatsGetsHomeAllTheSame) {
    const Customer* eating = nullptr;
    const auto somebodyEats = [&] {
        const auto guests = CTSearchCenter->everybody();
        const auto found = std::ranges::find(guests, Customer::eating, &Customer::stage);
        eating = found == guests.end() ? nullptr : *found;
        return eating != nullptr;
    };
    ASSERT_TRUE(playUntil(somebodyEats, 5 * minute));
    const int id = eating->id();
    const TilePoint place = eating->walker->Pos;
    for (const TilePoint beside : {TilePoint{0, 0}, {1, 0}, {0, 1}, {-1, 0}, {0, -1}})
        CTTileData->cell(place + beside)->index = 1;
    EXPECT_TRUE(playUntil([id] { return !CTSearchCenter->findGuest(id); }, 5 * minute));
}

// The server forgets its guests whenever the doors close or open.
TEST_P(LongRun, WhoSetOutBeforeTheDoorsOpenedAnewIsNotExpected) {
    ASSERT_TRUE(playUntil([] { return RoleData->player_info.business; }));
    const auto sentGuests = [this] {
        int last = 0;
        server.happen(playerId(), [&last](Visit& visit) { last = visit.passing<save::Guests>().last_id(); });
        return last;
    };
    network.holdsReplies = true;
    const int before = sentGuests();
    ASSERT_TRUE(playUntil([&] { return sentGuests() > before; }, 5 * minute));
    CTSearchCenter->CloseSearchPath();
    CTSearchCenter->OpenSearchPath();
    network.holdsReplies = false;
    settle();
    EXPECT_TRUE(GuestData->GukeTeamMsg.empty() && CTSearchCenter->teams().empty());
}

INSTANTIATE_TEST_SUITE_P(Rooms, LongRun, testing::Range(1, 4));

}  // namespace
