#pragma once

// The market that this build is made for. The start code settles it before any module is loaded.
enum class Country { China, Japan, Korea };
inline Country QV_COUNTRY = Country::Korea;
