#pragma once

#include "app/Shared.h"

// The league of the day. Not there yet.
class DyLeagueModule {};
inline Shared<DyLeagueModule> DyLeague;
