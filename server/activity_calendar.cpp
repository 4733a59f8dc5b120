// Each activity in the client's list has a file, which rules/ActivityFile reads for client and server alike. In the
// client, ActivityFiles fetches these files, DyActivity keeps them, and ActivityLayer shows a tab for each activity
// that it understands.
//
// The files in server/activity/ have no dates. Their activities return on a schedule, so that every kind of activity
// runs on any day. The only exception is the recruitment, which makes some pets come more often from Wednesday to
// Sunday.
#include "server/activity_calendar.h"

#include <sys/stat.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "rules/Days.h"

using nlohmann::json;

namespace {

constexpr int numbers = 100;                       // the most schedules, and the most rows in one activity
constexpr int firstRound = 1, lastRound = 99'999;  // round 0 may begin before 1970

}  // namespace

struct ActivityCalendar::Plan {
    json file;
    int number, type;
    std::int64_t first, period;

    Plan(const std::filesystem::path& path, int zone) : file(json::parse(std::ifstream(path))) {
        const json& schedule = file.at("schedule");
        number = schedule.at("number");
        type = schedule.at("type");
        first = schedule.at("firstDay").get<int>() * secondsADay - zone * secondsAnHour;
        period = std::max(1, schedule.at("everyDays").get<int>()) * secondsADay;
        file.erase("schedule");
        // Clients fetch the file again when this time has changed. The inode's change time is new even if an older file
        // was put back.
        struct stat status{};
        stat(path.c_str(), &status);
        file.at("header")["lastChangeTime"] = status.st_ctime;
    }

    int idAt(std::int64_t time) const { return static_cast<int>((time - first) / period) * numbers + number; }
    bool makes(int active_id) const {
        const int round = active_id / numbers;
        return number == active_id % numbers && round >= firstRound && round <= lastRound;
    }

    std::string dated(int active_id) const {
        json round = file;
        const std::int64_t start = first + active_id / numbers * period;
        round.at("header")["startTime"] = start;
        for (json& row : round["body"]["rechargeType"]) {
            for (const char* time : {"goodsEndTime", "starttime"}) {
                if (row.contains(time) && row[time] > 0) row[time] = start + row[time].get<std::int64_t>();
            }
            for (const char* id : {"goodsID", "Id"}) {
                if (row.contains(id)) row[id] = active_id * numbers + row[id].get<int>();
            }
        }
        return round.dump();
    }
    Activity round(int active_id) const { return {active_id, type, ActivityFile::read(dated(active_id), type)}; }
};

ActivityCalendar::ActivityCalendar(const std::filesystem::path& root, int zone) {
    const auto folder = root / "server" / "activity";
    std::error_code error;
    std::vector<std::filesystem::path> files(std::filesystem::directory_iterator(folder, error), {});
    if (error) faults.push_back(folder.string() + ": " + error.message());
    // Sorted without the extension, so that "exchange" comes before its copy "exchange-2", and the copy is the one
    // refused.
    std::ranges::sort(files, {}, [](const std::filesystem::path& file) { return file.stem(); });
    std::map<int, std::string> owners;  // which file has which number
    for (const auto& path : files) {
        if (path.extension() != ".json") continue;
        const std::string name = path.filename();
        try {
            Plan plan(path, zone);
            if (plan.number < 0 || plan.number >= numbers) throw std::runtime_error("its number is not below 100");
            const std::string& owner = owners.emplace(plan.number, name).first->second;
            if (owner != name) throw std::runtime_error("its number is that of " + owner);
            ActivityFile::read(plan.dated(firstRound * numbers + plan.number), plan.type);
            plans.push_back(std::move(plan));
        } catch (const std::exception& error) {
            faults.push_back(name + " is not read: " + error.what());
        }
    }
}

ActivityCalendar::~ActivityCalendar() = default;

std::vector<Activity> ActivityCalendar::runningAt(std::int64_t time) const {
    std::vector<Activity> running;
    for (const Plan& plan : plans) {
        Activity activity = plan.round(plan.idAt(time));
        if (activity.file.runsAt(time)) running.push_back(std::move(activity));
    }
    std::ranges::sort(running, {}, &Activity::id);
    return running;
}

std::optional<Activity> ActivityCalendar::withId(int active_id) const {
    const Plan* plan = planOf(active_id);
    return plan ? std::optional(plan->round(active_id)) : std::nullopt;
}

std::optional<std::string> ActivityCalendar::datedFile(int active_id) const {
    const Plan* plan = planOf(active_id);
    return plan ? std::optional(plan->dated(active_id)) : std::nullopt;
}

const ActivityCalendar::Plan* ActivityCalendar::planOf(int active_id) const {
    const auto plan = std::ranges::find_if(plans, [=](const Plan& one) { return one.makes(active_id); });
    return plan == plans.end() ? nullptr : &*plan;
}

int Activity::round() const { return id / numbers; }
