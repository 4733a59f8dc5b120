#include "server/sessions.h"

#include "server/database.h"
#include "server/secrets.h"
#include "server/world.h"

using Blob = Database::Blob;

namespace {

constexpr int keepMessages = 2000;            // at most, for a client that hasn't confirmed them yet
constexpr std::size_t keptBytes = 256 << 10;  // bytes; a client that confirms what arrives leaves a few thousand

// How many of the newest messages fit into `keptBytes`.
std::size_t fitting(const std::deque<net::Frame>& frames) {
    std::size_t count = 0, bytes = 0;
    while (count < frames.size() && (bytes += frames.rbegin()[count].body.size()) <= keptBytes) ++count;
    return count;
}

template <class Number>
Number numberIn(const Database::Value& value) {
    return static_cast<Number>(std::get<std::int64_t>(value));
}

}  // namespace

bool Session::counts(int number) {
    return number != wire::game_cmd::SLogin && number != wire::game_cmd::SReconnect &&
           number != wire::game_cmd::SHeartBeat;
}

void Session::send(int number, std::string body) {
    const auto& frame = outbox.add(number, std::move(body));
    if (peer) {
        sent = frame.sequence;
        peer->send(frame);
    }
    if (frame.body.size() > keptBytes / keepMessages) outbox.limit(fitting(outbox.unacknowledged()));
    outbox.limit(keepMessages);
}

bool Session::isOpenedBy(const std::string& secret) const { return key == digestOf(secret); }

// False if the client has received messages that the server no longer knows of, as after a power cut.
bool Session::canGoOn(std::uint32_t client_received) const {
    return client_received <= sent && outbox.covers(client_received);
}

std::vector<Session> SessionStore::takeUp() {
    for (const auto& row : database.run("SELECT player_id FROM sessions WHERE tables != ?", {tables}))
        end(numberIn<int>(row[0]));
    std::vector<Session> sessions;
    for (const auto& row : database.run("SELECT player_id FROM sessions"))
        sessions.push_back(read(numberIn<int>(row[0])));
    return sessions;
}

Session SessionStore::read(int player_id) const {
    const auto row =
        database.run("SELECT key, sent, received, seen_at FROM sessions WHERE player_id = ?", {player_id}).at(0);
    Session session;
    session.player_id = player_id;
    session.key = std::get<Blob>(row[0]).bytes;
    session.sent = numberIn<std::uint32_t>(row[1]);
    session.received = numberIn<std::uint32_t>(row[2]);
    session.lost_at = session.heard_at = numberIn<std::int64_t>(row[3]);
    std::deque<net::Frame> frames;
    for (auto& frame : database.run(
             "SELECT number, sequence, body FROM unacknowledged WHERE player_id = ? ORDER BY sequence", {player_id}))
        frames.push_back({numberIn<std::uint16_t>(frame[0]), numberIn<std::uint32_t>(frame[1]),
                          std::move(std::get<Blob>(frame[2]).bytes)});
    session.outbox = net::Outbox(session.sent, std::move(frames));
    return session;
}

void SessionStore::begin(int player_id, const std::string& secret, std::int64_t now) {
    end(player_id);
    database.run("INSERT INTO sessions VALUES (?, ?, ?, 0, 0, ?)", {player_id, Blob{digestOf(secret)}, tables, now});
}

void SessionStore::store(const Session& session, const std::vector<Message>& messages, std::int64_t now) {
    std::int64_t last = session.outbox.last();
    database.run("DELETE FROM unacknowledged WHERE player_id = ? AND sequence <= ?",
                 {session.player_id, last - std::ssize(session.outbox.unacknowledged())});
    for (const auto& [number, body] : messages) {
        if (!Session::counts(number)) continue;
        database.run("INSERT OR REPLACE INTO unacknowledged VALUES (?, ?, ?, ?)",
                     {session.player_id, ++last, number, Blob{body}});
    }
    database.run("UPDATE sessions SET sent = ?, received = ?, seen_at = ? WHERE player_id = ?",
                 {last, session.received, session.peer ? now : session.lost_at, session.player_id});
}

void SessionStore::end(int player_id) {
    database.run("DELETE FROM sessions WHERE player_id = ?", {player_id});
    database.run("DELETE FROM unacknowledged WHERE player_id = ?", {player_id});
    database.run("DELETE FROM records WHERE owner = ?", {ownerOf(player_id)});
}
