#include "app/Activity/ActivityChapters.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/Ways.h"
#include "app/events/ActivityEvents.h"
#include "app/events/ItemEvents.h"
#include "app/events/LeagueEvents.h"
#include "app/public/Countdown.h"
#include "app/public/Requests.h"
#include "app/public/ServerTime.h"
#include "app/public/boards/BoardParts.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ActivityTexts.h"
#include "engine/Log.h"
#include "engine/ui/Text.h"
#include "league.pb.h"
#include "rules/formulas/Chapters.h"
#include "scene.pb.h"

using namespace engine;

namespace {

const ActivityPage::Offer chapter(TIME_CHAPTER, shows<ActivityTimeChapter>),
    contest(ASSIGN_CHAPTER, shows<ActivityAssignChapter>);

constexpr double widestTip = 480;

std::string posterOf(int number) { return IconPath->activityAssignChapterBgImg(std::to_string(number)); }

std::string titleOf(int number) { return formatted("UI/activityUI/chapterTitle/{}.png", number); }

void offerToMove(const ChapterRow& chapter) {
    const auto& texts = Language->activityui.activity_Chapter;
    ask(texts.isAct_Open_chapter(chapter.chapter_name), [&] {
        if (RoleData->player_info.ct_level >= chapter.res_lv_limit) return requests::setChapter(chapter.chapter_id);
        MoveMessage->show(texts.arrive_ct_level(chapter.res_lv_limit));
    });
}

// Why the restaurant can't move to this chapter; empty if it can.
std::string obstacleTo(const ChapterRow& chapter) {
    const auto& player = RoleData->player_info;
    if (chapter.chapter_id == player.chapter_id) return Language->activityui.activity_AssignChapter.warn_same_chapter;
    const auto lock = chapters::lockOf(chapter, player.ct_level, player.level);
    if (lock == chapters::Lock::restaurantLevel) return Language->not_enough_ctlevel;
    return lock == chapters::Lock::playerLevel ? Language->not_enough_playlevel : "";
}

}  // namespace

ActivityTimeChapter::ActivityTimeChapter(int active_id) : ActivityPage("ActivityUI/Node_timeChapter", active_id) {
    mode_id = showHost(file.modelID.value_or(usualHost));
    showPeriod(Language->activityui.activity_LimitMission);
    const int chapter_id = file.chapters.empty() ? 0 : file.chapters.back();
    const ChapterRow* chapter = ConfigData->st_chapter.find(chapter_id);
    onCaptionedTap("Button_goto", [=] {
        chapter ? offerToMove(*chapter) : logLine(Language->activityui.activity_Chapter.not_chapter_table(chapter_id));
    });
    if (!chapter) return;
    showPicture("Image_bg", posterOf(chapter_id));
    showPicture("Image_title", titleOf(chapter_id));
    uimap.text("Text_waitTime").setText(formatted("{}", chapter->customer_time));
    uimap.text("Text_customerNum").setText(formatted("{}-{}", chapter->customer_num_min, chapter->customer_num_max));
    uimap.text("Text_goldNum")
        .setText(formatted("{}-{}", chapters::purseOf(*chapter), chapters::fullestPurseOf(*chapter)));
}

// ---- the contest ----

ContestView::ContestView(std::string_view layout, int active_id) : ActivityPage(layout, active_id) {
    showHost();
    const auto updateEptNum = [this] {
        uimap.text("Text_eptnum").setText(std::to_string(PropData->getPropNums(ASSIGN_CHAPTER_EPTID)) + "pt");
    };
    updateEptNum();
    listenTo(*this, QvEvent::updatePropExchangeCurrency, updateEptNum);
    listenTo(*this, QvEvent::GetSelfRank, [this](const wire::SGetSelfRank& own) {
        if (own.rank_type() != ASSIGN_CHAPTER_RANKID) return;
        uimap.text("Text_rank").setText(std::to_string(own.has_rank() ? own.rank() : 1));
    });
    askForOwnRank(ASSIGN_CHAPTER_RANKID);
}

void ContestView::joinLimitMission() { QvEventCenter->DispichEvent(QvEvent::checkOtherActivity, LIMIT_MISSION); }

AssignChapterLiveLayer::AssignChapterLiveLayer(int active_id)
    : ContestView("ActivityUI/Node_designatedChapter", active_id) {
    if (file.iconID) {
        showPicture("Image_bg", posterOf(*file.iconID));
        showPicture("Image_title", titleOf(*file.iconID));
    }
    onCaptionedTap("Button_goto", [this] { setChapter(); });
    onCaptionedTap("Button_reward", joinLimitMission);
}

void AssignChapterLiveLayer::setChapter() {
    const ChapterRow* chapter = file.chapters.empty() ? nullptr : ConfigData->st_chapter.find(file.chapters.front());
    if (!chapter) return MoveMessage->show(Language->not_open);
    if (const std::string obstacle = obstacleTo(*chapter); !obstacle.empty()) return MoveMessage->show(obstacle);
    if (file.chapters.size() > 1) return Ways::chapters();
    ask(Language->activityui.activity_AssignChapter.set_chapter(chapter->chapter_name),
        [chapter] { requests::setChapter(chapter->chapter_id); });
}

AssignChapterOverLayer::AssignChapterOverLayer(int active_id)
    : ContestView("ActivityUI/Node_designatedChapter1", active_id) {
    showPicture("Image_background", "UI/activityUI/HD_jiangbei.png");
    if (file.posterID) showPicture("Image_background", posterOf(*file.posterID));
    uimap.text("Text_tip").setText(Language->activityui.activity_AssignChapter.over_title_chapter);
    fitWidth(uimap.text("Text_tip"), widestTip);
    onCaptionedTap("Button_goto", joinLimitMission);
}

ActivityAssignChapter::ActivityAssignChapter(int active_id) {
    const auto joinOverLayer = [this, active_id] {
        if (Node* live = child("live")) live->removeFromParent();
        addChild(make<AssignChapterOverLayer>(active_id));
    };
    const std::int64_t end = DyActivity->endOfPlay(active_id);
    if (ServerTime->getTime() >= end) {
        joinOverLayer();
        return;
    }
    const auto live = make<AssignChapterLiveLayer>(active_id);
    live->setName("live");
    addChild(live);
    countDown(*this, end, [](std::int64_t) {}, joinOverLayer);
}
