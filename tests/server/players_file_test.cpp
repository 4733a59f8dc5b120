// What becomes of the players when something happens to the files that hold them.
#include "server/players_file.h"

#include <gmock/gmock.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <thread>

#include "EarlierProgram.h"
#include "FullDisk.h"
#include "Played.h"
#include "app/DataCenter/PetData.h"
#include "engine/TemporaryFolder.h"
#include "server/LocalServer.h"
#include "server/players.h"
#include "server/world.h"

using namespace testing;
namespace fs = std::filesystem;

namespace {

int readsLeft = -1;  // reads until the disk fails; -1 = it doesn't fail

}  // namespace

extern "C" ssize_t read(int file, void* bytes, std::size_t size) {
    if (readsLeft == 0) {
        errno = EIO;
        return -1;
    }
    if (readsLeft > 0) --readsLeft;
    return syscall(SYS_read, file, bytes, size);
}

namespace {

std::string contentOf(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator(stream), {}};
}

void writeOver(const fs::path& file, std::uintmax_t from, std::uintmax_t size) {
    std::fstream(file, std::ios::in | std::ios::out | std::ios::binary).seekp(std::int64_t(from))
        << std::string(size, '\xff');
}

// Every row of every table.
std::vector<std::string> rowsOf(Database& database) {
    const auto textOf = [](const Database::Row& row) { return std::get<std::string>(row[0]); };
    std::vector<std::string> rows;
    for (const auto& table : database.run("SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT GLOB "
                                          "'sqlite_*' ORDER BY name")) {
        const auto columns = database.run(
            "SELECT group_concat('quote(' || name || ')', ' || '','' || ') FROM pragma_table_info(?)", table);
        for (const auto& row : database.run("SELECT " + textOf(columns[0]) + " FROM " + textOf(table) + " ORDER BY 1"))
            rows.push_back(textOf(table) + ": " + textOf(row));
    }
    return rows;
}

struct PlayersFileTest : Test {
    PlayersFileTest() {
        start();
        players->transaction([this] {
            id = Players(*players).create("보리");
            Players(*players).open({1, 1, "guest-1", "device"}, id);
        });
        earn();
    }
    void start() {
        players.reset();
        players.emplace(folder.path);
    }
    // Gives the player another coin, and changes other rows as the game does.
    void earn() {
        players->transaction([this] {
            save::Player player = Players(*players).load(id);
            player.mutable_info()->set_gold(player.info().gold() + 1);
            Players(*players).store(player);
            players->run("INSERT OR REPLACE INTO records VALUES (?, 'note', randomblob(3000))", {id});
            players->run("INSERT INTO calendar VALUES (NULL, 1, 1, ?, 'kind', x'', 0)", {id});
            players->run("DELETE FROM calendar WHERE id % 3 = 0");
        });
    }
    void bringBack(const engine::TemporaryFolder& kept) const {
        fs::copy(kept.path, folder.path, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    }
    std::int64_t gold() { return Players(*players).load(id).info().gold(); }

    const engine::TemporaryFolder folder;
    const fs::path file = folder.path + "players.save", twin = folder.path + "players-twin.save";
    std::optional<PlayersFile> players;
    int id = 0;
};

TEST_F(PlayersFileTest, WhateverBecomesOfAnyOneFileEverybodyHasAllThatHeHad) {
    const engine::TemporaryFolder before;
    for (const fs::path& one : {file, twin}) fs::copy(one, before.path);
    const struct {
        const char* what;
        std::function<void(const fs::path&)> happens;
    } accidents[] = {
        {"removed", [](const fs::path& one) { fs::remove(one); }},
        {"emptied", [](const fs::path& one) { fs::resize_file(one, 0); }},
        {"halved", [](const fs::path& one) { fs::resize_file(one, fs::file_size(one) / 2); }},
        {"without its last byte", [](const fs::path& one) { fs::resize_file(one, fs::file_size(one) - 1); }},
        {"a byte written over", [](const fs::path& one) { writeOver(one, fs::file_size(one) / 2, 1); }},
        {"a page of the copy written over", [](const fs::path& one) { writeOver(one, 4096, 4096); }},
        {"a page of the changes written over",
         [](const fs::path& one) { writeOver(one, fs::file_size(one) - 9999, 4096); }},
        {"all written over", [](const fs::path& one) { writeOver(one, 0, fs::file_size(one)); }},
        {"longer", [](const fs::path& one) { writeOver(one, fs::file_size(one), 100); }},
        {"an older one",
         [&](const fs::path& one) {
             fs::copy_file(before.path / one.filename(), one, fs::copy_options::overwrite_existing);
         }},
    };
    for (const fs::path& one : {file, twin}) {
        for (const auto& [what, happens] : accidents) {
            SCOPED_TRACE(one.filename().string() + " " + what);
            for (int change = 0; change < 5; ++change) earn();
            auto rows = rowsOf(*players);
            const engine::TemporaryFolder killed;
            fs::copy(folder.path, killed.path);
            happens(killed.path / one.filename());
            PlayersFile afterAKill(killed.path);
            EXPECT_EQ(rowsOf(afterAKill), rows);

            players.reset();
            happens(one);
            start();
            EXPECT_EQ(rowsOf(*players), rows) << "after its end";

            happens(one);
            if (exists(one)) fs::last_write_time(one, fs::last_write_time(one) + std::chrono::seconds(1));
            players->keep();
            earn();
            rows = rowsOf(*players);
            players.reset();
            fs::remove(one == file ? twin : file);
            start();
            EXPECT_EQ(rowsOf(*players), rows) << "while it runs, and then the other one";
        }
    }
}

// Both files end in a change that a power cut has torn, or are damaged.
TEST_F(PlayersFileTest, WhereNeitherIsWholeAllCountsAsFarAsOneOfThemIs) {
    for (int change = 0; change < 5; ++change) earn();
    const auto whole = fs::file_size(file);
    earn();
    const auto size = fs::file_size(file);
    const engine::TemporaryFolder kept;
    fs::copy(folder.path, kept.path);
    const struct {
        const char* what;
        std::function<void()> happens;
        int lost;  // how many changes are lost
    } accidents[] = {
        {"torn at once", [&] { fs::resize_file(file, whole + 1), fs::resize_file(twin, whole); }, 1},
        {"torn in its bytes", [&] { fs::resize_file(file, size - 1), fs::resize_file(twin, size - 100); }, 1},
        {"never written",
         [&] {
             for (const fs::path& one : {file, twin}) fs::resize_file(one, whole), fs::resize_file(one, size);
         },
         1},
        {"damaged", [&] { writeOver(file, whole - 100, 1), writeOver(twin, whole - 5000, 1); }, 2},
        {"one lost, one damaged", [&] { fs::remove(file), writeOver(twin, whole - 100, 1); }, 2},
    };
    const auto all = gold();
    for (const auto& [what, happens, lost] : accidents) {
        SCOPED_TRACE(what);
        players.reset();
        bringBack(kept);
        happens();
        const std::string left = contentOf(twin);
        for (int start = 0; start < 2; ++start) {
            this->start();
            EXPECT_EQ(gold(), all - lost + start);
            earn();
        }
        if (lost > 1) {
            EXPECT_EQ(contentOf(twin.string() + ".damaged"), left) << "for whoever can save more";
        }
    }
}

TEST_F(PlayersFileTest, NobodyBeginsAnewWhereSomebodyHasPlayed) {
    players.reset();
    for (const fs::path& one : {file, twin}) writeOver(one, 0, 100);
    const std::string found = contentOf(file);
    for (int start = 0; start < 2; ++start) {
        EXPECT_THAT([this] { this->start(); }, ThrowsMessage<std::runtime_error>(HasSubstr("Bring back")));
        EXPECT_EQ(contentOf(file), found);
        EXPECT_EQ(contentOf(twin), found);
    }

    LocalServer usual;
    usual.kill();
    LocalServer withGivenPorts({"--port", std::to_string(usual.port), "--http-port", std::to_string(usual.http_port)});
    withGivenPorts.kill();
    for (LocalServer* server : {&usual, &withGivenPorts}) {
        for (const fs::path& one : {file, twin}) EXPECT_TRUE(fs::remove(server->data / one.filename()));
        EXPECT_ANY_THROW(server->start());
        EXPECT_FALSE(exists(server->data / file.filename()));
    }
}

// When a read fails, the server must not take the file for shorter than it is.
TEST_F(PlayersFileTest, ADiskThatFailsDuringTheStartLosesNothing) {
    for (int change = 0; change < 5; ++change) earn();
    const auto had = gold();
    players.reset();
    const std::string whole = contentOf(file);
    int refusals = 0;
    for (bool hasStarted = false; !hasStarted;) {
        readsLeft = refusals;
        try {
            start();
            hasStarted = true;
        } catch (const Database::Unavailable&) {
            ++refusals;
        }
        readsLeft = -1;
        ASSERT_TRUE(hasStarted ? gold() == had : contentOf(file) == whole) << "from read " << refusals << " on";
    }
    EXPECT_GT(refusals, 3) << "behind the copy, too";
}

// The first read finds the file whole, and all later ones find it damaged.
TEST_F(PlayersFileTest, AReadThatFailsWhileTheServerStartsEmptiesNothing) {
    const auto had = gold();
    players.reset();
    const std::string whole = contentOf(file);
    const fs::path damaged = folder.path + "damaged";
    fs::rename(file, damaged);
    writeOver(damaged, 4096, 4096);
    fs::remove(twin);
    ASSERT_EQ(mkfifo(file.c_str(), 0600), 0);
    std::jthread disk([&] {
        std::ofstream reader(file, std::ios::binary);  // waits until somebody reads from the pipe
        fs::rename(damaged, file);
        reader << whole;
    });
    start();
    EXPECT_EQ(gold(), had);
}

TEST_F(PlayersFileTest, WhatSomebodyAddsWhileTheServerWritesIsNotTakenForItsOwn) {
    const auto had = gold();
    std::jthread somebody([this, size = fs::file_size(file)] {
        while (fs::file_size(file) == size) continue;
        std::ofstream(file, std::ios::app) << 'x';
    });
    players->transaction([this] {
        players->run("INSERT INTO records VALUES (?, 'long', randomblob(4000000))", {id});
        players->mustLast();
    });
    somebody.join();
    earn();
    players.reset();
    fs::remove(twin);
    start();
    EXPECT_EQ(gold(), had + 1);
}

TEST_F(PlayersFileTest, ATableWhoseRowsWouldNotBeKeptIsRefused) {
    keepAsBefore(folder.path, *players, {"CREATE TABLE notes (text TEXT)"});
    EXPECT_THAT([this] { start(); }, ThrowsMessage<std::logic_error>(HasSubstr("notes")));
}

// This happens where root has once started the server by hand, or has copied the files into the folder.
TEST_F(PlayersFileTest, FilesThatBelongToAnotherUserAreNotCalledLost) {
    players.reset();
    fs::permissions(folder.path, fs::perms::all);
    for (const fs::path& one : {file, twin}) fs::permissions(one, fs::perms::none);
    const bool isRoot = getuid() == 0;  // root may read them all the same
    if (isRoot) ASSERT_EQ(seteuid(65534), 0);
    EXPECT_THAT([this] { start(); }, ThrowsMessage<Database::Unavailable>(HasSubstr("owner")));
    if (isRoot) ASSERT_EQ(seteuid(0), 0);
}

TEST_F(PlayersFileTest, AFullDiskRefusesWhatItCantKeepAndNothingElse) {
    const auto had = gold();
    const auto startAnew = [this] { start(); };
    {
        const FullDisk full(fs::file_size(file) + 1000);  // the beginning of a change still fits
        EXPECT_THROW(earn(), Database::Unavailable);
        fs::remove(file);
        const FullDisk fuller;
        EXPECT_THROW(earn(), Database::Unavailable);
        EXPECT_EQ(gold(), had);
    }
    earn();
    start();
    EXPECT_EQ(gold(), had + 1);
    {
        const FullDisk full;
        EXPECT_THROW(startAnew(), Database::Unavailable);
    }
    start();
    EXPECT_EQ(gold(), had + 1);
}

TEST_F(PlayersFileTest, OneServerHasTheFolderAndWritesOnlyWhatItKeeps) {
    EXPECT_THAT([this] { PlayersFile(folder.path); }, ThrowsMessage<std::runtime_error>(HasSubstr("in use")));
    EXPECT_THROW(players->run("DELETE FROM players"), std::logic_error);
    for (int change = 0; change < 12; ++change)
        players->transaction([this] { players->run("UPDATE players SET record = randomblob(1000000)"); });
    EXPECT_LT(fs::file_size(file), 10'000'000u) << "the changes have outgrown the copy";
}

// Also takes over what was still in SQLite's write-ahead log when the earlier program was killed.
TEST_F(PlayersFileTest, TakesOverWhatEarlierProgramsHaveLeft) {
    const fs::path earlier = folder.path + "players.db", copy = folder.path + "players-yesterday.db";
    const auto had = gold();
    const std::vector<const char*> form = {"CREATE TABLE copied (day INTEGER NOT NULL)", "PRAGMA user_version = 6"};
    for (const bool isDamaged : {false, true}) {
        keepAsBefore(folder.path, *players, form);
        players.reset();
        fs::rename(earlier, copy);
        fs::copy(copy, earlier);
        sqlite3* running = nullptr;
        sqlite3_open(earlier.c_str(), &running);
        sqlite3_exec(running, "PRAGMA journal_mode = WAL; UPDATE players SET name = '나비'", nullptr, nullptr, nullptr);
        const engine::TemporaryFolder killed;
        fs::copy(folder.path, killed.path);
        sqlite3_close(running);
        bringBack(killed);
        if (isDamaged) writeOver(earlier, 0, 5000);

        for (int start = 0; start < 2; ++start) {
            this->start();
            EXPECT_EQ(Players(*players).load(id).info().name(), isDamaged ? "보리" : "나비");
            EXPECT_EQ(gold(), had);
        }
        EXPECT_FALSE(exists(earlier) || exists(copy)) << "or they could come back one day";
        EXPECT_EQ(Database(folder.path + "players-version-6.db").run("SELECT 1 FROM copied, players").size(), 0u);
        players->transaction([this] { players->run("UPDATE players SET name = '보리'"); });
    }
}

// The disk fills up while the client asks for all that the player has.
TEST_F(Played, NobodySeesAnEmptyRestaurantWhileNothingCanBeStored) {
    const auto pets = PetData->getOwnData(PetDataModule::OWN_HAVE).size();
    std::optional<FullDisk> full;
    bool wasFull = false;
    network.refuses = [&] {
        if (network.requests.back().number != wire::game_cmd::CGetAllPets || std::exchange(wasFull, true)) return false;
        full.emplace(20'000);  // stops only the server: the client's files are smaller
        return false;
    };
    endClient();
    startClient();
    tapAt(middleOf(waitFor("Image_start")));
    ASSERT_TRUE(playUntil([&] { return wasFull; }));
    pass(5);
    full.reset();
    waitFor("MainScene");
    settle();
    EXPECT_EQ(PetData->getOwnData(PetDataModule::OWN_HAVE).size(), pets);
}

}  // namespace
