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
    static constexpr int onScene = 10000;  // as `z`: above the open screens

    StoryNodeModule();
    ~StoryNodeModule();

    int last_story_id = 0;  // of the line that shows; 0 = none
    int last_npc_id = 0;    // of the guest whom the player talks to; 0 = none

    // Shows a story. Returns false, and never calls `ended`, if another story is open or this one has no lines. Stories
    // in the server's replies are compulsory: they replace the open story, and story 0 ends it.
    bool showStory(int story_id, std::function<void()> ended = {}, int z = usualZ, bool is_compulsory = false);
    // Shows the story that a guest has brought. `name` is the guest's.
    bool showGuestStory(const wire::CustomerRecord& guest, const std::string& name, int z = usualZ);
    // Shows the story of the place to which the restaurant has moved, if it is due.
    void showChapterStory(int chapter_id);
    // Breaks the open story off, without calling its `ended`.
    void clearStory();
    // Announces a side mission that comes from the open story.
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
    // The guest who tells the story: his model, his name, and whether he has told it before.
    int petId = 0;
    std::string petName;
    int has_finsh_story_id = 0;
    std::deque<const StoryRow*> storys;  // the lines to come
    const StoryRow* line = nullptr;
    std::function<void()> endCallback;
    bool awaitsAnswer = false;
    bool isdialogue = false;  // Japan: a tap goes on with the story that the first line's story2_goto1 names
    LineMissionTip banners;
};
inline Shared<StoryNodeModule> StoryNode;
