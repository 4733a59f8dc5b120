#pragma once

#include "app/PayUI/PayScreen.h"

// Diamonds for money, in the China and Japan editions.
class PayUIlayer : public PayScreen {
public:
    PayUIlayer();

    // Opens the edition's purchase screen. There is never more than one.
    static void checkToShow();
    // For a player who is short of diamonds: a question that leads there, in words or with a picture.
    static void showAlertCheck();
    static void showCheck();

private:
    void choose(const PayRow& product) override;
    void addNotices();
};
