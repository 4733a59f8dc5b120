#pragma once

#include <map>
#include <vector>

#include "app/Shared.h"

struct StoryRow;

// Finds the lines of a story, and the story of a chapter.
class StoryDataModule {
public:
    using Lines = std::vector<const StoryRow*>;

    void init();
    // Returns the lines in their order; none for a story without a first line.
    Lines getStoryData(int story_id) const;
    int getChapterStory(int chapter_id) const;  // 0 = none

private:
    std::map<int, std::map<int, const StoryRow*>> talkStorys;  // story -> line number -> line
    std::map<int, int> chapterStors;
};
inline Shared<StoryDataModule> StoryData;
