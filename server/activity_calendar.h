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

    int round() const;  // counted from the schedule's first day
};

// The activities of the files in server/activity/. The files have no dates. Each activity repeats by its "schedule",
// every `everyDays` days from day `firstDay` of 1970 (day 0 was a Thursday), and lasts for the `duration` in its
// header. Times in a file count from the start of the round. An activity's id is the number of its round times 100,
// plus the schedule's `number`, which no other file may have. So the id alone says which file is meant and when it
// runs. Goods and exchanges get ids for each round in the same way.
//
// The files are read once, like the tables: restart the server after editing them. A broken file is left out and
// reported in `faults`.
class ActivityCalendar {
public:
    // `root` is the project's folder. `zone` is the time zone in which days begin, in hours ahead of UTC.
    ActivityCalendar(const std::filesystem::path& root, int zone);
    ~ActivityCalendar();

    std::vector<Activity> runningAt(std::int64_t time) const;
    // The activity with this id, even if it has ended. Nothing if the id belongs to no file.
    std::optional<Activity> withId(int active_id) const;
    // The content of "ClientActivity<id>.json", which the client fetches. Nothing if the id belongs to no file.
    std::optional<std::string> datedFile(int active_id) const;

    std::vector<std::string> faults;

private:
    struct Plan;
    const Plan* planOf(int active_id) const;

    std::vector<Plan> plans;
};
