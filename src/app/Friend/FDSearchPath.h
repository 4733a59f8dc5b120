#pragma once

#include "app/CTXunLu/DiningRoom.h"
#include "app/Shared.h"

// The inside of a friend's restaurant, with his staff at work. Everybody walks at the same pace. Cooking times and the
// guests' moods are random, and nobody pays.
class FDSearchPathModule : public DiningRoom {
public:
    void OpenSearch();

private:
    Street& street() override;
    std::vector<Employee> staffOf(int job) const override;
    double guestStepTime() const override;
    double staffStepTime(Employee waiter) const override;
    double getCookTime(Employee chef, int menu_id) const override;
    double getEatTime(Employee waiter) const override;
    Mood hasOrdered(Customer& guest) override;
    void hasRisen(Customer& guest, int turn) override;
};
inline Shared<FDSearchPathModule> FDSearchPath;
