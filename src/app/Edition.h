#pragma once

#include <string_view>

// The market that this build is made for. The start code settles it before any module is loaded.
enum class Country { China, Japan, Korea };
inline Country QV_COUNTRY = Country::Korea;

inline bool isKorea() { return QV_COUNTRY == Country::Korea; }
inline bool isJapan() { return QV_COUNTRY == Country::Japan; }
inline bool isChina() { return QV_COUNTRY == Country::China; }

// As the build's settings and the edition's folders spell it.
inline std::string_view editionName(Country country = QV_COUNTRY) {
    return country == Country::China ? "China" : country == Country::Japan ? "Japan" : "Korea";
}
