#pragma once

#include "app/LayoutMap.h"
#include "engine/ui/Widget.h"

// The week's sign-in: the n-th of a week brings the reward of day n. A page of the gift scene, in Korea of the
// activities. Its origin is the middle of the screen.
class SignLayer : public engine::Widget {
public:
    SignLayer();

private:
    void initSignContent();
    void showDays();
    void signedIn(int daysBefore);

    LayoutMap uimap;
    int sign_id = 0;  // the group that is drawn; the record has none from midnight until the server's answer
};
