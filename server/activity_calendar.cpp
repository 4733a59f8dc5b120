// Each listed activity has a file that rules/ActivityFile reads for client and server alike; ActivityFiles fetches and
// DyActivity keeps them, ActivityLayer shows a tab for each that it understands. The files in server/activity/ are
// undated, each coming back by its schedule, so that every kind runs on any day, but for the recruitment, whose pets
// come more often from Wednesday to Sunday. Who edits one raises its lastChangeTime. The public beta's rebate goes to
// whom beta_payments.json in the data folder lists, as {"<player id>": amount}.
#include "server/activity_calendar.h"

#include <algorithm>
#include <fstream>
#include <map>
#include <mutex>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "rules/Days.h"
#include "server/report.h"

using nlohmann::json;

namespace {

constexpr int numbers = 100;                       // of schedules, and of the rows of one activity
constexpr int firstRound = 1, lastRound = 99'999;  // round 0 may begin before 1970

struct Plan {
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
};

// As they were last read well: an activity goes on while its file is being edited or can't be opened.
using Plans = std::map<std::filesystem::path, Plan>;

void read(Plans& plans, const std::filesystem::path& folder, int zone) {
    std::error_code error;
    std::vector<std::filesystem::path> files(std::filesystem::directory_iterator(folder, error), {});
    if (error) return report(folder.string() + ": " + error.message());
    // "exchange-2" is the copy, and comes after "exchange".
    std::ranges::sort(files, {}, [](const std::filesystem::path& file) { return file.stem(); });
    std::erase_if(plans, [](const auto& plan) {
        std::error_code unknown;
        return !std::filesystem::exists(plan.first, unknown) && !unknown;
    });
    std::map<int, std::string> owners;  // of the numbers
    for (const auto& path : files) {
        if (path.extension() != ".json") continue;
        const std::string name = path.filename();
        try {
            Plan plan(path, zone);
            if (plan.number < 0 || plan.number >= numbers) throw std::runtime_error("its number is not below 100");
            const std::string& owner = owners.emplace(plan.number, name).first->second;
            if (owner != name) throw std::runtime_error("its number is that of " + owner);
            ActivityFile::read(plan.dated(firstRound * numbers + plan.number), plan.type);
            plans.insert_or_assign(path, std::move(plan));
        } catch (const std::exception& error) {
            report(name + " is not read: " + error.what());
        }
    }
}

// The game and its HTTP services ask, each on threads of its own.
template <class Use>
void forEachPlan(const std::filesystem::path& root, int zone, Use use) {
    const auto folder = root / "server" / "activity";
    static std::mutex mutex;
    static std::map<std::pair<std::filesystem::path, int>, Plans> known;
    const std::lock_guard lock(mutex);
    Plans& plans = known[{folder, zone}];
    read(plans, folder, zone);
    for (const auto& [file, plan] : plans) use(plan);
}

}  // namespace

int Activity::round() const { return id / numbers; }

std::vector<Activity> activity_calendar::runningAt(const std::filesystem::path& root, int zone, std::int64_t time) {
    std::vector<Activity> running;
    forEachPlan(root, zone, [&](const Plan& plan) {
        const int id = plan.idAt(time);
        ActivityFile file = ActivityFile::read(plan.dated(id), plan.type);
        if (file.runsAt(time)) running.push_back({id, plan.type, std::move(file)});
    });
    std::ranges::sort(running, {}, &Activity::id);
    return running;
}

std::optional<Activity> activity_calendar::withId(const std::filesystem::path& root, int zone, int active_id) {
    std::optional<Activity> found;
    forEachPlan(root, zone, [&](const Plan& plan) {
        if (plan.makes(active_id)) found = {active_id, plan.type, ActivityFile::read(plan.dated(active_id), plan.type)};
    });
    return found;
}

std::optional<std::string> activity_calendar::datedFile(const std::filesystem::path& root, int zone, int active_id) {
    std::optional<std::string> text;
    forEachPlan(root, zone, [&](const Plan& plan) {
        if (plan.makes(active_id)) text = plan.dated(active_id);
    });
    return text;
}
