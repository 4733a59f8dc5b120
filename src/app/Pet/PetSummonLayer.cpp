#include "app/Pet/PetSummonLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/JapanUI/HelpButtonNode.h"
#include "app/Language.h"
#include "app/Pet/PetShowLayer.h"
#include "app/QVutil.h"
#include "app/QvWidget/TabGroup.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/ActivityEvents.h"
#include "app/events/PetEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/QvSound.h"
#include "app/public/WayOut.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/money/TopCurrencyNode.h"
#include "engine/Platform.h"
#include "engine/audio/Audio.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/WebView.h"
#include "pet.pb.h"
#include "rules/formulas/Pets.h"

using namespace engine;

namespace {

const Offer offer(Ways::recruitment, opens<PetSummonLayer>);

constexpr int recruitmentPage = 27;
constexpr int many = 10;
constexpr const char *summonerFile = "battle/SUMMON/SUMMON.json", *summonerAtlas = "battle/SUMMON/SUMMON.atlas";
constexpr std::size_t resultsOfAGreatCall = 4;
constexpr double dotStep = 21.2;
constexpr Color enough{90, 55, 34}, tooFew{214, 69, 56};
constexpr double faceWidth = 58, faceStep = 64;

// Takes over the results of the last draw. Of several copies of a new pet only the first counts as new. Pets that the
// tables don't know are left out, as they can't be shown.
std::vector<DefineModule::SummonResult> takeResults() {
    std::vector<DefineModule::SummonResult> results;
    for (const auto& [kind, id] : std::exchange(PetData->Local_Summon_PetId, {})) {
        const int pet_id = kind == RW_ICON_RIM ? pets::petOfSkin(id) : id;
        if (!ConfigData->st_pet.find(pet_id)) continue;
        if (kind == RW_ICON_RIM)
            results.push_back({.pet_id = pet_id, .have_key = true, .skin_id = id});
        else
            results.push_back({.pet_id = id, .have_key = PetData->Local_New_PetId.erase(id) == 0});
    }
    PetData->clearNewPetData();
    return results;
}

}  // namespace

PetSummonLayer::PetSummonLayer() {
    QVutil->clearCache();
    load("RecruitmentUI/Scene_recruitment");
    TopCurrencyNode->initCurrencyNode(&uimap["FileNode_9"]);
    addHelpButton(uimap["Node_top"], PET_SUMMON_HELP, DyHelperModule::TOP_NODE_POS);
    for (const char* shade : {"Image_zhezhaol", "Image_zhezhaor"}) uimap[shade].setVisible(edition().shadesPools);
    if (const auto summoner =
            IconPath->checkFile(summonerAtlas) ? Skeleton::load(summonerFile, summonerAtlas) : nullptr) {
        uimap["Image_kid"].addChild(summoner);
        summoner->set("wait", true);
        SummonSmall = summoner;
    }
    bindControls();
    listen();
    initPageView();
    initLeftCheckBox();
    scrollToPageOfIndex(0);
}

void PetSummonLayer::bindControls() {
    closesOn("Button_guanbi", backKey, atOnce);
    onTap(QVutil->createMap(uimap["Image_zhaohuan"])["Button_blueadd"], [] { Ways::giftShop(LB_CORGI); });
    onTap(uimap["Button_recuit"], [this] { askFor(1, Language->is_summon_one); });
    onTap(uimap["Button_recuit10"], [this] { askFor(many, Language->is_summon_ten); });
    onEachTap(uimap["Button_fanye1"], [this] { scrollToPageOfIndex(showPageIndex - 1); });
    onEachTap(uimap["Button_fanye2"], [this] { scrollToPageOfIndex(showPageIndex + 1); });
    uimap.widget("Button_populartip").onTouch([this](const TouchEvent& event) {
        if (event.isLifted()) showRates();
    });
    markWayOut(uimap["TouchOverLayer"]);  // while it blocks touches, Escape does nothing either
}

void PetSummonLayer::listen() {
    on(QvEvent::UpdataZhaoPinView, [this] { UpdataZhaoPinView(); });
    on(QvEvent::UpdataSummonInfoView, [this] { UpdataSummonInfoView(); });
    on(QvEvent::ActivityListChange, [this] { showFavoured(); });
    on(QvEvent::ActivityFileRead, [this] { showFavoured(); });
    whenEntered([] {
        QvEventCenter->DispichEvent(QvEvent::pauseEventListener);
        QvSound->ChangeMusic(QvSound->music.bgm_summon);
        Define->OnSummonLayer = true;
        SDKCenter->reportPage(recruitmentPage);
    });
    whenLeft([] {
        Define->OnSummonLayer = false;
        PetData->clearAllBrak();
        QvEventCenter->DispichEvent(QvEvent::resumeEventListener);
        QvSound->PlayBgmForMain();
        QVutil->clearCache();
    });
}

// ---- the pools ----

void PetSummonLayer::initPageView() {
    auto& pages = uimap.get<PageView>("PageView_1");
    for (const SummonRow& row : ConfigData->st_summon) {
        const int id = row.summonpool_id;
        if (!pageIds.empty() && pageIds.back() == id) continue;
        if (!recruitment::isOpen(ConfigData->st_summon.find(id), RoleData->player_info.ct_level)) continue;
        const auto page = make<Widget>();
        const auto poster = make<Image>(IconPath->getSumnmonBg(id));
        poster->setPosition(pages.size().width / 2, pages.size().height / 2);
        page->setSize(pages.size());
        page->addChild(poster);
        pages.addPage(page);
        pageIds.push_back(id);
    }
    pages.setTouchEnabled(!edition().recruitsByTabs);
    pages.onTurned([this, &pages] { scrollToPageOfIndex(pages.currentPage()); });

    Node& strip = uimap["Image_rolldi"];
    strip.setVisible(!edition().recruitsByTabs && pageIds.size() > 1);
    for (int page = 0; page < std::ssize(pageIds); ++page) {
        const auto dot = make<Image>("UI/recruitmentUI/ZP_roll1.png");
        dot->setPosition(dotOf(page));
        strip.addChild(dot);
    }
}

Vec2 PetSummonLayer::dotOf(int page) const {
    const Size strip = uimap["Image_rolldi"].size();
    return {strip.width / 2 + dotStep * (page - (std::ssize(pageIds) - 1) / 2.0), strip.height / 2};
}

// The last tab is kept for events, and has no pool.
void PetSummonLayer::initLeftCheckBox() {
    uimap["Node_tabs"].setVisible(edition().recruitsByTabs);
    const std::vector<std::string_view> names{"recuit", "hunt", "rent"};
    const auto tabs = makeTabGroup(uimap, names);
    tabs->setSelect(1);
    tabs->addSubChangeCallback([this, &group = *tabs, last = std::ssize(names)](int tab) {
        if (tab - 1 == showPageIndex) return;
        if (tab != last && tab <= std::ssize(pageIds)) return scrollToPageOfIndex(tab - 1);
        MoveMessage->show(Language->not_open);
        group.setSelect(showPageIndex + 1);
    });
}

void PetSummonLayer::scrollToPageOfIndex(int index) {
    const int pages = static_cast<int>(pageIds.size());
    if (index >= 0 && index < pages) {
        showPageIndex = index;
        if (auto& view = uimap.get<PageView>("PageView_1"); view.currentPage() != index) view.turnTo(index);
    }
    uimap["Image_roll"].setPosition(dotOf(showPageIndex));
    uimap["Button_fanye1"].setVisible(!edition().recruitsByTabs && showPageIndex > 0);
    uimap["Button_fanye2"].setVisible(!edition().recruitsByTabs && showPageIndex + 1 < pages);
    showFavoured();
    UpdataZhaoPinView();
}

// In Japan the publisher has to state the chances on a web page of his own. On a desktop the game can't tell whether a
// browser has opened it, so the game's own table opens too.
void PetSummonLayer::showRates() {
    if (edition().ratesAreWebPage) {
        const std::string page = platform.global("origin_info")["publisher"].text() + "/staff";
        if (WebView::isOffered()) return Ways::notice(page);
        platform.openBrowser(page);
    }
    Ways::summonRates(pool() ? pool()->summonpool_id : 0);
}

// Shows the pets whose chances in this pool are raised at the moment.
void PetSummonLayer::showFavoured() {
    std::vector<int> favoured = DyActivity->favouredPets();
    std::erase_if(favoured, [rates = ConfigData->st_summon_rate.find(pool() ? pool()->summonpool_id : 0)](int pet_id) {
        return std::ranges::none_of(rates, [=](const auto& row) { return pets::petOfSkin(row.pet_id) == pet_id; });
    });
    uimap["Node_favoured"].setVisible(!favoured.empty());
    Node& faces = uimap["Node_faces"];
    faces.removeAllChildren();
    double x = 0;
    for (const int pet_id : favoured) {
        const auto face = make<Image>(IconPath->PetHeadIcon(pet_id));
        face->setScale(faceWidth / face->size().width);
        face->setPosition(std::exchange(x, x + faceStep), 0);
        faces.addChild(face);
    }
}

// ---- the price ----

const SummonRow* PetSummonLayer::pool() const {
    return pageIds.empty() ? nullptr : &ConfigData->st_summon.find(pageIds[showPageIndex]).front();
}

Price PetSummonLayer::tickets(int count) const {
    return pool() ? Price{pool()->prop1, std::int64_t{pool()->prop_num1} * count} : Price{ITEM_SUMMON_TICKET, count};
}

void PetSummonLayer::UpdataZhaoPinView() {
    const int ticket = tickets(1).prop_id;
    for (const char* holder : {"Image_zhaohuan", "Image_cost_quan", "Image_cost_quan2"})
        QVutil->createMap(uimap[holder]).image("Image_icon").load(IconPath->getPropIcon(ticket));
    uimap.text("Text_zhaohuannum").setText(std::to_string(PropData->getPropNums(ticket)));
    for (const auto& [holder, price] :
         {std::pair{"Image_cost_quan", tickets(1)}, {"Image_cost_quan2", tickets(many)}}) {
        Label& amount = QVutil->createMap(uimap[holder]).text("Text_num");
        amount.setText(std::to_string(price.amount));
        amount.setColor(price.isAffordable() ? enough : tooFew);
    }
}

void PetSummonLayer::askFor(int count, const std::string& question) {
    if (!pool()) return MoveMessage->show(Language->not_open);
    ask(*this, question, [this, count, favoured = DyActivity->favouredPets()] { SummonBtnCallFunc(count, favoured); });
}

void PetSummonLayer::SummonBtnCallFunc(int count, const std::vector<int>& favoured) const {
    if (pool()->prop2 && !checkPrice({pool()->prop2, std::int64_t{pool()->prop_num2} * count})) return;
    if (!tickets(count).isAffordable()) return FastSkipHelper->skipLB(Language->not_summon_book, LB_PINK);
    // Pets that the player got in other ways before must not count as new in this draw.
    PetData->Local_New_PetId.clear();
    PetData->clearAllBrak();
    wire::CPetSummon request;
    request.set_pool_id(pool()->summonpool_id);
    request.set_num(count);
    request.mutable_favoured()->Add(favoured.begin(), favoured.end());
    NetEngine->sendMessage(request);
}

// ---- the call ----

void PetSummonLayer::UpdataSummonInfoView() {
    const auto& results = Define->TenSummonData = takeResults();
    if (results.empty()) return;
    audio.playEffect(QvSound->sounds.sound_summon);
    const char* call = results.size() >= resultsOfAGreatCall ? "summon02" : "summon01";
    if (!SummonSmall || !SummonSmall->hasAnimation(call)) return PetShowLayer::showDraw(results);

    uimap["TouchOverLayer"].setVisible(true);
    SummonSmall->set(call);
    SummonSmall->whenEnded([this](auto&) {
        after(0, [this] {
            if (!uimap["TouchOverLayer"].isVisible()) return;
            uimap["TouchOverLayer"].setVisible(false);
            SummonSmall->set("wait", true);
            PetShowLayer::showDraw(Define->TenSummonData);
        });
    });
}

// Ignores the back key until the pets that were paid for are shown.
void PetSummonLayer::dismiss() {
    if (!uimap["TouchOverLayer"].isVisible()) ScreenLayer::dismiss();
}
