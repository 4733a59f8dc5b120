#pragma once

#include "app/Shared.h"

// The button that opens a screen's help pages, in the Japan edition. Nothing calls it yet.
class HelpButtonNodeModule {};
inline Shared<HelpButtonNodeModule> HelpButtonNode;
