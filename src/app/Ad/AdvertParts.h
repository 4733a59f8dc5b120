#pragma once

#include <cstdint>
#include <string>

struct AdRow;

// Functions that the advert screens share.

std::string advertIcon(const AdRow& advert);

// Returns the number of the board that ranks the bids which players are making now.
int currentContest();

// Buys the advert if the player agrees. Pink diamonds replace missing advert coins. For a bid, `bidFor` is the hour of
// its contest. A player with enough coins isn't asked about a bid, since the screen has told him the hour. The server
// refuses a bid that comes too late for its hour.
void buyAdvert(const AdRow& advert, int copies, const std::string& wording, std::int64_t bidFor = 0);
// How many copies the player can pay for, counting his pink diamonds.
int affordableCopies(const AdRow& advert);
