#pragma once

#include "app/Activity/ActivityPage.h"

// A chapter that is open for some days.
class ActivityTimeChapter : public ActivityPage {
public:
    explicit ActivityTimeChapter(int active_id);
};

// What both views of a chapter contest show: the player's points and rank.
class ContestView : public ActivityPage {
protected:
    ContestView(std::string_view layout, int active_id);
    static void joinLimitMission();
};

// The contest while it is played.
class AssignChapterLiveLayer : public ContestView {
public:
    explicit AssignChapterLiveLayer(int active_id);

private:
    void setChapter();
};

// And once only its rewards remain.
class AssignChapterOverLayer : public ContestView {
public:
    explicit AssignChapterOverLayer(int active_id);
};

// The one view or the other, by the server's clock.
class ActivityAssignChapter : public ActivityPage {
public:
    explicit ActivityAssignChapter(int active_id);
};
