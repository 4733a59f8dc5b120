// Each step is one case of a switch: stage.talk, stage.note or lead(target, action, next). Targets are looked up in
// every frame, so steps hold no positions. Their texts are in res/data/guide/: one table per edition, and one for
// Japan's lessons.
#include "app/CTGuide/CTGuide.h"

#include <algorithm>

#include "app/CTAdorn/CTDressUpLayer.h"
#include "app/CTGuide/GuideFilms.h"
#include "app/CTGuide/HandLayer.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/MainUI/MainScene.h"
#include "app/MainUI/ResLevelUpLayer.h"
#include "app/MapTile/LoadingLayer.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/models/AdornSaving.h"
#include "app/net/NetEngine.h"
#include "app/public/Announcements.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/ServerTime.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/story/StoryNode.h"
#include "app/texts/GuideTexts.h"
#include "engine/files/Settings.h"
#include "engine/scene/Loop.h"
#include "player.pb.h"

using namespace engine;

namespace {

constexpr int checkpoints[] = {0,  1,  2,   5,    7,    9,    11,   15,   17,   30,   32,  55,
                               60, 63, 800, 1000, 1090, 1130, 1150, 1170, 2000, 2030, 5000};
constexpr int mostRepeats = 3;   // from one checkpoint
constexpr double rowTime = 0.5;  // seconds until the row of features has come out
constexpr int waitingForGuests = 44;
constexpr int longestWatch = 180;   // seconds; if no guest pays, the player has to be able to find out why
constexpr int lastTaughtLevel = 3;  // of the restaurant, in Japan
constexpr int furnishedLevel = 4;   // of the restaurant; nobody gets there without decorating

bool isStaffed(std::size_t place) {
    const auto& team = PetManagerData->PetTeam;
    return place <= team.size() && team[place - 1].pet_data;
}

// A condition for the steps from `from` to just before `below`. If it isn't met, the tutorial goes back to `step`,
// which brings it about.
struct Need {
    int from, below, step;
    bool (*isMet)();
};
constexpr Need needs[] = {
    {7, 30, 5, [] { return isStaffed(1); }},
    {9, 30, 7, [] { return isStaffed(2); }},
    {11, 30, 9, [] { return isStaffed(3); }},
    {15, 30, 11, [] { return MenuData->mainMenuData.contains(taught::firstDish); }},
    {17, 30, 15, [] { return MenuData->mainMenuData.contains(taught::secondDish); }},
    {32, 33, 30,
     [] {
         const MissionStateData* first = MissionData->getOneMissionData(taught::mission);
         return !first || first->is_get();
     }},
    {55, 60, 32, [] { return MenuData->findFood(taught::firstDish, taught::developedSlot) != nullptr; }},
    {60, 63, 55, [] { return MenuData->isMainMenuGridId(taught::firstDish, taught::developedSlot); }},
};

template <class Layer>
Layer* layerOn(const Node& parent) {
    for (const auto& child : parent.children())
        if (auto* layer = dynamic_cast<Layer*>(child.get())) return layer;
    return nullptr;
}

// Whether the server has answered everything, and the map has been built.
bool isQuiet() {
    return NetEngine->checkWaitingCount() && !AdornSaving->isUnderWay() &&
           !layerOn<LoadingLayer>(*Loop::current()->scene());
}

}  // namespace

CTGuide::CTGuide() {
    stage.whenLost = [this] {
        if (value() >= TwoLevel_Guide) return emptyCart(), stage.clear();  // a lesson begins again on the next visit
        MoveMessage->show(Language->guideui.guide_fail + std::to_string(value()));
        repeatFrom(*std::prev(std::ranges::upper_bound(checkpoints, value())));
    };
    // The map was rebuilt: the restaurant has grown, or the player has come home and it may have grown meanwhile.
    listening.on(QvEvent::MapEnterFinish, [this] {
        if (value() == UpLevel_Guide && home) checkGuide();
    });
    listening.on(QvEvent::ResLevelUp, [](int) { endAtLastTaughtLevel(); });
}

// ---- from step to step ----

int& CTGuide::value() { return RoleData->player_info.guide; }

void CTGuide::report(int checkpoint) {
    wire::CSetGuide request;
    request.set_guide(checkpoint);
    NetEngine->sendMessage(request);
}

CTGuide::Then CTGuide::to(int next) {
    return [this, next] { value() = next, checkGuide(); };
}

CTGuide::Then CTGuide::checkpoint(int next) {
    return [this, next] { report(next), to(next)(); };
}

void CTGuide::lead(GuideTarget target, Then action, Then next, Pointing how) {
    stage.hand(std::move(target), [action, next] { action(), next(); }, how);
}

// Points at a button in the row of features. If the row is hidden, the player is first led to the button that shows it.
void CTGuide::leadIntoRow(const char* button, Then open, Then next, int caption) {
    const auto pointInRow = [=, this](bool typed) {
        lead(home[button], open, next, {.caption = caption, .delay = rowTime, .typed = typed});
    };
    if (home->getManageBtnPos()) return pointInRow(true);
    lead(
        home["Button_manadge"], [this] { home->ManageBtnTouchFunc(); }, [pointInRow] { pointInRow(false); },
        {.caption = caption});
}

void CTGuide::checkGuide(bool entered) {
    endAtLastTaughtLevel();
    if (!home || value() >= Finished || FriendData->isVisiting()) return;
    Close_On_Login |= entered;
    if (value() > 0) return stage.wait(isQuiet, [this] { runStep(); });
    if (home->child("Opening")) return;
    const auto begin = [this] {
        home->setDisTouchLayer(false);
        checkGuide();
    };
    home->setDisTouchLayer(true);
    const auto told = [] {
        report(value() = 1);
        // Step 1 is a second story. Editions without that story report its end here as well, so that step 2 needn't
        // wait for an answer when the film is over.
        if (!edition().staffGreetsOwner) report(value() = 2);
    };
    playOpening(*home.get(), told, begin);
}

void CTGuide::runStep() {
    if (!home || wasRefused()) return;
    if (std::exchange(Close_On_Login, false)) return replay();
    const int step = value();
    if (step < 30) return staffingStep(step);
    if (step < 55) return developmentStep(step);
    if (step < OpenCT_Guide) return priceStep(step);
    if (step >= 2000) return chapterStep(step);
    const bool celebrates = (step == UpLevel_Guide && CTAdornData->roomWaits) ||
                            Announcements->waits(Announcements->restaurantLevel) ||
                            layerOn<ResLevelUpLayer>(*Loop::current()->scene());
    if (RoleData->player_info.ct_level < 2 || celebrates) return awaitSecondLevel();
    decorationStep(step);
}

// Waits while the player runs the restaurant until it grows; in Japan he only watches. Then a hand points at the button
// of the popup about the new level, from which the tutorial goes on.
void CTGuide::awaitSecondLevel() {
    const auto hasGrown = [] { return RoleData->player_info.ct_level >= 2; };
    if (edition().watchesFirstGuests && !hasGrown()) {
        const auto isOver = [hasGrown, until = ServerTime->getTime() + longestWatch] {
            return hasGrown() || ServerTime->getTime() >= until;
        };
        const auto goOn = [this, hasGrown] {
            if (hasGrown()) checkGuide();
        };
        return stage.wait(isOver, goOn, 0, waitingForGuests);
    }
    // The popup is shown at once: a tap before it would begin to arrange the restaurant.
    if (home->isBare() && Announcements->waits(Announcements->restaurantLevel)) Announcements->showNext();
    if (const Node* popup = layerOn<ResLevelUpLayer>(*Loop::current()->scene()))
        stage.hint(targetOf([button = Weak<Node>(popup->descendant("Button_OK"))] { return button.get(); }));
}

// Ends the tutorial when nothing is left to teach. In Japan that is at the last taught level, and the lessons about
// single screens go on without it. In editions without lessons, a player who comes from Japan's edition has learnt
// everything.
void CTGuide::endAtLastTaughtLevel() {
    const bool isLetGo = value() >= TwoLevel_Guide, isBetweenLessons = isLetGo || value() == UpLevel_Guide;
    const bool hasGrown = RoleData->player_info.ct_level >= lastTaughtLevel;
    const bool hasLearntAll = edition().hasLessons ? isBetweenLessons && hasGrown : isLetGo;
    if (!hasLearntAll || value() >= Finished) return;
    report(value() = Finished);
    QvEventCenter->DispichEvent(QvEvent::UpdataHomeButtonState);
}

void CTGuide::finish(int last) {
    stage.clear();
    report(value() = last);
    QvEventCenter->DispichEvent(QvEvent::OpenBusiness);
    QvEventCenter->DispichEvent(QvEvent::UpdataHomeButtonState);
}

// ---- when something has gone wrong ----

bool CTGuide::wasRefused() {
    const auto missing = std::ranges::find_if(
        needs, [](const Need& need) { return value() >= need.from && value() < need.below && !need.isMet(); });
    if (missing == std::end(needs)) return false;
    repeatFrom(missing->step);
    return true;
}

void CTGuide::repeatFrom(int checkpoint) {
    stage.clear();
    closeScreens();
    saving = false;
    if (++repeats[checkpoint] > mostRepeats) return finish(Finished);
    value() = checkpoint;
    checkGuide(true);
}

void CTGuide::closeScreens() {
    if (arranging) arranging->CloseLayer();
    QvEventCenter->DispichEvent(QvEvent::closeFurnitureLayer);
    StoryNode->clearStory();
    for (const auto& layer : std::vector(Loop::current()->scene()->children())) {
        if (dynamic_cast<ScreenLayer*>(layer.get()) && layer->z() < HandLayer::z) layer->removeFromParent();
    }
}

// Leads from the bare main screen to the screen of the present step.
void CTGuide::replay() {
    const int step = value();
    const Then resume = to(step);
    const auto openManagement = [this] { home->OpenPetManage(); };
    if (step >= 5 && step < 15) return leadIntoRow("Button_operate", openManagement, resume);
    if ((step >= 15 && step <= 17) || (step >= 60 && step < 63))
        return leadIntoRow("Button_operate", openManagement, [this, resume] { openMenuTab(resume); });
    if (step >= 1090 && step < 2000) return openArranging(0, resume);
    runStep();
}

// ---- after the tutorial ----

namespace {

// The button of the row that leads to the furniture. None while the main mission asks for something else.
const char* wayToFurniture(const MissionStateData* step) {
    if (!step) return "Button_decorate";
    switch (ConfigData->st_mission.at(step->mission_id()).goto_) {
        case FastSkipHelperModule::UI_ID_NO_Skip:
        case FastSkipHelperModule::UI_ID_Decorate:
            return "Button_decorate";
        case FastSkipHelperModule::UI_ID_CHAPTER:
            return "Button_arrange";
        default:
            return nullptr;
    }
}

}  // namespace

// Points a hand at the way to the furniture, until the player has decorated. The hand takes no touches: the button does
// its usual work, and any other tap sends the hand away until the main screen is next free.
void CTGuide::checkRuanGuide() {
    if (edition().hasLessons || value() != Finished || !home || hasDecorated()) return;
    const auto next = [this]() -> std::optional<Rect> {
        if (!home || !home->isBare()) return {};
        const MissionStateData* step = MissionData->dueStep();
        if (step && step->is_finsh()) return missionBox()();  // where its reward is claimed
        const char* way = wayToFurniture(step);
        return way ? home[home->getManageBtnPos() ? way : "Button_manadge"]() : std::nullopt;
    };
    stage.hint(next, [this, rowWasOut = home->getManageBtnPos().has_value()] {
        stage.clear();
        if (!rowWasOut && home && home->getManageBtnPos()) checkRuanGuide();
    });
}

bool CTGuide::hasDecorated() {
    const auto& player = RoleData->player_info;
    return player.ct_level >= furnishedLevel || settings.getInteger(hasDecoratedKey) == player.player_id;
}

void CTGuide::addGuideSpineLayer(int level) { playExplainer(level); }
