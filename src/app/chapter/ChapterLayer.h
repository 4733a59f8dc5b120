#pragma once

#include <vector>

#include "app/ScreenLayer.h"

struct ChapterRow;

// Lets the player choose the restaurant's chapter: the place decides which guests come, and what they like.
class ChapterLayer : public ScreenLayer {
public:
    ChapterLayer();

    // Does the same as a tap on the chapter's card. `guide` is true for the tutorial, which needs no confirmation.
    static void OpenChapterFunc(int chapter_id, bool guide = false);
    static constexpr int taughtChapter = 2;  // the chapter that the tutorial chooses
    // Scrolls to the card of `taughtChapter` and returns it; empty if the chapter isn't listed.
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
