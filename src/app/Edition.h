#pragma once

#include "rules/Edition.h"

// The market that this build is made for. The start code settles it before any module is loaded.
inline Country QV_COUNTRY = Country::Korea;

inline const Edition& edition() { return editionOf(QV_COUNTRY); }
