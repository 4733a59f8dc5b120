#pragma once

#include <string>

class Transaction;
struct Visit;

// Makes a player with what all begin with. The guide through the first minutes counts on exactly this.
Visit& newPlayer(Transaction& transaction, const std::string& name);
