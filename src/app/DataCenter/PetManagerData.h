#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

// The staff slots. Not there yet.
class PetManagerDataModule {
public:
    void init() { notThereYet("staff slots"); }

    // The open tab of the management window: 1 staff, 2 menu, 3 customers, 4 finance; 0 = closed.
    int UpdataTip = 0;

    int getCashID() const { return 0; }  // the manager, 0 = none

    void setPropForFidelity(int /*pet_id*/, int /*own_id*/, int /*fidelity*/) { notThereYet("loyalty of the staff"); }
};
inline Shared<PetManagerDataModule> PetManagerData;
