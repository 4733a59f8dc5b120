// The stories that guests tell. A player who hears one out is asked a favour: a side mission.
#include "server/stories.h"

#include <algorithm>
#include <set>

#include "mission.pb.h"
#include "rules/formulas/Stories.h"
#include "rules/formulas/Tutorial.h"
#include "server/dates.h"
#include "server/dice.h"
#include "server/edition.h"
#include "server/guests_save.pb.h"
#include "server/missions.h"
#include "server/rewards.h"
#include "server/stories_save.pb.h"
#include "server/world.h"

namespace {

constexpr int storyGap = 240;  // seconds from one teller to the next

// The stories that guests can begin: a guest speaks first in them, and no choice leads to them. In editions with
// `storiesBranchBySpeech`, a pet may also speak for him.
std::vector<int> guestStories(const Visit& visit) {
    const auto isForGuests = [](const StoryRow& line) {
        return line.character_id == stories::teller || (line.isdialogue && servedEdition().storiesBranchBySpeech);
    };
    std::set<int> begun, answers;
    for (const StoryRow& line : visit.game.tables.st_story) {
        if (line.story1_id <= 1 && isForGuests(line) &&
            stories::suitsLevels(line, visit.player.restaurant().level(), visit.player.info().level()))
            begun.insert(line.story_id);
        for (const auto& choice : stories::choicesOf(line)) answers.insert(choice.story_id);
    }
    std::vector<int> found;
    std::ranges::set_difference(begun, answers, std::back_inserter(found));
    return found;
}

bool wasHeard(Visit& visit, int story_id) {
    const auto& heard = visit.saved<save::Stories>().heard();
    return std::ranges::find(heard, story_id) != heard.end();
}

std::optional<stories::Choice> choiceIn(const Tables& tables, int story_id, int select_id) {
    for (const StoryRow& line : tables.st_story) {
        if (line.story_id != story_id) continue;
        const auto choices = stories::choicesOf(line);
        if (select_id >= 1 && select_id <= std::ssize(choices)) return choices[std::size_t(select_id - 1)];
    }
    return {};
}

// The reply names no guest: the client would take him for the teller of every later story.
wire::SCurTalkNpc curTalkNpc(Visit& visit, const wire::CCurTalkNpc& request) {
    auto& tellers = visit.passing<save::Tellers>();
    auto& untold = *tellers.mutable_stories();
    const auto teller = untold.find(request.npc_id());
    const int story_id = teller == untold.end() ? 0 : teller->second;
    if (story_id) untold.erase(teller);
    tellers.set_open(story_id);
    tellers.set_favour_asked(false);
    if (story_id && !wasHeard(visit, story_id)) visit.saved<save::Stories>().add_heard(story_id);
    return {};
}

// Answers the player's choice in a story. Never refuses, as the dialogue waits for the answer.
wire::SNextStory nextStory(Visit& visit, const wire::CNextStory& request) {
    auto& tellers = visit.passing<save::Tellers>();
    wire::SNextStory reply;
    if (!tellers.open()) return reply;
    const auto choice = choiceIn(visit.game.tables, tellers.open(), request.select_id()).value_or(stories::Choice{});
    tellers.set_open(choice.story_id);
    reply.set_story_id(choice.story_id);
    if (choice.reward_id) {
        for (const auto& granted : grantGroup(visit, choice.reward_id)) *reply.add_rewards() = granted;
    }
    if (!tellers.favour_asked() || choice.mission_id) giveSideMission(visit, choice.mission_id);
    tellers.set_favour_asked(true);
    return reply;
}

const Domain domain("stories", [](Duties& duties) {
    duties.answer(curTalkNpc);
    duties.answer(nextStory);
});

}  // namespace

// New stories come first, in the order of the table.
void bringStory(Visit& visit, wire::CustomerRecord& guest) {
    if (visit.player.info().guide() < tutorial::petLesson || guest.is_vip()) return;
    auto& tellers = visit.passing<save::Tellers>();
    const auto now = visit.game.now();
    if (!tellers.next()) tellers.set_next(now + storyGap / 2);
    if (!isOver(tellers.next(), now, storyGap)) return;
    tellers.set_next(now + storyGap);

    const auto all = guestStories(visit);
    if (all.empty()) return;
    const auto fresh = std::ranges::find_if(all, [&](int story_id) { return !wasHeard(visit, story_id); });
    guest.set_story_id(fresh != all.end() ? *fresh : drawOne(visit.game, all));
    guest.set_has_finsh_story_id(fresh == all.end());

    const auto& present = visit.passing<save::Guests>().known();
    auto& untold = *tellers.mutable_stories();
    for (auto teller = untold.begin(); teller != untold.end();)
        teller = present.contains(teller->first) ? std::next(teller) : untold.erase(teller);
    untold[guest.id()] = guest.story_id();
}
