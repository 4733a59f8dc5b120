#include "server/calendar.h"

#include <algorithm>

#include "rules/Days.h"
#include "server/dates.h"
#include "server/report.h"
#include "server/world.h"

namespace {

constexpr int retryAfter = 60;        // seconds
constexpr int mostMissed = 400;       // how many missed runs of a routine are made up for
constexpr int harmlessSetback = 600;  // seconds that the clock may be set back without anything happening twice

std::int64_t nextTime(const Schedule& schedule, int zone, std::int64_t after) {
    const auto shift = schedule.offset - zone * secondsAnHour;
    return ((after - shift) / schedule.period + 1) * schedule.period + shift;
}

// Routines that come with a new day or every hour run a little early, like the new day itself (World::today). The
// others run exactly on time, as players count on the last second before the league closes.
std::int64_t runAt(const Schedule& schedule, std::int64_t due) {
    return schedule.offset % secondsADay == 0 ? due - World::early : due;
}

}  // namespace

struct Calendar::Entry {
    std::int64_t id, due;
    int player_id;     // 0 for a routine
    std::string kind;  // the routine's name, or the type of the event
    std::string event;
};

Calendar::Calendar(World& game) : game(game) {
    game.database.transaction([&] {
        for (const auto& routine : game.duties.routines) {
            const auto due = nextTime(routine.schedule, game.settings.zone, game.now() + World::early);
            game.database.run(
                "INSERT INTO calendar SELECT NULL, ?1, ?2, 0, ?3, x'', 0 "
                "WHERE NOT EXISTS (SELECT 1 FROM calendar WHERE player_id = 0 AND kind = ?3)",
                {runAt(routine.schedule, due), due, routine.name});
        }
        bringForward(game.now());
    });
}

void Calendar::note(std::int64_t time, int player_id, const google::protobuf::Message& event) {
    game.database.run("INSERT INTO calendar VALUES (NULL, ?1, ?1, ?2, ?3, ?4, ?5)",
                      {time, player_id, event.GetTypeName(), Database::Blob{event.SerializeAsString()}, game.now()});
}

// If the clock was ahead and has been set back, everything planned meanwhile would wait until that date. So routines
// move to their next usual time, and events that were noted for players happen now.
void Calendar::bringForward(std::int64_t now) {
    for (const auto& routine : game.duties.routines) {
        const auto due = nextTime(routine.schedule, game.settings.zone, now + harmlessSetback);
        game.database.run("UPDATE calendar SET run_at = ?1, due = ?2 WHERE player_id = 0 AND kind = ?3 AND due > ?2",
                          {runAt(routine.schedule, due), due, routine.name});
    }
    game.database.run("UPDATE calendar SET run_at = min(run_at, ?) WHERE noted > ?", {now, now + harmlessSetback});
}

void Calendar::catchUp() try {
    const auto now = game.now();
    if (!isOver(nextLook, now, retryAfter)) return;
    if (now < lastLook) game.database.transaction([&] { bringForward(now); });
    lastLook = now;
    for (;;) {
        const auto rows = game.database.run(
            "SELECT id, due, player_id, kind, event FROM calendar WHERE run_at <= ? ORDER BY run_at, id LIMIT 1",
            {now});
        if (rows.empty()) return;
        const auto number = [&](int column) { return std::get<std::int64_t>(rows[0][column]); };
        const Entry entry{number(0), number(1), int(number(2)), std::get<std::string>(rows[0][3]),
                          std::get<Database::Blob>(rows[0][4]).bytes};
        const bool done = game.happen([&](Transaction& transaction) {
            game.database.run("DELETE FROM calendar WHERE id = ?", {entry.id});
            if (entry.player_id)
                tell(transaction, entry);
            else
                runRoutine(transaction, entry);
        });
        if (done) continue;
        game.database.transaction(
            [&] { game.database.run("UPDATE calendar SET run_at = ? WHERE id = ?", {now + retryAfter, entry.id}); });
    }
} catch (const std::exception& error) {
    nextLook = game.now() + retryAfter;
    report(error.what());
}

void Calendar::runRoutine(Transaction& transaction, const Entry& entry) {
    const auto& routines = game.duties.routines;
    const auto routine = std::ranges::find(routines, entry.kind, &Duties::Routine::name);
    if (routine == routines.end()) return;  // an earlier version has left this entry
    routine->run(transaction, entry.due);
    const auto forgotten = game.now() - std::int64_t{mostMissed} * routine->schedule.period;
    const auto due = nextTime(routine->schedule, game.settings.zone, std::max(entry.due, forgotten));
    game.database.run("INSERT INTO calendar VALUES (NULL, ?, ?, 0, ?, x'', 0)",
                      {runAt(routine->schedule, due), due, routine->name});
}

void Calendar::tell(Transaction& transaction, const Entry& entry) {
    const auto event = newMessageOf(entry.kind);
    if (!event) return;  // an earlier version has left this entry
    google::protobuf::Message& message = *event;
    if (!message.ParseFromString(entry.event)) throw std::runtime_error(entry.kind + " cannot be read");
    transaction.visit(entry.player_id).tell(typeid(message), dynamic_cast<const void*>(&message));
}
