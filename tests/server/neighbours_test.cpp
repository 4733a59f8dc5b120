// The made-up neighbours, judged by the client and by the rules that hold for everyone.
#include "server/neighbours.h"

#include "Played.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "rules/formulas/Decorations.h"
#include "server/staff.h"
#include "server/world.h"

using namespace testing;

namespace {

struct Neighbours : Played {
    std::vector<int> ask() {
        std::vector<int> ids;
        server.world().happen([&](Transaction& transaction) { ids = neighbours(transaction); });
        return ids;
    }
};

TEST_F(Neighbours, MoveInOnceAndEachRestaurantCanOpen) {
    const auto ids = ask();
    ASSERT_THAT(ids, SizeIs(12));
    EXPECT_EQ(ask(), ids);

    for (const int id : ids) {
        const save::Player neighbour = server.record(id);
        SCOPED_TRACE(neighbour.info().name());
        editRecord([&](save::Player& player) {
            const auto info = player.info();
            player = neighbour;
            *player.mutable_info() = info;
        });
        const auto room = CTAdornData->GetAdornCheckData();
        ASSERT_TRUE(room) << room.fault->text;
        EXPECT_EQ(std::ranges::count(neighbour.staff(), CHEF, &save::StaffSlot::job), std::ssize(room.stoves));
        std::set<int> seats;
        for (const auto& table : room.tables) seats.insert(table->size_type);
        const auto& chapter = server.world().tables.st_chapter.at(neighbour.restaurant().chapter_id());
        for (int team = chapter.customer_num_min; team <= chapter.customer_num_max; ++team) {
            EXPECT_THAT(seats, Contains(decorations::seatsForTeam(team)));
        }
        EXPECT_THAT(neighbour.staff(), AllOf(SizeIs(Ge(4)), Each(Property(&save::StaffSlot::pet_id, Ne(0)))));
        EXPECT_THAT(neighbour.menu(), SizeIs(Ge(4)));
    }
}

}  // namespace
