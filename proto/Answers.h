#pragma once

#include "game_cmd.pb.h"

namespace wire {

inline bool isRequest(int number) { return game_cmd::Id_Name(static_cast<game_cmd::Id>(number)).starts_with('C'); }

// The number of the message that answers a request; 0 when none does.
inline int answerTo(int request) {
    if (!isRequest(request)) return game_cmd::NONE;
    if (request == game_cmd::CCreatePlayer) return game_cmd::SLogin;
    game_cmd::Id answer = game_cmd::NONE;
    game_cmd::Id_Parse("S" + game_cmd::Id_Name(static_cast<game_cmd::Id>(request)).substr(1), &answer);
    return answer;
}

}  // namespace wire
