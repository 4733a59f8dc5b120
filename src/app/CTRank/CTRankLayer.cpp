#include "app/CTRank/CTRankLayer.h"

#include "app/CTRank/CTAssignChapterRankRewardLayer.h"
#include "app/CTRank/CTRankCell.h"
#include "app/DataCenter/CTRankData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/JapanUI/HelpButtonNode.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/TabColumn.h"
#include "app/QvWidget/TabGroup.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/LeagueEvents.h"
#include "app/events/MissionEvents.h"
#include "app/public/CTGuideManage.h"
#include "app/public/QvSound.h"
#include "app/public/boards/BoardParts.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/money/TopCurrencyNode.h"
#include "app/texts/LeagueTexts.h"
#include "engine/files/Settings.h"
#include "mission.pb.h"
#include "rules/formulas/Boards.h"

using namespace engine;

namespace {

const Offer offer(Ways::ranking, opens<CTRankLayer>);

struct Tab {
    int board;
    std::string name;  // how the names of its check box and of its title end
};
const Tab tabs[] = {
    {boards::popularity, "popularity"}, {boards::income, "income"},
    {boards::profit, "profit"},         {boards::pets, "pet"},
    {boards::recipes, "cookbook"},      {boards::favour, "favor"},
    {boards::stories, "story"},         {boards::league, "league"},
    {boards::chapterEvent, "ept"},
};

constexpr int rankingPage = 16;
constexpr double tabStep = 72;
const ListShape rows{.cell = {872, 66}, .gap = 5, .margin = 4};

int highestDan() { return ConfigData->st_league_rank.back().grade_id; }

// Tells the player if his grade has changed since the ranking was last open on this device.
void RankUpdataTip(int dan) {
    const int before = settings.getInteger("myDuan");
    if (dan > before || (dan == before && settings.getInteger("myRank") > 0))
        Alert->showGoodNews(Language->rank.on_rank_up);
    else if (dan < before)
        Alert->show(Language->rank.on_rank_down);
    settings.set("myDuan", dan);
    settings.set("myRank", 0);
}

}  // namespace

CTRankLayer::CTRankLayer(int opened) : dan(CTRankData->selfDan), curr_dan(dan), shown_dan(dan) {
    load("RankUI/RankUI");
    TopCurrencyNode->initCurrencyNode(&uimap["FileNode_currency"]);
    CTGuideManage->initGuideOnCTRankLayer(uimap);
    addHelpButton(uimap["Node_top"], RANK_HELP, DyHelperModule::TOP_NODE_POS);
    selfRankLevel = CTSelfRankLevel(uimap["FileNode_rankrule"]);

    closesOn("Button_guanbi", backKey, atOnce);
    onTap(uimap["Button_rule"], [this] { show(Page::rules); });
    onTap(uimap["Button_backrank"], [this] { show(Page::list); });
    onEachTap(uimap["Button_fanye1"], [this] { turnTo(curr_dan - 1); });
    onEachTap(uimap["Button_fanye2"], [this] { turnTo(curr_dan + 1); });
    on(QvEvent::GetRankList, [this](const wire::SGetRankList& list) { GetRankList(list); });
    on(QvEvent::GetSelfRank, [this](const wire::SGetSelfRank& own) { GetSelfRank(own); });
    on(QvEvent::UpdateSelfDan, [this](int changed) { UpdateSelfDan(changed); });
    on(QvEvent::UpdateSeasonMission, [this](const auto&) { selfRankLevel.UpdateSeasonMission(); });
    whenLeft([] { QvEventCenter->DispichEvent(QvEvent::resumeEventListener); });
    whenEntered([this] {
        QvEventCenter->DispichEvent(QvEvent::pauseEventListener);
        RankUpdataTip(dan);
        QvSound->PlayJapanPetSound(PetManagerData->getCashID(), PetVoice::rank);
        SDKCenter->reportPage(rankingPage);
    });
    makeTabs(opened);
}

// ---- what the player chooses ----

// The league's tab is never seen: its board shows only if the screen is opened on it.
void CTRankLayer::makeTabs(int opened) {
    const bool eventRuns = CTAssignChapterRankRewardLayer::initRankUI(uimap["Image_EPTreward"]);
    int first = 1;
    for (int index = 1; const Tab& tab : tabs) {
        const bool offered = tab.board != boards::chapterEvent || eventRuns;
        uimap["CheckBox_" + tab.name].setVisible(offered && tab.board != boards::league);
        if (offered && tab.board == opened) first = index;
        ++index;
    }
    ScrollView& column = uimap.scroll("ScrollView_yeqian");
    stackTabs(column, tabStep);
    column.jumpTo(ScrollView::End::top);

    const auto subTabs = makeTabGroup(uimap, {"rank", "reward"}, {"Image_word1", "Image_word2"});
    subTabs->addSubChangeCallback([this](int index) { show(index == 1 ? Page::list : Page::eventRewards); });
    eventTabs = subTabs;

    const auto leftGroup = makeTabGroup(uimap, namesOf(tabs, &Tab::name), {.scrolls = true});
    leftGroup->addSubChangeCallback([this](int index) {
        if (tabs[index - 1].board != board) choose(tabs[index - 1].board);
    });
    leftGroup->setSelect(first);
    CTGuideManage->rankCheckGuide(first);
}

void CTRankLayer::choose(int chosen) {
    board = chosen;
    page = Page::list;
    for (const Tab& tab : tabs) uimap["Image_" + tab.name].setVisible(tab.board == board);
    uimap["Node_ept"].setVisible(board == boards::chapterEvent);
    eventTabs->setSelect(1);
    turnToOwn();
}

void CTRankLayer::turnToOwn() {
    curr_dan = dan;
    askForPage();
    showBoard();
}

void CTRankLayer::turnTo(int viewed) {
    curr_dan = std::clamp(viewed, 1, highestDan());
    askForPage();
    RankData.contains(idOf(curr_dan)) ? showBoard() : refresh();
}

void CTRankLayer::show(Page shown) {
    page = shown;
    if (page == Page::eventRewards && eventTabs->getCurrentIndex() != 2) return eventTabs->setSelect(2);
    if (page == Page::rules && !RankSelfData.contains(boards::ofGrade(dan))) askForOwnRank(boards::ofGrade(dan));
    refresh();
}

// ---- the server ----

int CTRankLayer::idOf(int grade) const { return boards::getTypeId(board, grade); }

// Requests the list of the page and, on the page of the player's grade, his own place. His place is requested even if
// the rules have shown it before, so that it tells the same income as the list.
void CTRankLayer::askForPage() {
    const int id = idOf(curr_dan);
    if (RankData.contains(id)) return;
    askForBoard(id);
    if (curr_dan != dan) return;
    RankSelfData.erase(id);
    askForOwnRank(id);
}

void CTRankLayer::GetRankList(const wire::SGetRankList& list) {
    RankData[list.type()] = list;
    if (list.type() == idOf(curr_dan)) showBoard();
}

void CTRankLayer::GetSelfRank(const wire::SGetSelfRank& own) {
    RankSelfData[own.rank_type()] = own;
    refresh();
}

void CTRankLayer::UpdateSelfDan(int changed) {
    if (!edition().ranksFollowGrade || changed > CTRankDataModule::MAX_UPDATE_DAN) return;
    RankData.clear();
    RankSelfData.clear();
    dan = changed;
    RankUpdataTip(dan);
    turnToOwn();
    show(page);
}

// ---- what is seen ----

void CTRankLayer::showBoard() {
    shown_dan = curr_dan;
    showDanHeader();
    showRows();
    refresh();
}

void CTRankLayer::showDanHeader() {
    const bool perDan = boards::isPerGrade(board);
    for (const char* name : {"Image_rankleveldi", "Image_ranklevel", "Image_ranklevelname"})
        uimap[name].setVisible(perDan);
    uimap["Button_fanye1"].setVisible(perDan && shown_dan > 1);
    uimap["Button_fanye2"].setVisible(perDan && shown_dan < highestDan());
    uimap.image("Image_ranklevel").load(IconPath->RankIcon(shown_dan));
    const std::string name = formatText("UI/rankUI/word/PHword_rank%d.png", shown_dan);
    uimap.image("Image_ranklevelname").load(IconPath->ifThere(name));
}

void CTRankLayer::showRows() {
    const auto held = RankData.find(idOf(shown_dan));
    const auto& list = held == RankData.end() ? wire::SGetRankList::default_instance() : held->second;
    uimap["Text_nobody"].setVisible(held != RankData.end() && list.rank_data().empty());
    const auto showRow = [board = board](const LayoutMap& row, const wire::RankPlayerData& entry) {
        CTRankCell::showRow(row, board, entry);
    };
    fillList(uimap["ScrollView_3"], "RankUI/Node_rankrow", list.rank_data(), showRow, rows).jumpToStart();
}

void CTRankLayer::refresh() {
    for (const char* name : {"Image_di", "ScrollView_3"}) uimap[name].setVisible(page == Page::list);
    uimap["Image_EPTreward"].setVisible(page == Page::eventRewards);
    uimap["Button_rule"].setVisible(page == Page::list && board == boards::popularity);
    uimap["Button_backrank"].setVisible(page == Page::rules);
    uimap["FileNode_rankrule"].setVisible(page == Page::rules);
    showOwnRank();
    if (page == Page::rules) showRules();
}

// On the page of another grade the player has neither a place nor a medal.
void CTRankLayer::showOwnRank() {
    const auto held = RankSelfData.find(idOf(shown_dan));
    const bool known = held != RankSelfData.end(), shown = page == Page::list && (known || shown_dan != dan);
    uimap["FileNode_me"].setVisible(shown);
    uimap["Image_bottle"].setVisible(page == Page::list);
    if (!shown) return;
    const auto list = RankData.find(board);
    CTRankCell::showOwn(QVutil->createMap(uimap["FileNode_me"]), board, known ? held->second : wire::SGetSelfRank(),
                        list == RankData.end() ? 0 : list->second.count());
}

void CTRankLayer::showRules() {
    const auto own = RankSelfData.find(boards::ofGrade(curr_dan));
    if (own == RankSelfData.end()) return selfRankLevel.show(curr_dan, 0, 0);
    selfRankLevel.show(curr_dan, own->second.rank(), own->second.count());
}
