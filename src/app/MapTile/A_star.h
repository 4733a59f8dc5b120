#pragma once

#include "app/Shared.h"

// The shortest way through the restaurant. Nothing calls it yet.
class A_starModule {};
inline Shared<A_starModule> A_star;
