#pragma once

#include "app/PayUI/PayScreen.h"

// The purchase screen of the China and Japan editions, which sells diamonds for money.
class PayUIlayer : public PayScreen {
public:
    PayUIlayer();

    // Opens the edition's purchase screen. There is never more than one.
    static void checkToShow();
    // Both functions ask a player who is short of diamonds whether to open the purchase screen: the first in words, the
    // second with a picture.
    static void showAlertCheck();
    static void showCheck();

private:
    void choose(const PayRow& product) override;
    void addNotices();
};
