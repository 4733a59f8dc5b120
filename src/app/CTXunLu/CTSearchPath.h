#pragma once

#include "app/CTXunLu/DiningRoom.h"
#include "app/Shared.h"

// The inside of the player's own restaurant: the staff's abilities set the pace, guests say what they think, and the
// server settles their bills.
class CTSearchPathModule : public DiningRoom {
public:
    // Checks the layout, tells the server whether the restaurant can open like this, and puts the staff to work.
    void OpenSearch();
    void SeedCloseZelk();
    void setTeamPetSkin() { UpdataHeroTeam(); }

    // Handles the server's answer to a guest's bill: shows above him what he has brought in, and sends him home.
    void UpdataGukeState(const wire::CustomerReply& reply);
    // Sends a billed guest home, even if the server has refused his payment: he has eaten, and must not stand at the
    // desk for ever. Returns the guest, or null if he isn't there.
    Customer* sendHome(int id);

private:
    Street& street() override;
    std::vector<Employee> staffOf(int job) const override;
    double guestStepTime() const override;
    double staffStepTime(Employee waiter) const override;
    double getCookTime(Employee chef, int menu_id) const override;
    double getEatTime(Employee waiter) const override;
    double getEndPayTime() const;

    Mood hasOrdered(Customer& guest) override;
    void hasLostPatience(Customer& guest) override;
    void isServed(Customer& guest) override;
    void hasEaten(Customer& guest) override;
    void hasRisen(Customer& guest, int turn) override;
    void pay(Customer& last);
};
inline Shared<CTSearchPathModule> CTSearchPath;
