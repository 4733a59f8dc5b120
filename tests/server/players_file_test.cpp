// What becomes of the players when something happens to the file that holds them.
#include "server/players_file.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <fstream>

#include "Played.h"
#include "app/DataCenter/PetData.h"
#include "engine/TemporaryFolder.h"
#include "server/players.h"
#include "server/world.h"

namespace fs = std::filesystem;

namespace {

constexpr int today = 20'000, before = 1, now = 2;  // what the player has in the copy, and in his file

std::string contentOf(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator(stream), {}};
}

// Nothing more can be written, as on a full disk.
struct FullDisk {
    FullDisk() {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &usual);
        const rlimit none{0, usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &usual); }
    rlimit usual{};
};

struct PlayersFileTest : testing::Test {
    PlayersFileTest() {
        PlayersFile players(file);
        id = Players(players).create("보리");
        Players(players).open({1, 1, "guest-1", "device"}, id);
        earn(players, before);
        players.keepCopy(today);
        earn(players, now);
    }
    void earn(PlayersFile& players, int gold) const {
        save::Player player = Players(players).load(id);
        player.mutable_info()->set_gold(gold);
        Players(players).store(player);
    }
    // As a server does it that starts on this day. Nothing when it does not start.
    std::optional<std::int64_t> startAndLook(int day) const try {
        PlayersFile players(file);
        players.mend();
        const bool isAnybodyThere = players.keepCopy(day);
        return isAnybodyThere ? Players(players).load(id).info().gold() : 0;
    } catch (const std::runtime_error&) {
        return {};
    }

    const engine::TemporaryFolder folder;
    const fs::path file = folder.path + "players.db", copy = folder.path + "players-yesterday.db";
    int id = 0;
};

// Every state of the file with every state of its copy. The first start finds the disk full, and what one before it has
// left that was killed.
TEST_F(PlayersFileTest, TheBestThatIsLeftComesBackOrNothingIsTouched) {
    enum Left { all, none, something };
    const struct {
        const char* what;
        Left left;
        std::function<void(const fs::path&)> happens;
    } states[] = {
        {"whole", all, [](const fs::path&) {}},
        {"of an older program", all,
         [](const fs::path& file) {
             Database older(file);
             older.run("DROP TABLE copied");
             older.run("PRAGMA user_version = 5");
         }},
        {"lost", none, [](const fs::path& file) { fs::remove(file); }},
        {"damaged at its head", something,
         [](const fs::path& file) { std::fstream(file, std::ios::in | std::ios::out) << "no database at all"; }},
        {"of a newer program", something, [](const fs::path& file) { Database(file).run("PRAGMA user_version = 99"); }},
    };
    const engine::TemporaryFolder kept;
    for (const fs::path& one : {file, copy}) fs::copy(one, kept.path + one.filename().string());
    for (const auto& ofFile : states) {
        for (const auto& ofCopy : states) {
            SCOPED_TRACE(std::string(ofFile.what) + ", its copy " + ofCopy.what);
            fs::remove_all(folder.path);
            fs::copy(kept.path, folder.path);
            ofFile.happens(file);
            ofCopy.happens(copy);
            std::ofstream(file.string() + ".new") << "left by a start that was killed";
            const std::string found = contentOf(file), foundCopy = contentOf(copy);
            {
                const FullDisk full;
                startAndLook(today);
            }

            const bool isNewer = ofFile.what == std::string("of a newer program");
            const int best = ofFile.left == all ? now : ofCopy.left == all && !isNewer ? before : 0;
            const bool mayBeginAnew = ofFile.left == none && ofCopy.left == none;
            for (const int day : {today, today + 1}) {
                const auto gold = startAndLook(day);
                EXPECT_EQ(gold.has_value(), best || mayBeginAnew);
                EXPECT_EQ(gold.value_or(0), best);
                if (best) {
                    EXPECT_EQ(Database(copy).run("SELECT 1 FROM accounts").size(), 1u);
                }
            }
            if (best || mayBeginAnew) continue;
            EXPECT_TRUE(contentOf(file) == found || contentOf(file) == foundCopy);
            EXPECT_EQ(contentOf(copy), foundCopy);
        }
    }
}

// Behind the first page, which says how the tables are made.
TEST_F(PlayersFileTest, WhereverSomethingWritesOverTheFileNobodyIsLost) {
    const std::string whole = contentOf(file);
    for (std::size_t place = 4096; place < whole.size(); place += 23) {
        if (whole[place] == 0) continue;
        SCOPED_TRACE(place);
        std::ofstream(file, std::ios::binary) << std::string(whole).replace(place, 3, "\xff\xff\xff");
        const auto gold = startAndLook(today);
        EXPECT_TRUE(gold == now || gold == before);
    }
}

// Only an index is damaged, which is made anew. While that can't be, nobody goes back to the copy.
TEST_F(PlayersFileTest, ADamagedIndexWaitsForWhoeverWritesToTheFile) {
    {
        Database other(file);
        other.run("PRAGMA writable_schema = ON");
        other.run("UPDATE sqlite_master SET sql = replace(sql, '(run_at)', '(due)') WHERE name = 'calendar_by_time'");
        other.run("INSERT INTO calendar VALUES (NULL, 1, 2, 0, 'kind', x'', 3)");
        other.run("BEGIN IMMEDIATE");
        EXPECT_FALSE(startAndLook(today));
    }
    EXPECT_EQ(startAndLook(today), now);
}

// Deleted by hand, while the server runs or once it has been killed.
TEST_F(PlayersFileTest, WithoutAPartOfItTheFileIsNeverOlderThanItsCopy) {
    const auto startAfterAKill = [&](std::vector<const char*> parts) {
        const engine::TemporaryFolder killed;
        for (const char* part : parts) fs::copy(file.string() + part, killed.path + "players.db" + part);
        fs::copy(copy, killed.path + "players-yesterday.db");
        PlayersFile players(killed.path + "players.db");
        players.keepCopy(today + 2);
        return Players(players).load(id).info().gold();
    };
    PlayersFile players(file);
    earn(players, 3);
    players.keepCopy(today + 1);
    earn(players, 4);
    EXPECT_EQ(startAfterAKill({""}), 3);
    for (const std::vector<const char*>& lost : {std::vector{"-wal"}, {"-shm"}, {"-wal", "-shm"}, {""}}) {
        SCOPED_TRACE(lost.front());
        for (const char* part : lost) fs::remove(file.string() + part);
        players.rewriteIfDeleted();
        earn(players, 5);
        EXPECT_EQ(startAfterAKill({"", "-wal"}), 5);
        earn(players, 4);
    }
}

TEST_F(PlayersFileTest, WhatHadToGiveWayStaysButNeverFillsTheDisk) {
    const auto damage = [](int number) { return "damaged for the " + std::to_string(number) + ". time"; };
    for (int start = 1; start <= 8; ++start) {
        std::fstream(file, std::ios::in | std::ios::out) << damage(start);
        EXPECT_EQ(startAndLook(today), before);
    }
    const std::string aside = file.string() + ".damaged";
    EXPECT_TRUE(contentOf(aside).starts_with(damage(1)));
    EXPECT_TRUE(contentOf(aside + "-2").starts_with(damage(2)));
    EXPECT_TRUE(contentOf(aside + "-5").starts_with(damage(8)));
    EXPECT_FALSE(fs::exists(aside + "-6"));
}

// The disk fills up while the client asks for all that the player has.
TEST_F(Played, NobodySeesAnEmptyRestaurantWhileNothingCanBeStored) {
    const auto pets = PetData->getOwnData(PetDataModule::OWN_HAVE).size();
    bool isFull = false;
    network.refuses = [&] {
        if (network.requests.back().number != wire::game_cmd::CGetAllPets || std::exchange(isFull, true)) return false;
        server.world().database.run("PRAGMA query_only = ON");
        return false;
    };
    endClient();
    startClient();
    tapAt(middleOf(waitFor("Image_start")));
    ASSERT_TRUE(playUntil([&] { return isFull; }));
    pass(5);
    server.world().database.run("PRAGMA query_only = OFF");
    waitFor("MainScene");
    settle();
    EXPECT_EQ(PetData->getOwnData(PetDataModule::OWN_HAVE).size(), pets);
}

}  // namespace
