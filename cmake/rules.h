#pragma once

#include "rules/Edition.h"
#include "rules/GameTables.h"
