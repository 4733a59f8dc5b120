#pragma once

#include "app/Activity/ActivityPage.h"

// The page of a chapter that is open for some days only.
class ActivityTimeChapter : public ActivityPage {
public:
    explicit ActivityTimeChapter(int active_id);
};

// The base of both views of a chapter contest. It shows the player's points and rank.
class ContestView : public ActivityPage {
protected:
    ContestView(std::string_view layout, int active_id);
    static void joinLimitMission();
};

// The view of a contest that is still running.
class AssignChapterLiveLayer : public ContestView {
public:
    explicit AssignChapterLiveLayer(int active_id);

private:
    void setChapter();
};

// The view of a contest that is over, when only its rewards remain.
class AssignChapterOverLayer : public ContestView {
public:
    explicit AssignChapterOverLayer(int active_id);
};

// The page of a chapter contest. By the server's clock, it shows the view of the running contest or the one for
// afterwards.
class ActivityAssignChapter : public ActivityPage {
public:
    explicit ActivityAssignChapter(int active_id);
};
