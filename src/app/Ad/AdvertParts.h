#pragma once

#include <cstdint>
#include <string>

struct AdRow;

// What the screens of the adverts share.

std::string advertIcon(const AdRow& advert);

// The board of the bids that are being made now.
int currentContest();

// Pink diamonds stand in for missing advert coins, once the player agrees. He is asked in any case, unless it is a bid:
// that names the hour he has read, for the next one would cost him as much.
void buyAdvert(const AdRow& advert, int copies, const std::string& wording, std::int64_t bidFor = 0);
// With the pink diamonds.
int affordableCopies(const AdRow& advert);
