#pragma once

#include <string>
#include <vector>

#include "rules/GameTables.h"

// The tables name each other's rows, and screens and formulas count on more than a single table can say: for those that
// ship as for those that an update brings. Every contradiction names the table, the row by its key, and the column.
std::vector<std::string> contradictionsIn(const GameTables& tables);

// What players may own or be at since they had the earlier tables, and these don't know any more; told likewise.
std::vector<std::string> forgottenIn(const GameTables& tables, const GameTables& earlier);
