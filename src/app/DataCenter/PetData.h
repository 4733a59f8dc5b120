#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

// The owned pets. Not there yet.
class PetDataModule {
public:
    void init() { notThereYet("pets"); }
};
inline Shared<PetDataModule> PetData;
