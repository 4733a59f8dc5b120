#include "app/DataCenter/StoryData.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"

void StoryDataModule::init() {
    for (const StoryRow& row : ConfigData->st_story) {
        talkStorys[row.story_id][std::max(row.story1_id, 1)] = &row;
        if (row.active_chapter) chapterStors.try_emplace(row.active_chapter, row.story_id);
    }
}

StoryDataModule::Lines StoryDataModule::getStoryData(int story_id) const {
    const auto story = talkStorys.find(story_id);
    Lines lines;
    if (story == talkStorys.end() || !story->second.contains(1)) return lines;
    for (const auto& [number, line] : story->second) lines.push_back(line);
    return lines;
}

int StoryDataModule::getChapterStory(int chapter_id) const {
    const auto found = chapterStors.find(chapter_id);
    return found == chapterStors.end() ? 0 : found->second;
}
