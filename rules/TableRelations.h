#pragma once

#include <string>
#include <vector>

#include "rules/GameTables.h"

// Finds contradictions in the tables, shipped or from an update: tables refer to each other's rows, and screens and
// formulas rely on more than a single table can ensure. Each message names the table, the row by its key, and the
// column.
std::vector<std::string> contradictionsIn(const GameTables& tables);

// Finds rows of the `earlier` tables that are gone, although players may own or have reached what they stand for. Each
// message names the table and the row.
std::vector<std::string> forgottenIn(const GameTables& tables, const GameTables& earlier);
