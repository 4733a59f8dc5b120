#include "server/newcomers.h"

#include <algorithm>

#include "rules/Days.h"
#include "rules/formulas/Tutorial.h"
#include "server/dates.h"
#include "server/world.h"

namespace {

constexpr int keepBeginners = 14 * secondsADay;

// Who opened a restaurant and left it before the first steps were done can begin anew any time.
bool hasHardlyBegun(World& game, int player_id) {
    const save::Player player = game.players.load(player_id);
    return player.info().guide() < tutorial::firstStepsDone && player.info().charge() == 0 &&
           player.seen_at() + keepBeginners < game.now() && !game.session(player_id);
}

void forgetBeginners(Transaction& transaction, std::int64_t due) {
    World& game = transaction.game;
    if (due + secondsADay < game.now()) return;  // one of the nights at which the server was off
    std::vector<int> beginners = game.players.ids();
    if (!beginners.empty()) beginners.pop_back();  // the next one would get his number
    std::erase_if(beginners, [&](int player_id) { return !hasHardlyBegun(game, player_id); });
    if (beginners.empty()) return;
    const auto known = game.players.mentioned();
    for (const int player_id : beginners)
        if (!known.contains(player_id)) game.players.remove(player_id);
}

const Domain domain("newcomers",
                    [](Duties& duties) { duties.at(Schedule::daily(5), "newcomers.forget", forgetBeginners); });

}  // namespace

bool NewcomersLine::admits(const std::string& user_id, std::int64_t now) {
    const std::int64_t number = numbers.try_emplace(user_id, ++last_number).first->second;
    line[number] = {user_id, now};

    if (full_since > now) full_since = 0;  // the clock was set back
    full_since = std::max(full_since, now - std::int64_t{atOnce} * pace);
    std::int64_t places = (now - full_since) / pace;
    for (auto one = line.begin(); places > 0 && one->first != number;) {
        if (isOver(one->second.asked_at + patience, now, patience)) {
            numbers.erase(one->second.user_id);
            one = line.erase(one);
        } else {
            ++one;
            --places;
        }
    }
    if (places == 0) return false;
    full_since += pace;
    line.erase(number);
    numbers.erase(user_id);
    return true;
}
