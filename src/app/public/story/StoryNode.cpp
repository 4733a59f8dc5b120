#include "app/public/story/StoryNode.h"

#include <utility>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/RoleData.h"
#include "app/DataCenter/StoryData.h"
#include "app/Edition.h"
#include "app/MyApp.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/MainScreenEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/CTGuideManage.h"
#include "app/public/story/StoryLayer.h"
#include "engine/Strings.h"
#include "engine/files/Settings.h"
#include "engine/scene/Loop.h"
#include "mission.pb.h"
#include "rules/formulas/Stories.h"
#include "scene.pb.h"

using namespace engine;

namespace {
constexpr int tutorialChapter = 2;
constexpr double patience = 1;  // seconds between checks whether the reply can still come
}  // namespace

StoryNodeModule::StoryNodeModule() = default;
StoryNodeModule::~StoryNodeModule() { closeLayer(); }

bool StoryNodeModule::showStory(int story_id, std::function<void()> ended, int z, bool is_compulsory) {
    if (storyLayer && !is_compulsory) return false;
    awaitsAnswer = false;
    const auto lines = StoryData->getStoryData(story_id);
    if (lines.empty()) {
        last_npc_id = 0;
        storyLayer ? endStory() : clearStory();
        return false;
    }
    if (last_npc_id) {
        wire::CCurTalkNpc request;
        request.set_npc_id(last_npc_id);
        NetEngine->sendMessage(request);
    }
    if (!storyLayer || !stories::isBranching(*lines.front())) openLayer(z);
    storys.assign(lines.begin(), lines.end());
    endCallback = std::move(ended);
    nextStory();
    return true;
}

bool StoryNodeModule::showGuestStory(const wire::CustomerRecord& guest, const std::string& name, int z) {
    if (storyLayer) return false;
    petId = guest.model_id();
    petName = name;
    last_npc_id = guest.id();
    has_finsh_story_id = guest.has_finsh_story_id();
    return showStory(guest.story_id(), {}, z);
}

void StoryNodeModule::showChapterStory(int chapter_id) {
    const auto lines = StoryData->getStoryData(StoryData->getChapterStory(chapter_id));
    const auto& player = RoleData->player_info;
    if (chapter_id == tutorialChapter || lines.empty()) return;
    const StoryRow& first = *lines.front();
    if (!stories::suitsLevels(first, player.ct_level, player.level)) return;

    // Earlier versions wrote the two numbers without a separator.
    const auto key = [&](const char* mark) {
        return formatText("StoryPlayerIdChapteId%d%s%d", player.player_id, mark, chapter_id);
    };
    const double told = settings.getNumber(key("_"), settings.getNumber(key("")));
    if (told < first.active_times && showStory(first.story_id, {}, onScene)) settings.set(key("_"), told + 1);
}

void StoryNodeModule::clearStory() {
    closeLayer();
    storys.clear();
    line = nullptr;
    endCallback = nullptr;
    awaitsAnswer = isdialogue = false;
    last_npc_id = last_story_id = petId = has_finsh_story_id = 0;
    petName.clear();
}

void StoryNodeModule::storyMission(int mission_id) {
    if (storyLayer) banners.addToShow(mission_id);
}

// ---- the layer ----

void StoryNodeModule::openLayer(int z) {
    closeLayer();
    isdialogue = false;
    storyLayer = make<StoryLayer>(StoryLayer::Answers{.tapped = [this] { tapped(); },
                                                      .chosen = [this](int choice) { chosen(choice); },
                                                      .skipped = [this] { endStory(); }},
                                  edition().skipsKnownStories && has_finsh_story_id == 1);
    storyLayer->whenLeft([layer = storyLayer.get()] {
        if (StoryNode->storyLayer.get() != layer) return;
        StoryNode->storyLayer = nullptr;  // its scene has ended
        StoryNode->clearStory();
    });
    // The story outlives a lost connection, but not the end of the session, after which its reply can't come any more.
    storyLayer->every(patience, [this] {
        if (awaitsAnswer && NetEngine->checkWaitingCount()) showStory(0, {}, usualZ, true);
    });
    Node* view = MyApp->getCurrentView();
    if (z == onScene || !view || !view->isRunning())
        Loop::current()->scene()->addChild(storyLayer);
    else
        view->addChild(storyLayer, z);
}

void StoryNodeModule::closeLayer() {
    if (const auto layer = std::exchange(storyLayer, nullptr)) layer->removeFromParent();
}

// ---- from line to line ----

void StoryNodeModule::nextStory() {
    if (storys.empty()) return endStory();
    line = storys.front();
    storys.pop_front();
    last_story_id = line->story_id;
    isdialogue |= edition().storiesBranchBySpeech && line->isdialogue && stories::isBranching(*line);
    storyLayer->showContent(*line, {petId, petName});
}

void StoryNodeModule::endStory() {
    const auto ended = std::exchange(endCallback, nullptr);
    if (last_npc_id > 0 && line && stories::choicesOf(*line).empty()) {
        // The server may have more to tell.
        storyLayer->setVisible(false);
        sendNextStory(0);
        last_story_id = 0;
    } else {
        clearStory();
    }
    const auto& player = RoleData->player_info;
    if (player.ct_level > 1 && player.guide == CTGuideManageModule::UpLevel_Guide)
        QvEventCenter->DispichEvent(QvEvent::CheckGuideOnHome);
    if (ended) ended();
}

void StoryNodeModule::tapped() {
    if (awaitsAnswer || !stories::choicesOf(*line).empty()) return;
    if (isdialogue) jumpTo(StoryData->getStoryData(last_story_id).front()->story2_goto1);
    nextStory();
}

void StoryNodeModule::chosen(int choice) {
    if (awaitsAnswer) return;
    if (!edition().storiesBranchBySpeech || !line->isdialogue) return sendNextStory(choice);
    jumpTo(stories::choicesOf(*line).at(static_cast<std::size_t>(choice - 1)).story_id);
    nextStory();
}

void StoryNodeModule::jumpTo(int story_id) {
    if (const auto lines = StoryData->getStoryData(story_id); !lines.empty()) storys.push_front(lines.front());
}

void StoryNodeModule::sendNextStory(int select_id) {
    wire::CNextStory request;
    request.set_npc_id(std::exchange(last_npc_id, 0));
    request.set_select_id(select_id);
    awaitsAnswer = true;
    NetEngine->sendMessage(request);
}
