#pragma once

#include <map>
#include <vector>

#include "app/CTRank/CTSelfRankLevel.h"
#include "app/ScreenLayer.h"
#include "league.pb.h"

class QvCheckBoxGroup;

// The ranking: one tab per board, the first places in a list and the player's own below. Three boards have a page for
// every grade.
class CTRankLayer : public ScreenLayer {
public:
    // Begins with the tab of this board, if there is one.
    explicit CTRankLayer(int board = 0);

    enum class Page { list, rules, eventRewards };
    void show(Page page);

private:
    void makeTabs(int opened);
    void choose(int board);
    void turnToOwn();
    void turnTo(int dan);
    void refresh();

    void askForPage();
    void showBoard();
    void showDanHeader();
    void showRows();
    void showOwnRank();
    void showRules();
    int idOf(int grade) const;

    void GetRankList(const wire::SGetRankList& list);
    void GetSelfRank(const wire::SGetSelfRank& own);
    void UpdateSelfDan(int changed);

    int board = 0;
    int dan, curr_dan;  // the player's own grade, and the one that was turned to
    int shown_dan;      // the grade whose board shows; follows when the list of the new page has come
    Page page = Page::list;
    std::map<int, wire::SGetRankList> RankData;  // by the id that was asked for
    std::map<int, wire::SGetSelfRank> RankSelfData;
    CTSelfRankLevel selfRankLevel;
    engine::Weak<QvCheckBoxGroup> eventTabs;
};
