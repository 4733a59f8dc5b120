#pragma once

#include "app/DataCenter/PetManagerData.h"
#include "app/PetManage/AmountControl.h"
#include "app/PetManage/ManageRow.h"

// A place in the staff: who works there, as what, and for how much.
class EmployeeCell : public ManageRow {
public:
    explicit EmployeeCell(engine::Node& root);

    // `tapped` hears of taps on the row of a pet.
    void init(const StaffSlot& slot, int page, const std::function<void()>& tapped);
    void openChoosePetLayer() const;
    void openTreats() const;

private:
    void setUI(const OwnPet& pet);
    void showSalary(const OwnPet& pet, int level);
    void showLoyalty(int fidelity);
    void showJob() const;
    void showSkills(const OwnPet& pet) const;
    void changeJob(int job) const;

    StaffSlot slot;
    AmountControl salary;
    engine::Weak<engine::Node> TX_zc;  // warns of low loyalty
};
