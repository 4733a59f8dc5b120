#include "engine/Strings.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/Calendar.h"
#include "engine/Log.h"
#include "engine/Random.h"

using namespace engine;

namespace {

TEST(Strings, TextsOfTheTablesTakeTheirValues) {
    EXPECT_EQ(formatText("%02d:%02d", 7, 123), "07:123");
    EXPECT_EQ(formatText("%04d|%-3d|%03d", 7, 5, -5), "0007|5  |-05");
    EXPECT_EQ(formatText("%d%%,size:%.2f%s", 41.9, 1.005, std::string("MB")), "41%,size:1.00MB");
    EXPECT_EQ(formatText("%s %s %s", 32, 0.5, "x%sx"), "32 0.5 x%sx");
    EXPECT_EQ(formatText("%d %.1f", "12", "2.25"), "12 2.2");
    EXPECT_EQ(formatText("[%s]: %d", "한"), "[한]: ") << "a missing value";
    EXPECT_EQ(formatText("100% 할인 %", 1), "100% 할인 %") << "a percent sign that begins no place";
    EXPECT_EQ(formatText("%999999999d %n %d", 1), "%999999999d %n 1");
    EXPECT_EQ(formatText("%d %d", 1e300, std::int64_t{9007199254740993}), "9223372036854775807 9007199254740993");
}

TEST(Strings, AnUnknownConversionIsTold) {
    const LogCapture log;
    formatText("100% 할인, 5%할인 %d%%", 1);
    formatText("%08x", 1);
    EXPECT_EQ(log.lines, std::vector<std::string>{"error in a format: there is no conversion %08x"});
}

TEST(Strings, NumbersReadAsPlayersWriteThem) {
    EXPECT_EQ(numberText(32), "32");
    EXPECT_EQ(numberText(2.75), "2.75");
    EXPECT_EQ(numberText(0.1 + 0.2), "0.3");
    EXPECT_EQ(numberText(0.00005), "5e-05");
    EXPECT_EQ(numberText(-0.0), "0");
    EXPECT_EQ(numberText(123456789012345678.0), "1.2345678901235e+17");
}

TEST(Strings, CharactersAreCountedAndCutWhole) {
    const std::string text = "1你好😀";
    EXPECT_EQ(utf8::length(text), 4u);
    EXPECT_EQ(utf8::part(text, 1, 1), "你");
    EXPECT_EQ(utf8::part(text, 2), "好😀");
    EXPECT_EQ(utf8::part(text, 9), "");
    std::string copy;
    for (std::string_view rest = text; !rest.empty();) utf8::append(copy, utf8::next(rest));
    EXPECT_EQ(copy, text);

    for (std::string_view broken : {"\xE4\xBD", "\x80", "\xC0\x80", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xFF"})
        EXPECT_EQ(utf8::next(broken), utf8::invalid);
    EXPECT_EQ(utf8::length("a\xE4\xBD"), 3u);
}

TEST(Calendar, DatesOutsideTheirMonthAreSetRight) {
    EXPECT_EQ(utcDate(utcTime({.year = 2024, .month = 3, .day = 0})).day, 29);
    const Date newYear = utcDate(utcTime({.year = 2023, .month = 12, .day = 31, .hour = 24}));
    EXPECT_EQ(newYear.year * 100 + newYear.month, 202401);
    EXPECT_EQ(newYear.weekday, 1);
    EXPECT_EQ(newYear.dayOfYear, 1);
    for (const std::int64_t time : {0, 951782400, 1709210096}) EXPECT_EQ(localTime(localDate(time)), time);
}

TEST(Random, CoversBothEndsAndRepeatsWithTheSeed) {
    seedRandom(5);
    std::vector<std::int64_t> first, again;
    for (int i = 0; i < 100; ++i) first.push_back(randomBetween(1, 3));
    seedRandom(5);
    for (int i = 0; i < 100; ++i) again.push_back(randomBetween(3, 1));
    EXPECT_EQ(first, again);
    EXPECT_EQ(std::set<std::int64_t>(first.begin(), first.end()), (std::set<std::int64_t>{1, 2, 3}));
}

}  // namespace
