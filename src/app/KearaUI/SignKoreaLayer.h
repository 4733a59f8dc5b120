#pragma once

#include "app/LayoutMap.h"
#include "engine/ui/Widget.h"

struct SignRow;

// The month's sign-in calendar, a page among the Korea edition's activities. Its origin is the middle of the screen.
class SignKoreaLayer : public engine::Widget {
public:
    SignKoreaLayer();

private:
    void everyDayUpdate();
    void show();
    void initSignContent();
    void setSignCell(const LayoutMap& cell, int date, const SignRow& row, int weekday) const;
    void initFullReward();
    void sign() const;
    void claimFullReward() const;
    void showSignReward(int day);
    void showFullReward(int day);

    LayoutMap uimap;
    // The month that is shown. It is kept here because DyPersent has none from midnight until the server answers.
    int sign_id = 0;
    int today = 0, firstOfMonth = 0;  // days of the year
    int length = 0, firstWeekday = 0;
};
