// The world chat, and the chat between friends. Speakers get their own lines too. Nobody gets lines from players on his
// blacklist.
#include "server/chat.h"

#include <algorithm>
#include <map>

#include "chat.pb.h"
#include "engine/Strings.h"
#include "server/chat_save.pb.h"
#include "server/dates.h"
#include "server/friends.h"
#include "server/lists.h"
#include "server/world.h"

namespace {

using Lines = google::protobuf::RepeatedPtrField<wire::ChatMessage>;

constexpr int talkHistory = 300;  // lines that are kept, with all friends together
constexpr int linesAtOnce = 10;   // lines to friends that can be sent at once; after them, one a second
constexpr int slack = 2;          // seconds by which the client's countdown may be early

// The server fills in the speaker itself; only the text comes from the client.
wire::ChatMessage spoken(const Visit& visit, const std::string& talk, int ad_id = 0) {
    const auto& info = visit.player.info();
    wire::ChatMessage line;
    line.set_player_id(info.player_id());
    line.set_player_name(info.name());
    line.set_level(info.level());
    line.set_icon(info.icon_id());
    line.set_vip_level(visit.player.vip().vip_level());
    line.set_type(chats::playerLine);
    line.set_talk(talk);
    if (ad_id) line.set_ad_id(ad_id);
    return line;
}

wire::ChatMessage systemLine(chats::LineType type, const std::string& talk) {
    wire::ChatMessage line;
    line.set_type(type);
    line.set_talk(talk);
    return line;
}

const std::string& typed(const auto& request) {
    const std::string& talk = request.chat_message().talk();
    if (talk.empty() || engine::utf8::length(talk) > chats::longestLine) throw Refused{wire::BAD_REQUEST};
    return talk;
}

template <class Channel>
void hear(Visit& listener, const wire::ChatMessage& line) {
    if (blocks(listener, line.player_id())) return;
    Channel push;
    *push.mutable_chat_message() = line;
    listener.push(push);
}

void keep(Lines& lines, const wire::ChatMessage& line, int most) {
    *lines.Add() = line;
    if (lines.size() > most) lines.DeleteSubrange(0, lines.size() - most);
}

// If there are too many lines, drops the first one of the friend with the longest talk. So no friend can push out what
// others have said.
void keepTalk(Lines& lines, const wire::ChatMessage& line, int player_id) {
    const auto friendIn = [player_id](const wire::ChatMessage& line) {
        return line.player_id() == player_id ? line.recive_player_id() : line.player_id();
    };
    *lines.Add() = line;
    if (lines.size() <= talkHistory) return;
    std::map<int, int> lengths;
    for (const auto& kept : lines) ++lengths[friendIn(kept)];
    const int longest = std::ranges::max_element(lengths, {}, &std::pair<const int, int>::second)->first;
    lines.erase(std::ranges::find(lines, longest, friendIn));
}

// ---- the world ----

void tellWorld(Visit& visit, const wire::ChatMessage& line) {
    if (line.type() != chats::recruitmentNotice)
        keep(*visit.shared<save::WorldChat>().mutable_lines(), line, chats::worldHistory);
    for (const int id : visit.game.players.ids())
        if (visit.game.session(id)) hear<wire::SSendToWorld>(visit.other(id), line);
}

// Chat replies have no error code. So a player who writes too fast is told by a line in the chat that only he gets.
void refuseHaste(Visit& visit, const std::string& talk) {
    hear<wire::SSendToWorld>(visit, systemLine(chats::shout, visit.game.say("너무 빨라서 전하지 못했어요: ") + talk));
}

void sendToWorld(Visit& visit, const wire::CSendToWorld& request) {
    const std::string& talk = typed(request);
    if (visit.player.restaurant().level() < chats::worldLevel) throw Refused{wire::LEVEL_TOO_LOW};
    auto& talks = visit.saved<save::Talks>();
    if (!isOver(talks.spoke_to_world() + chats::worldPause - slack, visit.game.now(), chats::worldPause))
        return refuseHaste(visit, talk);
    talks.set_spoke_to_world(visit.game.now());
    tellWorld(visit, spoken(visit, talk));
}

void worldHistory(Visit& visit, const wire::CGetLoginWorldMessage&) {
    for (const auto& line : visit.shared<save::WorldChat>().lines()) hear<wire::SSendToWorld>(visit, line);
}

// ---- friends ----

// The client recognises unread lines by their time, so no two lines of a player may have the same.
void tellFriend(Visit& speaker, Visit& listener, wire::ChatMessage line) {
    line.set_recive_player_id(listener.player_id);
    line.set_time(std::max({speaker.game.now(), speaker.saved<save::Talks>().last_time() + 1,
                            listener.saved<save::Talks>().last_time() + 1}));
    for (Visit* side : {&speaker, &listener}) {
        auto& talks = side->saved<save::Talks>();
        talks.set_last_time(line.time());
        keepTalk(*talks.mutable_lines(), line, side->player_id);
        hear<wire::SSendToPlayer>(*side, line);
    }
}

void sendToPlayer(Visit& visit, const wire::CSendToPlayer& request) {
    const std::string& talk = typed(request);
    const int receiver = request.chat_player_id();
    if (isFriend(visit, receiver)) {
        auto& talks = visit.saved<save::Talks>();
        const std::int64_t now = visit.game.now();
        if (isOver(talks.talked_until(), now, linesAtOnce)) talks.set_talked_until(now);
        if (talks.talked_until() >= now + linesAtOnce) return refuseHaste(visit, talk);
        talks.set_talked_until(talks.talked_until() + 1);
        return tellFriend(visit, visit.other(receiver), spoken(visit, talk));
    }
    hear<wire::SSendToWorld>(visit,
                             systemLine(chats::shout, visit.game.say("친구가 아니라서 전하지 못했어요: ") + talk));
}

void talkHistoryOf(Visit& visit, const wire::CGetAllFriendMessage&) {
    for (const auto& line : visit.saved<save::Talks>().lines()) hear<wire::SSendToPlayer>(visit, line);
}

wire::SRemoveFriendChat removeTalk(Visit& visit, const wire::CRemoveFriendChat& request) {
    auto& lines = *visit.saved<save::Talks>().mutable_lines();
    const auto isWith = [id = request.player_id()](const wire::ChatMessage& line) {
        return line.player_id() == id || line.recive_player_id() == id;
    };
    eraseIf(lines, isWith);
    return {};
}

// There are no guilds, so the line goes back only to its speaker.
wire::SSendToGuild sendToGuild(Visit& visit, const wire::CSendToGuild& request) {
    wire::SSendToGuild reply;
    *reply.mutable_chat_message() = spoken(visit, typed(request));
    return reply;
}

void guildHistory(Visit&, const wire::CGetLoginGuildMessage&) {}

wire::SChatData chatData(Visit&, const wire::CChatData&) { return {}; }

const Domain domain("chat", [](Duties& duties) {
    duties.answer(chatData);
    duties.answer(sendToWorld);
    duties.answer(worldHistory);
    duties.answer(sendToPlayer);
    duties.answer(talkHistoryOf);
    duties.answer(removeTalk);
    duties.answer(sendToGuild);
    duties.answer(guildHistory);
});

}  // namespace

void shareWithWorld(Visit& visit, const std::string& talk, int ad_id) { tellWorld(visit, spoken(visit, talk, ad_id)); }

void shareWithFriend(Visit& visit, int friend_id, const std::string& talk, int ad_id) {
    tellFriend(visit, visit.other(friend_id), spoken(visit, talk, ad_id));
}

void announce(Visit& visit, chats::LineType type, const std::string& talk) {
    auto line = systemLine(type, talk);
    line.set_player_id(visit.player_id);
    tellWorld(visit, line);
}
