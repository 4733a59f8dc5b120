#pragma once

#include <string>

#include "server/save.pb.h"

class Transaction;
struct Visit;

// Creates a player with what everybody begins with. The tutorial relies on exactly this.
Visit& newPlayer(Transaction& transaction, const std::string& name);
