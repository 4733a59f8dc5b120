// What the server promises to every domain: transactions over several players, and scheduled times that come once.
#include "server/world.h"

#include <gmock/gmock.h>

#include "EarlierProgram.h"
#include "FullDisk.h"
#include "engine/TemporaryFolder.h"
#include "server/activities.h"
#include "server/activity_progress.h"
#include "server/guests_save.pb.h"
#include "server/mails.h"
#include "server/mails_save.pb.h"
#include "server/neighbours.h"
#include "server/props.h"
#include "server/sign_save.pb.h"

using namespace testing;

namespace {

constexpr std::int64_t day = 86400;
constexpr std::int64_t mondayNoon = 1'699'844'400;  // on the players' clock

// A domain that only writes down what happens, in a record of GiftCodes that all players share. Nothing else writes
// there, as the game itself keeps gift codes for each player.
void note(Transaction& transaction, const std::string& line) { transaction.shared<save::GiftCodes>().add_used(line); }
std::string hoursIn(std::int64_t time) { return std::to_string((time - mondayNoon) / 3600); }
void evening(Transaction& transaction, std::int64_t due) { note(transaction, "evening " + hoursIn(due)); }
void wednesday(Transaction& transaction, std::int64_t due) { note(transaction, "wednesday " + hoursIn(due)); }
void ring(Visit& visit, const save::Finance& alarm) {
    give(visit, PROP_ZELK_COIN_ID, alarm.turnover());
    note(visit.transaction, "alarm");
}

const Domain diary("diary", [](Duties& duties) {
    duties.at(Schedule::daily(21), "diary.evening", evening);
    duties.at(Schedule::weekly(Schedule::WEDNESDAY, 4), "diary.wednesday", wednesday);
    duties.hear(ring);
});

struct Listener : Peer {
    void send(const net::Frame& frame) override {
        heard.push_back(wire::game_cmd::Id_Name(wire::game_cmd::Id(frame.number)));
    }
    void close() override {}
    std::vector<std::string> heard;
};

class WorldTest : public Test {
protected:
    WorldTest() { restart(); }
    ~WorldTest() override { world.reset(); }

    void restart() {
        world.emplace(World::Settings{folder.path, PROJECT_ROOT, [this] { return now; }});
    }
    void send(Peer& peer, const google::protobuf::Message& request) {
        world->receive(peer, {std::uint16_t(wire::numberOf(*request.GetDescriptor())), 0, request.SerializeAsString()});
    }
    int join(Listener& peer, const std::string& name) {
        send(peer, wire::CLogin());
        wire::CCreatePlayer creation;
        creation.set_name(name);
        send(peer, creation);
        EXPECT_THAT(peer.heard, ElementsAre("SLogin", "SLogin"));
        peer.heard.clear();
        return peer.player_id;
    }
    std::vector<std::string> written() {
        const auto lines = world->players.saved<save::GiftCodes>(Players::everybody);
        return {lines.used().begin(), lines.used().end()};
    }

    const engine::TemporaryFolder folder;
    std::int64_t now = mondayNoon;
    std::optional<World> world;
    Listener first, second;
};

TEST_F(WorldTest, ChangesSeveralPlayersWholeOrNotAtAll) {
    const int giver = join(first, "보리"), receiver = join(second, "나비");
    const auto present = [&](int price) {
        return world->happen(giver, [&](Visit& visit) {
            sendMail(visit.other(receiver), {"선물", "받아요"});
            give(visit.other(receiver), PROP_BLUE_DIAMOND_ID, price);
            note(visit.transaction, "given");
            visit.passing<save::Finance>().set_pay(visit.passing<save::Finance>().pay() + 1);
            EXPECT_THAT(second.heard, IsEmpty());
            pay(visit, PROP_BLUE_DIAMOND_ID, price);
        });
    };
    EXPECT_FALSE(present(189));
    EXPECT_THAT(first.heard, IsEmpty());
    EXPECT_TRUE(present(88));
    EXPECT_THAT(first.heard, ElementsAre("SPropChange"));
    EXPECT_THAT(second.heard, ElementsAre("SNewMail", "SPropChange"));
    world->happen(giver, [](Visit& visit) { EXPECT_EQ(visit.passing<save::Finance>().pay(), 1); });

    restart();
    EXPECT_EQ(world->players.load(giver).info().blue_diamond(), 100);
    EXPECT_EQ(world->players.load(receiver).info().blue_diamond(), 276);
    EXPECT_EQ(world->players.saved<save::Mailbox>(receiver).mails_size(), 3);
    EXPECT_THAT(written(), ElementsAre("given"));
}

TEST_F(WorldTest, MakesUpOnceAndInOrderForTimesAtWhichItWasOff) {
    const int player = join(first, "보리");
    save::Finance alarm;
    alarm.set_turnover(7);
    world->happen(player, [&](Visit& visit) { visit.tellAt(now + day, alarm); });
    world->tick();
    EXPECT_THAT(written(), IsEmpty());

    now += 3 * day;
    for (int start = 0; start < 2; ++start) {
        restart();
        world->tick();
        EXPECT_THAT(written(), ElementsAre("evening 9", "alarm", "evening 33", "wednesday 40", "evening 57"));
        EXPECT_EQ(world->players.load(player).info().zelk_coin(), 7);
    }
}

// The clock is set right once while the server runs, and once before its next start.
TEST_F(WorldTest, AClockThatStoodAheadKeepsNobodyWaiting) {
    const int player = join(first, "보리");
    save::Finance alarm;
    alarm.set_turnover(7);
    for (const bool runsOn : {true, false}) {
        now += 40 * day;
        world->tick();
        world->happen(player, [&](Visit& visit) { visit.tellAt(now + 3600, alarm); });
        const auto inForty = world->players.load(player).day();

        now -= 40 * day;
        const auto before = written().size();
        if (!runsOn) restart();
        world->tick();
        EXPECT_THAT(written(), SizeIs(before + 1)) << "the alarm";
        if (runsOn) {
            EXPECT_EQ(world->players.load(player).day(), inForty - 40);
        }
        now += day;
        world->tick();
        EXPECT_THAT(written().at(before + 1), StartsWith("evening"));
    }
}

// Once there is room again, everything goes on by itself.
TEST_F(WorldTest, AFullDiskIsToldOfOnceAndMadeUpFor) {
    const int player = join(first, "보리");
    save::Finance alarm;
    alarm.set_turnover(7);
    world->happen(player, [&](Visit& visit) { visit.tellAt(now + 3600, alarm); });

    std::ostringstream log;
    const auto usual = std::cerr.rdbuf(log.rdbuf());
    std::cerr.setstate(std::ios::badbit);  // the log was on the full disk as well
    auto full = std::make_optional<FullDisk>();
    for (int minute = 0; minute < 24 * 60; ++minute) {
        now += 60;
        world->tick();
        send(first, wire::CHeartBeat());
    }
    std::cerr.rdbuf(usual);
    EXPECT_THAT(log.str(), AllOf(StartsWith(folder.path), EndsWith("\n")));
    EXPECT_EQ(std::ranges::count(log.str(), '\n'), 1) << log.str();
    EXPECT_THAT(written(), IsEmpty());

    full.reset();
    now += 3600;
    for (int second = 0; second < 2; ++second) world->tick();
    EXPECT_THAT(written(), ElementsAre("alarm", "evening 9"));
    EXPECT_EQ(world->players.load(player).day(), world->today());
}

TEST_F(WorldTest, AfterAnOlderFileHasComeBackNobodyIsTakenForAnotherDevice) {
    wire::CReconnect request;
    request.set_player_id(join(first, "보리"));
    request.set_session("of a login that the file doesn't know");
    now += 3600;
    restart();
    send(second, request);
    EXPECT_THAT(second.heard, ElementsAre("SReconnect"));
}

// Files as earlier programs have left them. Some of those programs knew no version yet.
TEST_F(WorldTest, OlderFilesOpenAndStayBesideTheNewForm) {
    const int player = join(first, "보리");
    const auto account = [&] {
        return std::get<std::string>(world->database.run("SELECT user_id || player_id || way FROM accounts").at(0)[0]);
    };
    const std::string before = account();
    const struct {
        int version;
        std::vector<const char*> changes;  // turn the form in the row above, or today's, into this one
    } forms[] = {
        {6, {"CREATE TABLE copied (day INTEGER NOT NULL)", "PRAGMA user_version = 6"}},
        {5, {"DROP TABLE copied", "PRAGMA user_version = 20450"}},
        {4, {"ALTER TABLE calendar DROP COLUMN noted", "PRAGMA user_version = 0"}},
        {4, {"ALTER TABLE sessions DROP COLUMN tables"}},  // brought so far by a program that then failed to start
        {3,
         {"CREATE TABLE tokens (platform INTEGER, user_id TEXT, digest BLOB NOT NULL, PRIMARY KEY (platform, user_id))",
          "INSERT INTO tokens SELECT platform, user_id, x'01' FROM accounts UNION VALUES (1, 'leads nowhere', x'01')",
          "DROP TABLE proofs", "ALTER TABLE accounts DROP COLUMN way"}},
        {3, {"ALTER TABLE sessions ADD COLUMN tables TEXT"}},
        {2, {"DROP TABLE tokens", "DROP TABLE sessions", "DROP TABLE unacknowledged"}},
        {1, {"DROP TABLE records", "DROP TABLE calendar"}},
    };
    for (std::size_t count = 1; count <= std::size(forms); ++count) {
        const int version = forms[count - 1].version;
        SCOPED_TRACE(version);
        std::vector<const char*> changes;
        for (std::size_t form = 0; form < count; ++form)
            changes.insert(changes.end(), forms[form].changes.begin(), forms[form].changes.end());
        keepAsBefore(folder.path, world->database, changes);
        restart();
        EXPECT_EQ(world->players.load(player).info().name(), "보리");
        EXPECT_EQ(account(), before);
        EXPECT_EQ(world->database.run("SELECT 1 FROM proofs").size(), version == 3 ? 1u : 0u);
        EXPECT_TRUE(exists(std::filesystem::path(folder.path + "players-version-" + std::to_string(version) + ".db")));
    }
    keepAsBefore(folder.path, world->database, {"PRAGMA user_version = 99"});
    EXPECT_THAT([this] { restart(); }, ThrowsMessage<std::runtime_error>(HasSubstr("newer server")));
}

TEST_F(WorldTest, WhatANewerProgramHasAddedOutlivesADayWithAnOlderOne) {
    constexpr int newField = 9999;
    const int player = join(first, "보리");
    const auto unknownIn = [](google::protobuf::Message& record) {
        return record.GetReflection()->MutableUnknownFields(&record);
    };
    world->happen(player, [&](Visit& visit) {
        unknownIn(visit.player)->AddVarint(newField, 1);
        unknownIn(visit.saved<save::Finance>())->AddVarint(newField, 1);
    });
    restart();
    world->happen(player, [](Visit& visit) {
        give(visit, PROP_GOLD_ID, 1);
        visit.saved<save::Finance>().set_pay(7);
    });
    restart();
    world->happen(player, [&](Visit& visit) {
        EXPECT_EQ(unknownIn(visit.player)->field_count(), 1);
        EXPECT_EQ(unknownIn(visit.saved<save::Finance>())->field_count(), 1);
    });
}

TEST(Duties, AMessageThatHasNoNumberIsNamedAtTheStart) {
    Duties duties;
    void (*const read)(Visit&, const wire::MailInfo&) = [](Visit&, const wire::MailInfo&) {};
    EXPECT_THAT([&] { duties.answer(read); }, ThrowsMessage<std::logic_error>(HasSubstr("MailInfo has no number")));
}

TEST(ActivityCalendar, ACopyThatKeepsTheNumberOfAnActivityDoesNotRun) {
    const engine::TemporaryFolder project;
    const std::filesystem::path folder = std::filesystem::path(project.path) / "server/activity";
    std::filesystem::create_directories(folder);
    for (const char* name : {"exchange.json", "exchange-2.json"}) {
        std::filesystem::copy(PROJECT_ROOT "/server/activity/exchange.json", folder / name);
        EXPECT_EQ(ActivityCalendar(project.path, 9).runningAt(mondayNoon).size(), 1u);
    }
}

TEST_F(WorldTest, WhatIsReachedInAnActivityOutlivesItsFile) {
    const engine::TemporaryFolder project;
    const std::filesystem::path root = project.path, activities = root / "server/activity";
    std::filesystem::create_directories(root / "server");
    std::filesystem::create_directory_symlink(PROJECT_ROOT "/res", root / "res");
    std::filesystem::copy(PROJECT_ROOT "/server/activity", activities);
    const auto start = [&] {
        world.reset();
        world.emplace(World::Settings{folder.path, root, [this] { return now; }});
    };
    const auto progress = [&](int player) { return world->players.saved<save::Activities>(player).running_size(); };

    start();
    const int player = join(first, "보리");
    world->happen(player, [&](Visit& visit) { progressOf(visit, runningActivities(visit).front().id).set_total(7); });
    const int reached = progress(player);
    ASSERT_GT(reached, 0);
    for (const auto& entry : std::filesystem::directory_iterator(activities)) std::ofstream(entry.path()) << "{";
    start();
    world->happen(player, [](Visit& visit) {
        visit.tell(happened::LoggedIn{});
        EXPECT_THAT(runningActivities(visit), IsEmpty());
    });
    EXPECT_EQ(progress(player), reached);
    now += 400 * day;
    world->happen(player, [](Visit& visit) { visit.tell(happened::LoggedIn{}); });
    EXPECT_EQ(progress(player), 0);
}

TEST_F(WorldTest, NeighboursLeaveAPlayerItsName) {
    const int player = join(first, "콩콩분식");
    EXPECT_TRUE(world->happen([&](Transaction& transaction) {
        const int namesake = neighbours(transaction).front();
        EXPECT_EQ(world->players.load(namesake).info().name(), "콩콩분식2");
        EXPECT_TRUE(isNeighbour(transaction, namesake));
        EXPECT_FALSE(isNeighbour(transaction, player));
    }));
}

}  // namespace
