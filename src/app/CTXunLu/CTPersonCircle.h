#pragma once

#include "app/CTXunLu/CTPersonNode.h"
#include "app/DataCenter/AdornRing.h"
#include "app/LayoutMap.h"

struct StaffSlot;

// The ring around a member of the staff: another job, dismissal, a look at the pet. After a yes it stays until the
// server has answered.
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
    // The place of the pet as it is when the answer comes: the team may have changed meanwhile.
    void ask(const std::string& question, std::function<void(const StaffSlot&)> yes);
    std::string petName() const;

    LayoutMap uimap;
    engine::Weak<CTPersonNode> person_Node;
    int person_Job = 0;
    engine::Vec2 aside;  // from its usual place
};
