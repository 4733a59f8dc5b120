// What guests tell. Whoever hears one out is asked a favour: a side mission.
#include "server/stories.h"

#include <algorithm>
#include <map>
#include <set>

#include "mission.pb.h"
#include "rules/formulas/Stories.h"
#include "rules/formulas/Tutorial.h"
#include "server/dice.h"
#include "server/guests.h"
#include "server/missions.h"
#include "server/rewards.h"
#include "server/stories_save.pb.h"
#include "server/world.h"

namespace {

constexpr int storyGap = 240;  // seconds from one teller to the next

struct Tellers {
    std::int64_t next = 0;
    std::map<int, int> stories;  // by guest
    int open = 0;                // the story that the player hears
    bool favourAsked = false;
};

// Those that a guest begins, and that are no answer to a choice.
std::vector<int> guestStories(const Visit& visit) {
    std::set<int> begun, answers;
    for (const StoryRow& line : visit.game.tables.st_story) {
        if (line.story1_id <= 1 && line.character_id == stories::teller &&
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
    Tellers& tellers = visit.passing<Tellers>();
    const auto teller = tellers.stories.extract(request.npc_id());
    tellers.open = teller ? teller.mapped() : 0;
    tellers.favourAsked = false;
    if (teller && !wasHeard(visit, tellers.open)) visit.saved<save::Stories>().add_heard(tellers.open);
    return {};
}

// Never refused: the dialogue waits for the answer.
wire::SNextStory nextStory(Visit& visit, const wire::CNextStory& request) {
    Tellers& tellers = visit.passing<Tellers>();
    wire::SNextStory reply;
    if (!tellers.open) return reply;
    const auto choice = choiceIn(visit.game.tables, tellers.open, request.select_id()).value_or(stories::Choice{});
    reply.set_story_id(tellers.open = choice.story_id);
    if (choice.reward_id) {
        for (const auto& granted : grantGroup(visit, choice.reward_id)) *reply.add_rewards() = granted;
    }
    if (!std::exchange(tellers.favourAsked, true) || choice.mission_id) giveSideMission(visit, choice.mission_id);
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
    Tellers& tellers = visit.passing<Tellers>();
    const auto now = visit.game.now();
    if (!tellers.next) tellers.next = now + storyGap / 2;
    if (now < tellers.next) return;
    tellers.next = now + storyGap;

    const auto all = guestStories(visit);
    if (all.empty()) return;
    const auto fresh = std::ranges::find_if(all, [&](int story_id) { return !wasHeard(visit, story_id); });
    guest.set_story_id(fresh != all.end() ? *fresh : drawOne(visit.game, all));
    guest.set_has_finsh_story_id(fresh == all.end());

    const auto& present = visit.passing<Guests>().known;
    std::erase_if(tellers.stories, [&](const auto& teller) { return !present.contains(teller.first); });
    tellers.stories[guest.id()] = guest.story_id();
}
