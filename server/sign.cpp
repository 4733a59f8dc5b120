// Daily sign-ins, and gift codes. The rewards of the days are in the groups of st_sign_in and st_sign.
#include <algorithm>

#include "rules/Days.h"
#include "rules/formulas/SignIn.h"
#include "server/activity_progress.h"
#include "server/dates.h"
#include "server/rewards.h"
#include "server/sign_save.pb.h"
#include "server/world.h"
#include "shop.pb.h"
#include "sign.pb.h"

namespace {

struct Gift {
    const char* code;
    int prop_id, number;
};
constexpr Gift gifts[] = {
    {"WELCOME", PROP_GOLD_ID, 10000}, {"WELCOME", PROP_BLUE_DIAMOND_ID, 100}, {"DIAMOND", PROP_PINK_DIAMOND_ID, 500}};

// A code brings everything that its rows name, once for each player. Blanks are ignored, as copying a code may add
// some.
wire::SPackCodeReward packCodeReward(Visit& visit, const wire::CPackCodeReward& request) {
    std::string code = request.pack_code();
    std::erase_if(code, [](unsigned char c) { return c <= ' '; });
    auto& used = *visit.saved<save::GiftCodes>().mutable_used();
    if (std::ranges::count(used, code)) throw Refused{wire::ALREADY_DONE};
    wire::SPackCodeReward reply;
    for (const Gift& gift : gifts) {
        if (code != gift.code) continue;
        grant(visit, *reply.add_rewards() = reward(RW_PROP, gift.prop_id, gift.number));
    }
    if (reply.rewards().empty()) throw Refused{wire::NOT_FOUND};
    *used.Add() = code;
    return reply;
}

// ---- the week: its n-th sign-in brings the reward of day n ----

constexpr int daysAWeek = 7;

// The player's sign-ins of this week. The record starts anew every Monday.
save::SignInWeek& thisWeek(Visit& visit) {
    auto& signs = visit.saved<save::SignInWeek>();
    const int week = days::weekOf(visit.game.today());
    if (signs.week() != week) {
        signs.Clear();
        signs.set_week(week);
    }
    return signs;
}

// Each week has the next group of rewards.
int groupOf(const Tables& tables, const save::SignInWeek& signs) {
    return signs.week() % tables.st_sign_in.back().sign_id + 1;
}

wire::SGetSiginInfo getSiginInfo(Visit& visit, const wire::CGetSiginInfo&) {
    const auto& signs = thisWeek(visit);
    wire::SGetSiginInfo reply;
    reply.set_sigin_id(groupOf(visit.game.tables, signs));
    reply.set_get(signs.last_day() == visit.game.today());
    reply.set_day(signs.count() - reply.get());
    return reply;
}

wire::SGetSiginReward getSiginReward(Visit& visit, const wire::CGetSiginReward&) {
    auto& signs = thisWeek(visit);
    if (signs.last_day() == visit.game.today() || signs.count() == daysAWeek) throw Refused{wire::ALREADY_DONE};
    wire::SGetSiginReward reply;
    reply.set_day(signs.count());
    signs.set_last_day(visit.game.today());
    signs.set_count(signs.count() + 1);
    const auto& row = visit.game.tables.st_sign_in.at(groupOf(visit.game.tables, signs), signs.count());
    grant(visit, row.reward_type, row.reward_id, row.number);
    return reply;
}

// ---- the month: every day of the year has its reward ----

constexpr int calendarGroup = 1;

// A player with full attendance who hasn't claimed the reward for it gets it by mail.
void settleMonth(Visit& visit, const save::SignInMonth& signs) {
    if (signs.days().empty() || signs.full_reward()) return;
    const SignRow* last = visit.game.tables.st_sign.find(calendarGroup, *signs.days().rbegin());
    if (signin::canClaimFullAttendance(signs.days_size(), last)) mailPrizes(visit, rewardsOf(visit, last->full_reward));
}

save::SignInMonth& thisMonth(Visit& visit) {
    auto& signs = visit.saved<save::SignInMonth>();
    const int month = monthOf(visit.game.today());
    if (signs.month() != month) {
        settleMonth(visit, signs);
        signs.Clear();
        signs.set_month(month);
    }
    return signs;
}

wire::SGetSignInfo2 getSignInfo2(Visit& visit, const wire::CGetSignInfo2&) {
    const auto& signs = thisMonth(visit);
    wire::SGetSignInfo2 reply;
    reply.set_sign_id(calendarGroup);
    for (const int day : signs.days()) {
        auto& entry = *reply.add_sign_data();
        entry.set_sign_day(day);
        entry.set_full_reward(signs.full_reward());
    }
    return reply;
}

wire::SGetSignReward2 getSignReward2(Visit& visit, const wire::CGetSignReward2&) {
    auto& signs = thisMonth(visit);
    const int today = dayOfYear(visit.game.today());
    if (std::ranges::count(signs.days(), today)) throw Refused{wire::ALREADY_DONE};
    signs.add_days(today);
    const auto& row = visit.game.tables.st_sign.at(calendarGroup, today);
    grant(visit, row.reward_type, row.reward_id, row.number);
    wire::SGetSignReward2 reply;
    reply.set_sign_day(today);
    return reply;
}

wire::SGetFullSign2 getFullSign2(Visit& visit, const wire::CGetFullSign2&) {
    auto& signs = thisMonth(visit);
    const SignRow* today = visit.game.tables.st_sign.find(calendarGroup, dayOfYear(visit.game.today()));
    if (signs.full_reward()) throw Refused{wire::ALREADY_DONE};
    if (!signin::canClaimFullAttendance(signs.days_size(), today)) throw Refused{wire::NOT_FINISHED};
    signs.set_full_reward(true);
    grantGroup(visit, today->full_reward);
    wire::SGetFullSign2 reply;
    reply.set_sign_day(today->day);
    return reply;
}

const Domain domain("sign", [](Duties& duties) {
    duties.answer(packCodeReward);
    duties.answer(getSiginInfo);
    duties.answer(getSiginReward);
    duties.answer(getSignInfo2);
    duties.answer(getSignReward2);
    duties.answer(getFullSign2);
});

}  // namespace
