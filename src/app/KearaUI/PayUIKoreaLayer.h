#pragma once

#include "app/PayUI/PayScreen.h"

// The Korea edition's purchase screen: diamonds on one tab, the month card and packs on the other.
class PayUIKoreaLayer : public PayScreen {
public:
    PayUIKoreaLayer();

private:
    void addTabs();
    void choose(const PayRow& product) override;
    void onPayEvent(const PayRow& product);
    void pay(const PayRow& product);
    bool isFree() const;

    bool awaitsGoods = false;  // true from an order in the store until its goods arrive or it turns out unpaid
};
