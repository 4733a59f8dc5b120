#include "app/Activity/ActivityLayer.h"

#include <algorithm>
#include <cmath>

#include "activity.pb.h"
#include "app/DataCenter/DyPersent.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/QvWidget/TabColumn.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/ActivityEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/models/ActivityFiles.h"
#include "app/net/NetEngine.h"
#include "app/public/Countdown.h"
#include "app/public/QvSound.h"
#include "app/public/ServerTime.h"
#include "app/public/boards/Showcase.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/money/TopCurrencyNode.h"
#include "app/texts/ActivityTexts.h"
#include "engine/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

namespace {

// Korea's calendar is far down the column, so the hub opens at it until the player has signed in today.
const Offer offer(Ways::activities, [](int active_type) {
    const bool calendarWaits = edition().signsInByMonth && DyPersent->isOpenMainSign();
    opens<ActivityLayer>(!active_type && calendarWaits ? EVERY_DAY_SIGN : active_type);
});

constexpr double tabHeight = 90, titleBar = 80, widestCaption = 118, iconWidth = 48;
constexpr Vec2 iconPlace{-62, 3}, captionPlace{24, 3}, redPointPlace{82, 28};
constexpr int reportedPage = 23;

// Returns the distance between tabs. If they don't all fit, the column ends in half a tab, which shows that there are
// more.
double tabPitchIn(double height, std::size_t count) {
    const double whole = std::floor(height / tabHeight);
    return static_cast<double>(count) <= whole ? tabHeight : height / (whole + 0.5);
}

// Activities for spending gold and for spending diamonds have the same type, and can run at the same time.
bool countsGold(int active_id) {
    const ActivityFile* file = DyActivity->getJsonData(active_id);
    return file && file->costType == PROP_GOLD_ID;
}

ImageCheckBoxModule::Entry makeTab(const DyActivityModule::ActiveData& active, bool odd) {
    const int active_type = active.active_type;
    const std::string art = odd ? "UI/activityUI/XFLB_qieye" : "UI/activityUI/XFLB_qieye01";
    const auto normal = make<Image>(art + ".png"), selected = make<Image>(art + "liang.png");
    for (const auto& face : {normal, selected}) {
        face->setTouchEnabled(true);
        face->setName("Tab_" + std::to_string(active_type));
    }
    const bool gold = countsGold(active.active_id);
    const auto caption = [=](bool lit) {
        const auto word = make<Image>(getActivityCheckBoxImgPath(active_type, gold, lit));
        word->setScale(widestCaption / std::max(word->size().width, widestCaption));
        word->setPosition(captionPlace);
        return word;
    };
    const auto tab = ImageCheckBox->initOneCheckBox(normal, selected, caption(false), caption(true));
    const auto icon =
        make<Image>(gold ? IconPath->getPropIcon(PROP_GOLD_ID) : formatted("UI/activityUI/tab/{}.png", active_type));
    icon->setScale(iconWidth / icon->size().width);
    icon->setPosition(iconPlace);
    tab.node->addChild(icon);
    return tab;
}

}  // namespace

ActivityLayer::ActivityLayer(int active_type) : chosen{.active_type = active_type} {
    setName("ActivityLayer");
    load("ActivityUI/ActivityUI");
    closesOn("Button_guanbi", backKey, atOnce);
    TopCurrencyNode->initCurrencyNode(&uimap["FileNode_currency"]);
    Node& column = uimap["Node_column"];
    column.setPosition(showcase::railIndent(), column.position().y);
    ScrollView& list = uimap.scroll("ScrollView_1");
    list.setSize({list.size().width, size().height - titleBar});

    on(QvEvent::ActivityListChange, [this] { fetchStaleFiles(); });
    on(QvEvent::updateActivityRedPoint, [this] { showRedPoints(); });
    on(QvEvent::updatePayActivity, [this] { showRedPoints(); });
    on(QvEvent::checkOtherActivity, [this](int type) { chooseType(type); });
    whenEntered([] {
        SDKCenter->reportPage(reportedPage);
        Define->Activity_ToPay = true;
    });
    whenLeft([this] {
        if (!queue.empty()) waiting.hide();
        Define->Activity_ToPay = false;
        QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, ACTIVITY_REDPOINT);
        QVutil->clearCache();
    });
    NetEngine->sendMessage(wire::CActiveList());
}

// ---- the files ----

void ActivityLayer::fetchStaleFiles() {
    const bool fetching = !queue.empty();
    failed.clear();
    for (const auto& [id, active] : DyActivity->actives) {
        if (DyActivity->checkDownLoad(active) && !std::ranges::count(queue, active)) queue.push_back(active);
    }
    if (fetching) return;
    if (queue.empty()) return buildTabs();
    waiting.show(WaitingLayerModule::TYPE_CONNECT_ING);
    fetchNext();
}

void ActivityLayer::fetchNext() {
    ActivityFiles->loadJson(queue.front(), [this, alive = Weak<Node>(this)](bool stored) {
        if (!alive || !isRunning()) return;
        if (!stored) failed.insert(queue.front().active_id);
        queue.pop_front();
        if (!queue.empty()) return fetchNext();
        waiting.hide();
        buildTabs();
        if (failed.size() == DyActivity->actives.size()) Alert->show(Language->activityui.file_download_fail);
    });
}

// ---- the tabs ----

void ActivityLayer::buildTabs() {
    takeOffered();
    placeTabs();
    showRedPoints();
    rebuildAtNextStart();
    if (!tabs.empty()) select(positionOfChosen());
}

// Takes over the list of open activities. Those that were listed before keep their pages.
void ActivityLayer::takeOffered() {
    std::vector<Tab> former = std::exchange(tabs, {});
    for (const ActiveData& active : DyActivity->getOpenActivityIds()) {
        if (failed.contains(active.active_id)) continue;
        Tab& tab = tabs.emplace_back(Tab{active});
        const auto same = std::ranges::find(former, active, &Tab::active);
        if (same != former.end()) tab.page = std::exchange(same->page, {});
    }
    for (const Tab& ended : former) {
        if (ended.page) ended.page->removeFromParent();
    }
}

void ActivityLayer::placeTabs() {
    ScrollView& list = uimap.scroll("ScrollView_1");
    list.removeAllChildren();
    std::vector<ImageCheckBoxModule::Entry> entries;
    for (Tab& tab : tabs) {
        const auto& node = entries.emplace_back(makeTab(tab.active, entries.size() % 2 == 0)).node;
        const auto redPoint = make<Image>(IconPath->getRedPintIcon());
        redPoint->setName("Image_tip_" + std::to_string(tab.active.active_type));
        redPoint->setPosition(redPointPlace);
        tab.redPoint = redPoint.get();
        node->addChild(redPoint);
        node->setPosition(list.size().width / 2, 0);
        list.addChild(node);
    }
    stackTabs(list, tabPitchIn(list.size().height, tabs.size()));
    const auto choose = [this](int position) { showPage(tabs[static_cast<std::size_t>(position - 1)]); };
    group = ImageCheckBox->initGroup(std::move(entries), choose, true, ImageCheckBoxModule::CHECKBOX);
}

void ActivityLayer::rebuildAtNextStart() {
    std::set<std::int64_t> starts;
    for (const auto& [id, active] : DyActivity->actives) {
        if (!DyActivity->isActivityOpenOfId(id)) starts.insert(active.start_time + 1);
    }
    if (starts.empty()) return stopCountdown(*this);
    countDown(*this, *starts.begin(), [](std::int64_t) {}, [this] { fetchStaleFiles(); });
}

// Returns the tab to show once the list has changed: the same activity as before, else the last of its type, else the
// first tab.
int ActivityLayer::positionOfChosen() const {
    int position = 0, best = 1;
    for (const Tab& tab : tabs) {
        ++position;
        if (tab.active.active_type != chosen.active_type) continue;
        if (tab.active.active_id == chosen.active_id) return position;
        best = position;
    }
    return best;
}

void ActivityLayer::showRedPoints() {
    for (const Tab& tab : tabs) tab.redPoint->setVisible(DyActivity->checkRedPoint(tab.active.active_type));
}

void ActivityLayer::chooseType(int active_type) {
    const auto tab = std::ranges::find(tabs, active_type, [](const Tab& any) { return any.active.active_type; });
    if (tab == tabs.end()) return MoveMessage->show(Language->not_open);
    select(static_cast<int>(tab - tabs.begin()) + 1);
}

void ActivityLayer::select(int position) {
    ScrollView& list = uimap.scroll("ScrollView_1");
    const double height = list.size().height, hidden = list.innerSize().height - height;
    const double below = (position + 0.5) * tabPitchIn(height, tabs.size()) - height;
    if (hidden > 0) list.jumpToPercent(100 * std::clamp(below / hidden, 0.0, 1.0));
    ImageCheckBox->setSelectIndex(group, position);
}

// ---- the pages ----

void ActivityLayer::showPage(Tab& tab) {
    chosen = tab.active;
    const bool started = !chosen.active_id || DyActivity->isActivityOpenOfId(chosen.active_id);
    if (const auto page =
            !tab.page && started ? ActivityPage::of(chosen.active_type, chosen.active_id, *this) : nullptr) {
        uimap["Node_pages"].addChild(page);
        tab.page = page;
    }
    for (const Tab& any : tabs) {
        if (any.page) any.page->setVisible(&any == &tab);
    }
    if (!tab.page) return MoveMessage->show(Language->not_open);
    tab.page->openUpdate();
    if (tab.page->mode_id) QvSound->PlayJapanPetSound(tab.page->mode_id, PetVoice::activity);
}
