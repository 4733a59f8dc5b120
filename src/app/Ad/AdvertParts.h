#pragma once

#include <string>

struct AdRow;

// What the screens of the adverts share.

std::string advertIcon(const AdRow& advert);

// The board of the bids that are being made now.
int currentContest();

// Pink diamonds stand in for missing advert coins, once the player agrees. With `askFirst` he is asked in any case.
void buyAdvert(const AdRow& advert, int copies, const std::string& wording, bool askFirst);
// With the pink diamonds.
int affordableCopies(const AdRow& advert);
