// A guest's way to another device: a code from the old one, typed on the new one.
#include "server/transfer.h"

#include "login.pb.h"
#include "rules/Days.h"
#include "rules/GuestKey.h"
#include "server/transfer_save.pb.h"
#include "server/world.h"

namespace {

constexpr int keepCode = secondsADay;
constexpr std::size_t longestKey = 128;  // bytes

wire::SGetInheritCode getInheritCode(Visit& visit, const wire::CGetInheritCode&) {
    save::Player& player = visit.player;
    auto& players = *visit.shared<save::Transfers>().mutable_players();
    if (player.inherit_code_end() <= visit.game.now() || !players.contains(player.inherit_code())) {
        players.erase(player.inherit_code());
        player.set_inherit_code(newSecret().substr(0, 12));
        player.set_inherit_code_end(visit.game.now() + keepCode);
        players[player.inherit_code()] = visit.player_id;
    }
    wire::SGetInheritCode reply;
    reply.set_inherit_code(player.inherit_code());
    reply.set_end_time(int(player.inherit_code_end()));
    return reply;
}

std::optional<Moved> move(Transaction& transaction, const std::string& code, const std::string& machine_info) {
    auto& players = *transaction.shared<save::Transfers>().mutable_players();
    const auto found = players.find(code);
    if (found == players.end()) return {};
    Visit& owner = transaction.visit(found->second);
    const bool valid = owner.player.inherit_code() == code && owner.player.inherit_code_end() > transaction.game.now();
    players.erase(found);
    owner.player.clear_inherit_code();
    if (!valid) return {};
    const std::string user_id = "guest-" + newSecret();
    const auto server_id = transaction.game.players.move(owner.player_id, user_id, machine_info);
    if (!server_id) return {};
    return Moved{*server_id, user_id};
}

const Domain domain("transfer", [](Duties& duties) { duties.answer(getInheritCode); });

}  // namespace

std::optional<Moved> moveRestaurant(World& game, const std::string& inherit_code, const std::string& machine_info) {
    if (machine_info.empty() || machine_info.size() > longestKey || machine_info == GuestKey::common) return {};
    std::optional<Moved> moved;
    if (!game.happen([&](Transaction& transaction) { moved = move(transaction, inherit_code, machine_info); }))
        return {};
    return moved;
}
