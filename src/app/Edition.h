#pragma once

#include "rules/Edition.h"

// The market whose edition is running. The start code sets it before any module is loaded.
inline Country QV_COUNTRY = Country::Korea;

inline const Edition& edition() { return editionOf(QV_COUNTRY); }
