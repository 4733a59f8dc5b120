#pragma once

#include <dirent.h>

#include <array>
#include <chrono>

#include "server/database.h"

// All that the players have
//
// It lives in memory, where no damage to a file can reach it. The disk has a file with a copy of it and every change
// since, and a twin of that file. So one of the two may be lost or damaged at any time, and the players lose nothing.
//
//   players.save, players-twin.save   these two files
//   *.damaged                         what was left of them when neither was whole
//   players-version-6.db              a copy from before a newer program changed the tables. The older program opens it
//                                     if it is named `players.db` and the two files are gone
class PlayersFile : public Database {
public:
    // Throws if another server has the folder open, or if the players that were stored there are lost or can't be read.
    explicit PlayersFile(const std::filesystem::path& folder);

    // Stores everything that `work` writes, or nothing if it throws or the disk is Unavailable. A killed server loses
    // nothing; a power cut at most the last requests.
    void transaction(const std::function<void()>& work);
    // Makes sure that not even a power cut undoes what the running transaction writes.
    void mustLast() { lasts = true; }
    // To be called once a second: writes both files anew when somebody has touched one, once a day, and when the
    // changes have outgrown the copy.
    void keep();

private:
    using Clock = std::chrono::steady_clock;
    struct Mark {
        std::uintmax_t size;
        std::filesystem::file_time_type changed;
        bool operator==(const Mark&) const = default;
    };
    struct Twin {
        std::filesystem::path file;
        Mark left{};  // as the server has left it

        Mark found() const;
        bool isUntouched() const { return found() == left; }
    };

    void takeUp();
    void append(const std::string& changes);
    void writeAnew();

    const std::filesystem::path folder;
    const std::unique_ptr<DIR, int (*)(DIR*)> lock;
    std::array<Twin, 2> twins;
    std::int64_t number = 1;  // of the last change
    bool lasts = false;
    std::size_t copied = 0;  // bytes
    Clock::time_point copiedAt, nextTry;
};
