#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "rules/ActivityFile.h"

// One round of an activity.
struct Activity {
    int id = 0, type = 0;
    ActivityFile file;

    int round() const;  // of all that there have been
};

// The files of server/activity/ are activities without a date. Each comes back by its "schedule": every `everyDays`
// days from day `firstDay` of 1970 (0 was a Thursday), for the `duration` of its header. Times in them count from the
// start of the round. An activity's id is its round times 100 plus the schedule's `number`, which no other file has, so
// the id alone says which file is meant and when it runs; goods and exchanges get ids of their round likewise.
//
// They are read once, like the tables: whoever edits them restarts the server. A file that is broken is left out, with
// a line in `faults`.
class ActivityCalendar {
public:
    // Days begin at midnight of the `zone`, in hours ahead of UTC; `root` is the project's folder.
    ActivityCalendar(const std::filesystem::path& root, int zone);
    ~ActivityCalendar();

    std::vector<Activity> runningAt(std::int64_t time) const;
    // The activity with this id, also when it is over; nothing for an id that no file makes.
    std::optional<Activity> withId(int active_id) const;
    // "ClientActivity<id>.json" as the client fetches it; nothing for an id that no file makes.
    std::optional<std::string> datedFile(int active_id) const;

    std::vector<std::string> faults;

private:
    struct Plan;
    const Plan* planOf(int active_id) const;

    std::vector<Plan> plans;
};
