#include "../SampleBoard.h"
#include "../Screens.h"
#include "app/CTRank/CTRankLayer.h"
#include "app/DataCenter/CTRankData.h"
#include "app/MyApp.h"
#include "engine/files/Settings.h"
#include "rules/formulas/Boards.h"

namespace {

engine::Ref<CTRankLayer> openRanking(int board, std::int64_t best, int ownPlace) {
    constexpr int grade = 9;
    CTRankData->selfDan = grade;
    engine::settings.set("myDuan", grade);
    MyApp->enterScene("MainScene");
    const auto screen = ScreenLayer::open<CTRankLayer>(board);
    screen->run(engine::call([=] { answerWithSampleBoard(boards::getTypeId(board, grade), best, ownPlace); }));
    return screen;
}

const Screens rank{
    {"CTRankLayer", [] { openRanking(boards::popularity, 1390, 14); }},
    {"CTRankLayer/profit", [] { openRanking(boards::profit, 12345678, 2); }},
    {"CTRankLayer/rules", [] { openRanking(boards::income, 54000, 412)->show(CTRankLayer::Page::rules); }},
    {"CTRankLayer/pets", [] { openRanking(boards::pets, 12, 250); }},
};

}  // namespace
