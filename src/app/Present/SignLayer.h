#pragma once

#include "app/LayoutMap.h"
#include "engine/ui/Widget.h"

// The weekly sign-in: the n-th sign-in of a week brings the reward of day n. A page of the gift scene or, in Korea, of
// the activities. Its origin is the middle of the screen.
class SignLayer : public engine::Widget {
public:
    SignLayer();

private:
    void initSignContent();
    void showDays();
    void signedIn(int daysBefore);

    LayoutMap uimap;
    int sign_id = 0;  // the group of rewards shown; DyPersent has none from midnight until the server answers
};
