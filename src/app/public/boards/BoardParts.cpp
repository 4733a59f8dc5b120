#include "app/public/boards/BoardParts.h"

#include "app/DataCenter/ConfigData.h"
#include "app/IconPath.h"
#include "app/net/NetEngine.h"
#include "app/texts/LeagueTexts.h"
#include "engine/Strings.h"
#include "league.pb.h"
#include "rules/formulas/Boards.h"

void askForBoard(int board) {
    wire::CGetRankList request;
    request.set_type(board);
    NetEngine->sendMessage(request);
}

void askForOwnRank(int board) {
    wire::CGetSelfRank request;
    request.set_rank_type(board);
    NetEngine->sendMessage(request);
}

std::string medalOf(int place) { return engine::formatText("UI/rankUI/bg/PH_%02d.png", place); }

std::string placeText(int place, int count) {
    if (place <= lastPlainPlace || count <= 0) return std::to_string(place);
    return Language->leagueui.rank_front(engine::formatText("%d%%", boards::percent(place, count)));
}

std::string headIconOf(int head_id) {
    const HeadRow* head = ConfigData->st_head.find(head_id);
    return head ? IconPath->headIcon(head->type, head->config_id) : "";
}
