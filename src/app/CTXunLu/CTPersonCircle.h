#pragma once

#include "app/CTXunLu/CTPersonNode.h"
#include "app/DataCenter/AdornRing.h"
#include "app/LayoutMap.h"

struct StaffSlot;

// The ring of buttons around a member of the staff: they give the pet another job, dismiss it, or open its details.
// After the player has confirmed, the ring stays until the server has answered.
class CTPersonCircle : public MapRing {
public:
    CTPersonCircle();

    void SetPersonCircle(CTPersonNode& figure, int job);
    void Clean() override;
    bool standsRound(const engine::Node& figure) const { return isVisible() && person_Node.get() == &figure; }

    void animate(double dt) override;

private:
    void onEnter() override;
    void addCatchLayer();
    void follow(double share);
    engine::Vec2 getAdornPos() const;

    void chooseManager();
    void chooseCook();
    void chooseWaiter();
    void dismiss();
    void showPet();
    // Asks the player `question`. If he agrees, calls `yes` with the pet's present slot in the team: the team may have
    // changed while he was asked.
    void ask(const std::string& question, std::function<void(const StaffSlot&)> yes);
    std::string petName() const;

    LayoutMap uimap;
    engine::Weak<CTPersonNode> person_Node;
    int person_Job = 0;
    engine::Vec2 aside;  // how far the ring is from its usual place
};
