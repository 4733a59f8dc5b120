// Chat lines go to everyone who is in the game, the speaker too. Nothing is kept.
#include "chat.pb.h"

#include "server/text.h"
#include "server/world.h"

namespace {

constexpr int playerLine = 1;
constexpr int longestLine = 120;  // characters, as many as the client lets a player type

// The line as others see it. Who speaks is known here; only the text is the client's.
template <class Line, class Request>
Line spoken(const Visit& visit, const Request& request) {
    if (lengthOf(request.chat_message().talk()) > longestLine) throw Refused{wire::BAD_REQUEST};
    const auto& info = visit.player.info();
    Line line;
    auto& message = *line.mutable_chat_message();
    message.set_player_id(info.player_id());
    message.set_player_name(info.name());
    message.set_level(info.level());
    message.set_icon(info.icon_id());
    message.set_vip_level(visit.player.vip().vip_level());
    message.set_type(playerLine);
    message.set_talk(request.chat_message().talk());
    return line;
}

wire::SChatData chatData(Visit&, const wire::CChatData&) { return {}; }

void sendToWorld(Visit& visit, const wire::CSendToWorld& request) {
    visit.pushToAll(spoken<wire::SSendToWorld>(visit, request));
}

wire::SSendToGuild sendToGuild(Visit& visit, const wire::CSendToGuild& request) {
    return spoken<wire::SSendToGuild>(visit, request);
}

wire::SSendToPlayer sendToPlayer(Visit& visit, const wire::CSendToPlayer& request) {
    auto line = spoken<wire::SSendToPlayer>(visit, request);
    line.mutable_chat_message()->set_recive_player_id(request.chat_player_id());
    line.mutable_chat_message()->set_time(visit.game.now());
    const int receiver = request.chat_player_id();
    if (receiver != visit.player_id && visit.game.session(receiver)) visit.other(receiver).push(line);
    return line;
}

const Domain domain("chat", [](Duties& duties) {
    duties.answer(chatData);
    duties.answer(sendToWorld);
    duties.answer(sendToGuild);
    duties.answer(sendToPlayer);
});

}  // namespace
