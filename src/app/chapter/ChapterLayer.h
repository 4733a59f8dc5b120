#pragma once

#include <vector>

#include "app/ScreenLayer.h"

struct ChapterRow;

// Chooses the restaurant's chapter: the place decides which guests come, and what they like.
class ChapterLayer : public ScreenLayer {
public:
    ChapterLayer();

    // As a tap on the chapter's card. The tutorial is not asked whether it is sure.
    static void OpenChapterFunc(int chapter_id, bool guide = false);
    // The card of the chapter that the tutorial chooses, scrolled into sight; nothing when it is not listed.
    static constexpr int taughtChapter = 2;
    LayoutMap CheckGuide() const;
    void CloseLayer() { dismiss(); }

private:
    void initChapterView();
    int placeOf(int chapter_id) const;  // -1 = not listed
    void setChapterCell(const LayoutMap& card, const ChapterRow& chapter);
    void showGuests(const LayoutMap& card, const ChapterRow& chapter);
    void showTastes(const LayoutMap& card, const ChapterRow& chapter);

    std::vector<const ChapterRow*> listed;
};
