#pragma once

#include <deque>
#include <functional>
#include <string>

#include "app/Shared.h"
#include "app/public/story/LineMissionTip.h"

class StoryLayer;
struct StoryRow;
namespace wire {
class CustomerRecord;
}

// Plays stories as dialogues, one at a time, and tells the server what the player answers.
class StoryNodeModule {
public:
    static constexpr int usualZ = 10;
    static constexpr int onScene = 10000;  // as a depth: above the screens that are open

    StoryNodeModule();
    ~StoryNodeModule();

    int last_story_id = 0;  // of the line that shows; 0 = none
    int last_npc_id = 0;    // of the guest whom the player talks to; 0 = none

    // False when it doesn't begin, and then `ended` is never called: another is open, or it has no lines. The server's
    // answers are compulsory: they take the place of the open story, and 0 ends that.
    bool showStory(int story_id, std::function<void()> ended = {}, int z = usualZ, bool is_compulsory = false);
    // The one that a guest has brought, who goes by this name.
    bool showGuestStory(const wire::CustomerRecord& guest, const std::string& name, int z = usualZ);
    // The story of the place to which the restaurant has moved, if it is due.
    void showChapterStory(int chapter_id);
    // Breaks off, without calling `ended`.
    void clearStory();
    // A side mission that comes out of a story is announced.
    void storyMission(int mission_id);

private:
    void openLayer(int z);
    void closeLayer();
    void nextStory();
    void endStory();
    void tapped();
    void chosen(int choice);
    void jumpTo(int story_id);
    void sendNextStory(int select_id);

    engine::Ref<StoryLayer> storyLayer;
    // The guest who tells it: his model and his name, and whether he has told it before.
    int petId = 0;
    std::string petName;
    int has_finsh_story_id = 0;
    std::deque<const StoryRow*> storys;  // the lines to come
    const StoryRow* line = nullptr;
    std::function<void()> endCallback;
    bool awaitsAnswer = false;
    bool isdialogue = false;  // Japan: a tap follows the story's first jump
    LineMissionTip banners;
};
inline Shared<StoryNodeModule> StoryNode;
