#pragma once

#include "app/DataCenter/PetManagerData.h"
#include "app/PetManage/AmountControl.h"
#include "app/PetManage/ManageRow.h"

// The row of a place in the staff: which pet works there, in which job, and for which salary.
class EmployeeCell : public ManageRow {
public:
    explicit EmployeeCell(engine::Node& root);

    // `tapped` is called for taps on the row, if a pet works there.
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
