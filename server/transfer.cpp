// A guest's way to another device: a code from the old one, typed on the new one.
#include "server/transfer.h"

#include "login.pb.h"
#include "rules/Days.h"
#include "rules/GuestKey.h"
#include "server/dates.h"
#include "server/secrets.h"
#include "server/transfer_save.pb.h"
#include "server/world.h"

namespace {

constexpr int keepCode = secondsADay;
constexpr std::size_t longestKey = 128;  // bytes

bool hasEnded(const World& game, const save::Player& owner) {
    return isOver(owner.inherit_code_end(), game.now(), keepCode);
}

wire::SGetInheritCode getInheritCode(Visit& visit, const wire::CGetInheritCode&) {
    save::Player& player = visit.player;
    auto& players = *visit.shared<save::Transfers>().mutable_players();
    if (hasEnded(visit.game, player) || !players.contains(player.inherit_code())) {
        players.erase(player.inherit_code());
        visit.game.players.callOffMoves(visit.player_id);
        player.set_inherit_code(newSecret().substr(0, 12));
        player.set_inherit_code_end(visit.game.now() + keepCode);
        players[player.inherit_code()] = visit.player_id;
    }
    wire::SGetInheritCode reply;
    reply.set_inherit_code(player.inherit_code());
    reply.set_end_time(int(player.inherit_code_end()));
    return reply;
}

// The code stays valid until the new device has logged in, so a device that gets no answer can ask again.
Moved move(Transaction& transaction, const std::string& code, const std::string& machine_info) {
    const auto& players = transaction.shared<save::Transfers>().players();
    const auto found = players.find(code);
    if (found == players.end()) return {};
    const save::Player& owner = transaction.visit(found->second).player;
    if (owner.inherit_code() != code || hasEnded(transaction.game, owner)) return {};
    Players& accounts = transaction.game.players;
    const Account account = accounts.move(found->second, machine_info);
    transaction.mustLast();
    Moved moved{account.server_id, account.user_id, ""};
    Account here{account.server_id, account.platform, "", machine_info};
    const auto present = accounts.find(here);
    if (present && present != found->second) moved.replaces = accounts.load(*present).info().name();
    return moved;
}

const Domain domain("transfer", [](Duties& duties) { duties.answer(getInheritCode); });

}  // namespace

std::optional<Moved> moveRestaurant(World& game, const std::string& inherit_code, const std::string& machine_info) {
    Moved moved;
    if (machine_info.empty() || machine_info.size() > longestKey || machine_info == GuestKey::common) return moved;
    if (!game.happen([&](Transaction& transaction) { moved = move(transaction, inherit_code, machine_info); }))
        return {};
    return moved;
}

void arrive(Visit& visit, const Account& account) {
    Players& accounts = visit.game.players;
    const auto player_id = accounts.movingTo(account);
    if (!player_id) return;
    save::Player& owner = visit.other(*player_id).player;
    if (hasEnded(visit.game, owner)) return accounts.callOffMoves(*player_id);
    accounts.arrive(account);
    visit.transaction.mustLast();
    visit.shared<save::Transfers>().mutable_players()->erase(owner.inherit_code());
    owner.clear_inherit_code();
}
