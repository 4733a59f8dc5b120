#pragma once

#include <dirent.h>

#include <array>
#include <chrono>

#include "server/database.h"

// All that the players have
//
// It lives in memory, where nothing that becomes of a file can reach it. The disk has a copy of it and every change
// since, in one file, and that file twice. So one of the two may be lost or damaged at any time, and nobody notices.
//
//   players.save, players-twin.save   the two
//   *.damaged                         what was left of them where neither was whole
//   players-version-6.db              as it was before a newer program changed its form: the older one opens it again
//                                     as `players.db`, where there are no others
class PlayersFile : public Database {
public:
    // Throws when another server has the folder open, and when what somebody has played there is lost or can't be read.
    explicit PlayersFile(const std::filesystem::path& folder);

    // Everything that `work` writes is on the disk, or nothing when it throws or the disk is Unavailable. A killed
    // server loses nothing; a power cut at most the last requests.
    void transaction(const std::function<void()>& work);
    // Not even a power cut takes what the running transaction writes.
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
