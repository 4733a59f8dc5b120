#pragma once

#include <string>

// The address of the page on which the publisher answers this player's questions.
std::string faqPage();
