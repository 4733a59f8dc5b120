// Which activities run, and what they do to missions, chapters and the market.
#include "server/activities.h"

#include <algorithm>

#include "activity.pb.h"
#include "engine/Strings.h"
#include "rules/Days.h"
#include "rules/formulas/Chapters.h"
#include "server/activities_save.pb.h"
#include "server/activity_progress.h"
#include "server/lists.h"
#include "server/mails.h"
#include "server/menus.h"
#include "server/missions.h"
#include "server/payments.h"
#include "server/props.h"
#include "server/world.h"

namespace {

constexpr int firstChapter = 1;
constexpr std::int64_t longestWait = 30 * secondsADay;

std::int64_t hourOf(std::int64_t time) { return time / secondsAnHour; }

// The running activities, kept until the next full hour: activities and their missions begin and end only on the hour.
struct ThisHour {
    std::int64_t hour = 0;
    std::shared_ptr<const std::vector<Activity>> running;
};

// Whether the client's list of activities is from an earlier hour. Stays false for the first seconds of a new hour,
// until the client's clock has surely reached it too.
bool isOld(const save::Announced& announced, std::int64_t now) {
    return announced.hour() && hourOf(now - World::early) > announced.hour();
}

const Activity* firstOf(Visit& visit, int type) {
    const auto& running = runningActivities(visit);
    const auto found = std::ranges::find(running, type, &Activity::type);
    return found == running.end() ? nullptr : &*found;
}

bool isPlayedIn(const Activity& activity, int chapter_id, std::int64_t now) {
    const ActivityFile& file = activity.file;
    if (activity.type == ASSIGN_CHAPTER && now >= file.endOfPlay(file.startTime)) return false;
    return std::ranges::count(file.chapters, chapter_id) > 0;
}

// Gives the player each mission of the running activity once, while its time window is open. Takes a mission back if it
// is still unfinished when its window closes.
void followMissions(Visit& visit) {
    auto& saved = visit.saved<save::Activities>();
    const Activity* activity = firstOf(visit, LIMIT_MISSION);
    if (!activity && std::ranges::count(saved.running(), saved.missions_of(), &save::ActivityProgress::active_id))
        return;  // the activity's file can't be read, but may still be repaired
    if (const int id = activity ? activity->id : 0; saved.missions_of() != id) {
        dropMissions(visit, MISSION_TYPE_LIMIT);
        saved.set_missions_of(id);
    }
    if (!activity) return;
    const std::int64_t now = visit.game.now();
    for (const auto& mission : activity->file.missions) {
        auto& row = rowOf(progressOf(visit, activity->id), mission.missionID);
        if (now >= mission.begin_time + mission.last_time) {
            dropUnfinishedMission(visit, mission.missionID);
        } else if (now >= mission.begin_time && !row.taken()) {
            row.set_taken(1);
            startMission(visit, mission.missionID);
        }
    }
}

// Takes away the points of the last contest when a new one begins.
void followContest(Visit& visit) {
    auto& saved = visit.saved<save::Activities>();
    const Activity* contest = firstOf(visit, ASSIGN_CHAPTER);
    if (!contest || saved.points_of() == contest->id) return;
    const auto old = owned(visit, ASSIGN_CHAPTER_EPTID);
    if (saved.points_of() && old) give(visit, ASSIGN_CHAPTER_EPTID, -old);
    saved.set_last_points(old);
    saved.clear_final_points();
    saved.set_points_of(contest->id);
}

// The regular chapter that the player left last. If the server hasn't noted it, the last one that is open to him.
const ChapterRow& chapterAtHome(Visit& visit) {
    const auto& all = visit.game.tables.st_chapter;
    if (const int from = visit.saved<save::Activities>().way_back()) return all.at(from);
    const ChapterRow* last = &all.at(firstChapter);
    for (const ChapterRow& row : all) {
        const auto lock = chapters::lockOf(row, visit.player.restaurant().level(), visit.player.info().level());
        if (!row.act && lock == chapters::Lock::open) last = &row;
    }
    return *last;
}

void leaveEndedChapter(Visit& visit) {
    auto& restaurant = *visit.player.mutable_restaurant();
    const auto* chapter = visit.game.tables.st_chapter.find(restaurant.chapter_id());
    if (!chapter || !chapter->act || isChapterOffered(visit, chapter->chapter_id)) return;
    const ChapterRow& home = chapterAtHome(visit);
    restaurant.set_chapter_id(home.chapter_id);
    wire::SSetChapter moved;
    moved.set_chapter_id(home.chapter_id);
    moved.set_gjs(restaurant.gjs());
    visit.push(moved);
    followPurses(visit, *chapter);
    sendMail(visit, {"잔치가 끝났어요",
                     engine::formatText(visit.game.say("'%s' 잔치가 막을 내렸어요.\n이제 '%s' 이야기로 돌아와 손님을 "
                                                       "맞이해요.\n메뉴판 값도 이곳 손님에게 맞춰 뒀어요."),
                                        chapter->chapter_name, home.chapter_name)});
}

// Mails the unclaimed rewards of activities that have ended, and forgets the player's part in them. An activity whose
// file can't be read waits for up to `longestWait`, as the file may still be repaired.
void settleEnded(Visit& visit) {
    const std::int64_t now = visit.game.now();
    const auto isSettled = [&](save::ActivityProgress& progress) {
        const std::int64_t end = progress.end_time();
        if (end > now || std::ranges::count(runningActivities(visit), progress.active_id(), &Activity::id))
            return false;
        const auto ended = visit.game.activities.withId(progress.active_id());
        if (!ended) return end + longestWait <= now;
        mailUnclaimed(visit, *ended, progress);
        return !countsPayments(*ended) || end + longestConfirmation <= now;  // a payment may still be on its way
    };
    auto& kept = *visit.saved<save::Activities>().mutable_running();
    eraseIf(kept, isSettled);
}

// Brings the player's part in activities up to date. Runs at the login, before the client asks for anything, and again
// whenever the client gets the list of activities.
void followCalendar(Visit& visit, const happened::LoggedIn& = {}) {
    settleEnded(visit);
    followContest(visit);
    followMissions(visit);
    leaveEndedChapter(visit);
}

wire::SActiveList activeList(Visit& visit, const wire::CActiveList&) {
    followCalendar(visit);
    wire::SActiveList list;
    for (const Activity& activity : runningActivities(visit)) {
        auto& entry = *list.add_actives();
        entry.set_active_id(activity.id);
        entry.set_active_type(activity.type);
        entry.set_last_change_time(activity.file.lastChangeTime);
        entry.set_start_time(activity.file.startTime);
    }
    auto& announced = visit.passing<save::Announced>();
    announced.set_hour(hourOf(visit.game.now()));
    announced.set_list(list.SerializeAsString());
    return list;
}

void announceChanges(Visit& visit) {
    const std::string before = visit.passing<save::Announced>().list();
    const wire::SActiveList list = activeList(visit, {});
    if (visit.passing<save::Announced>().list() != before) visit.push(list);
}

// The activities' files may have been edited before the restart, so players who are in the game get the new list.
void announceEdited(Visit& visit, const happened::ServerRestarted&) {
    if (visit.passing<save::Announced>().hour()) announceChanges(visit);
}

// Each dish sold in the contest's chapter earns a point.
void earnPoint(Visit& visit, const happened::DishSold&) {
    const Activity* contest = firstOf(visit, ASSIGN_CHAPTER);
    if (contest && isPlayedIn(*contest, visit.player.restaurant().chapter_id(), visit.game.now()))
        give(visit, ASSIGN_CHAPTER_EPTID, 1);
}

const Domain domain("activities", [](Duties& duties) {
    duties.answer(activeList);
    duties.whenDue(isOld, announceChanges);
    duties.hear(announceEdited);
    duties.hear(followCalendar);
    duties.hear(earnPoint);
});

}  // namespace

const std::vector<Activity>& runningActivities(Visit& visit) {
    auto& known = visit.game.passing<ThisHour>();
    const std::int64_t now = visit.game.now();
    if (!known.running || known.hour != hourOf(now)) {
        // Keeps the old list alive until the request ends, as callers may still hold references to it.
        visit.transaction.onceStored([kept = known.running] {});
        known = {hourOf(now), std::make_shared<std::vector<Activity>>(visit.game.activities.runningAt(now))};
    }
    return *known.running;
}

double marketDiscount(Visit& visit, int shop_id, int goods_id) {
    double factor = 1;
    for (const Activity& activity : runningActivities(visit))
        factor = activity.file.priceFactor(shop_id, goods_id).value_or(factor);
    return factor;
}

void rememberWayBack(Visit& visit, const ChapterRow& from) {
    if (!from.act) visit.saved<save::Activities>().set_way_back(from.chapter_id);
}

bool isChapterOffered(Visit& visit, int chapter_id) {
    return std::ranges::any_of(runningActivities(visit), [&](const Activity& activity) {
        return isPlayedIn(activity, chapter_id, visit.game.now());
    });
}
