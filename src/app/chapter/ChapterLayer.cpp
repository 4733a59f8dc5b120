#include "app/chapter/ChapterLayer.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/RoleData.h"
#include "app/IconPath.h"
#include "app/JapanUI/HelpButtonNode.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/RestaurantEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/CTGuideManage.h"
#include "app/public/Requests.h"
#include "app/public/ScreenShape.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/items/HoldTip.h"
#include "app/public/story/StoryNode.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ActivityTexts.h"
#include "app/texts/RestaurantTexts.h"
#include "engine/Log.h"
#include "engine/Strings.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Bars.h"
#include "rules/formulas/Chapters.h"
#include "rules/formulas/Tastes.h"
#include "scene.pb.h"

using namespace engine;

namespace {

const Offer offer(Ways::chapters, opens<ChapterLayer>);

constexpr int chapterPage = 24;
constexpr double cornerAside = 60;  // from the screen's side edges to the buttons in the upper corners
constexpr Size cardRoom{332, 572};
constexpr double pressedScale = 0.9, nameWidth = 204, sideMargin = 54, valueMargin = 8;
constexpr double largestCards = 1.14;  // the scale at which a tablet still shows three whole cards
constexpr Color lockedTint{130, 125, 135}, noTint{255, 255, 255};

// Whether the chapter is in the list. A limited chapter is there only while an activity offers it.
bool isListed(const ChapterRow& chapter) { return chapter.act != 1 || DyActivity->offersChapter(chapter.chapter_id); }

chapters::Lock lockOf(const ChapterRow& chapter) {
    return chapters::lockOf(chapter, RoleData->player_info.ct_level, RoleData->player_info.level);
}

void showPicture(Image& image, const std::string& folder, int number, bool locked) {
    const std::string path = "UI/chapterUI/" + folder + "/" + std::to_string(number) + ".png";
    image.load(IconPath->ifThere(path));
    image.setTint(locked ? lockedTint : noTint);
}

}  // namespace

ChapterLayer::ChapterLayer() {
    QvEventCenter->DispichEvent(QvEvent::pauseEventListener);
    loadCentered("ChapterUI/Node_chapterBG");
    CTGuideManage->initGuideOnChapterLayer(uimap, *this);
    closesOn("Button_guanbi", backKey);
    initChapterView();
    Node& closeButton = uimap["Button_guanbi"];
    // The close button stands in the screen's corner, however wide the screen is.
    const Vec2 corner{size().width / 2 / uimap.root->scale().x - cornerAside, closeButton.position().y};
    closeButton.setPosition(corner);
    addHelpButton(*uimap.root, RUN_HELP, {-corner.x, corner.y});

    CellList& cards = CellList::of(uimap["ScrollView_chapter"]);
    on(QvEvent::UpdataChapterIcon, [&cards] {
        cards.refresh();
        if (NetEngine->answeredRequest<wire::CSetChapter>())  // not when a chapter has ended with its activity
            StoryNode->showChapterStory(RoleData->player_info.chapter_id);
    });
    on(QvEvent::UpdateChapterUI, [&cards] {
        if (RoleData->player_info.hasFinishedGuide()) cards.refresh();
    });
    whenEntered([] { SDKCenter->reportPage(chapterPage); });
    whenLeft([] { QvEventCenter->DispichEvent(QvEvent::resumeEventListener); });
    showEffect();
}

void ChapterLayer::OpenChapterFunc(int chapter_id, bool guide) {
    const ChapterRow* chapter = ConfigData->st_chapter.find(chapter_id);
    if (!chapter || chapter_id == RoleData->player_info.chapter_id) return;
    if (lockOf(*chapter) == chapters::Lock::restaurantLevel) return MoveMessage->show(Language->not_enough_ctlevel);
    if (lockOf(*chapter) == chapters::Lock::playerLevel) return MoveMessage->show(Language->not_enough_playlevel);
    if (guide) return requests::setChapter(chapter_id);
    const std::string& name = chapter->chapter_name;
    ask(chapter->act == 1 ? Language->activityui.activity_Chapter.isAct_Open_chapter(name)
                          : Language->chapter.is_Onchapter_open(name),
        [chapter_id] { requests::setChapter(chapter_id); });
}

LayoutMap ChapterLayer::CheckGuide() const {
    const int place = placeOf(taughtChapter);
    return place < 0 ? LayoutMap() : CellList::of(uimap["ScrollView_chapter"]).bringIntoSight(place);
}

// ---- the cards ----

void ChapterLayer::initChapterView() {
    for (const ChapterRow& chapter : ConfigData->st_chapter)
        if (isListed(chapter)) listed.push_back(&chapter);
    const auto fill = [this](const LayoutMap& card, const ChapterRow* chapter) { setChapterCell(card, *chapter); };
    Node& view = uimap["ScrollView_chapter"];  // as wide as the screen
    const double scale = std::min(size().height / phoneHeight, largestCards);
    view.setSize({size().width, view.size().height * scale});
    view.setPosition(-size().width / 2, view.position().y * scale);
    fillList(view, "ChapterUI/Node_chapter", listed, fill,
             {.cell = {cardRoom.width * scale, cardRoom.height * scale}, .margin = sideMargin, .scale = scale})
        .bringIntoSight(std::max(0, placeOf(RoleData->player_info.chapter_id)));
}

int ChapterLayer::placeOf(int chapter_id) const {
    const auto found = std::ranges::find(listed, chapter_id, &ChapterRow::chapter_id);
    return found == listed.end() ? -1 : static_cast<int>(found - listed.begin());
}

void ChapterLayer::setChapterCell(const LayoutMap& card, const ChapterRow& chapter) {
    const bool current = chapter.chapter_id == RoleData->player_info.chapter_id;
    card["Image_stay"].setVisible(current);
    card["Image_open"].setVisible(current);
    card["Image_tittleBg1"].setVisible(!current);
    card["Image_tittleBg2"].setVisible(current);
    for (const char* title : {"Text_chapterNmae1_M", "Text_chapterNmae2_M"}) {
        card.text(title).setText(chapter.chapter_name);
        fitWidth(card.text(title), nameWidth);
    }
    const bool locked = lockOf(chapter) != chapters::Lock::open;
    showPicture(card.image("Image_chapter"), "chapter", chapter.chapter_pic, locked);
    showPicture(card.image("Image_chapter_di"), "chapterbg", chapter.chapter_bg, locked);
    const auto [level, ofPlayer] = chapters::badgeOf(chapter);
    card.text("Text_limitlvl_M").setText(std::to_string(level));
    card.image("Image_limitlvl_di")
        .load(ofPlayer ? "UI/resInformationUI/CTinfo_playerlvl1.png" : "UI/MainUI/MainUI_explv.png");

    Widget& place = card.widget("Image_chapter");
    place.setScale(1);
    place.setTouchEnabled(true);
    place.onTouch([chapter_id = chapter.chapter_id](const TouchEvent& event) {
        if (event.name != TouchEvent::moved) event.target.setScale(event.name == TouchEvent::began ? pressedScale : 1);
        if (event.name == TouchEvent::ended) OpenChapterFunc(chapter_id);
    });
    showGuests(card, chapter);
    showTastes(card, chapter);
}

void ChapterLayer::showGuests(const LayoutMap& card, const ChapterRow& chapter) {
    const auto& text = Language->chapter;
    const auto show = [&](const char* row, const std::string& value, const std::string& meaning) {
        Label& label = QVutil->createMap(card[row]).text("Text_num");
        label.setText(value);
        fitWidth(label, card[row].size().width - valueMargin);
        explainOnHold(*this, card.widget(row), meaning);
    };
    show("Image_time", text.open_people_time(chapter.customer_time), text.guke_find_time);
    const int fewest = chapter.customer_num_min, most = chapter.customer_num_max;
    show("Image_customer", fewest == most ? text.open_people_exactly(most) : text.open_people(fewest, most),
         text.guke_num);
    show("Image_gold", formatted("{}-{}", chapters::purseOf(chapter), chapters::fullestPurseOf(chapter)),
         text.guke_have_gold);
}

void ChapterLayer::showTastes(const LayoutMap& card, const ChapterRow& chapter) {
    const auto& text = Language->chapter;
    const auto ranges = tasteRanges(chapter);
    const auto show = [&](const char* name, Taste taste, const auto& meaning) {
        const auto [min, max, add] = ranges[taste];
        const LayoutMap row = QVutil->createMap(card[name]);
        auto& bar = row.get<LoadingBar>("LoadingBar_1");
        const int start = tasteBarPercent(min);
        bar.setPercent(std::min(tasteBarPercent(max - min), 100 - start));
        bar.setPosition(row["Image_di"].position() + Vec2{bar.size().width * start / 100, 0});
        row.text("Text_range").setText(formatted("{}-{}", min, max));
        explainOnHold(*this, card.widget(name), meaning(min, max, add, "%"));
    };
    show("Image_sour", SOUR, text.get_suan_tips);
    show("Image_sweet", SWEET, text.get_tian_tips);
    show("Image_spcy", SPICY, text.get_la_tips);
    show("Image_sault", SALTY, text.get_xian_tips);
    show("Image_flesh", FRESH, text.get_fresh_tips);
}
