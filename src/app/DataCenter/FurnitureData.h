#pragma once

#include "app/Shared.h"

// The furniture shop: goods, cart and warehouse. Not there yet.
class FurnitureDataModule {};
inline Shared<FurnitureDataModule> FurnitureData;
