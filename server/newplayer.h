#pragma once

#include <string>

#include "server/save.pb.h"

class Transaction;
struct Visit;

// Makes a player with what all begin with. The guide through the first minutes counts on exactly this.
Visit& newPlayer(Transaction& transaction, const std::string& name);
