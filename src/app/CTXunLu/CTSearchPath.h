#pragma once

#include "app/CTXunLu/DiningRoom.h"
#include "app/Shared.h"

// The inside of the player's own restaurant: the staff's gifts set the pace, guests say what they think, and the server
// settles their bills.
class CTSearchPathModule : public DiningRoom {
public:
    // Checks the layout, tells the server whether the restaurant can open like this, and puts the staff to work.
    void OpenSearch();
    void SeedCloseZelk();
    void setTeamPetSkin() { UpdataHeroTeam(); }

    // The server's answer for a guest who was billed: he shows what he has brought, and leaves.
    void UpdataGukeState(const wire::CustomerReply& reply);
    // His payment was refused. He has eaten, and must not stand at the desk for ever. Nothing for who is not there.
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
