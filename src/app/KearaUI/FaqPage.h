#pragma once

#include <string>

// The page on which the publisher answers questions of this player.
std::string faqPage();
