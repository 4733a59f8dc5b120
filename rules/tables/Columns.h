#pragma once

#include <string>
#include <utility>

// A row type of a static table names its columns once, in the order of the file:
//
//     struct ThemeRow {
//         COLUMNS;
//         NUMBERS(theme_id);
//         TEXTS(theme_name, theme_desc);
//     };
//
// That declares a whole-number or text member for every name, and lets the loader walk names and members together
// (tables::eachColumn). Every NUMBERS and TEXTS stands on a line of its own, since the line tells them apart.
#define COLUMNS                                              \
    static void columns(tables::OtherLine, auto&, auto&&) {} \
    static constexpr int firstColumnLine = __LINE__
#define NUMBERS(...) TABLE_COLUMNS(int, __VA_ARGS__)
#define TEXTS(...) TABLE_COLUMNS(std::string, __VA_ARGS__)

#define TABLE_COLUMNS(type, ...)                                           \
    FOR_EACH_COLUMN(DECLARE_COLUMN, type, __VA_ARGS__)                     \
    static void columns(tables::Line<__LINE__>, auto& row, auto&& visit) { \
        FOR_EACH_COLUMN(VISIT_COLUMN, type, __VA_ARGS__)                   \
    }                                                                      \
    static_assert(true)
#define DECLARE_COLUMN(type, name) type name{};
#define VISIT_COLUMN(type, name) visit(#name, row.name);

// Applies a macro to each name of a list, up to 85 of them.
#define FOR_EACH_COLUMN(apply, type, ...) __VA_OPT__(EXPAND(NEXT_COLUMN(apply, type, __VA_ARGS__)))
#define NEXT_COLUMN(apply, type, name, ...) \
    apply(type, name) __VA_OPT__(NEXT_COLUMN_AGAIN PARENTHESES(apply, type, __VA_ARGS__))
#define NEXT_COLUMN_AGAIN() NEXT_COLUMN
#define PARENTHESES ()
#define EXPAND(...) EXPAND1(EXPAND1(EXPAND1(EXPAND1(__VA_ARGS__))))
#define EXPAND1(...) EXPAND2(EXPAND2(EXPAND2(EXPAND2(__VA_ARGS__))))
#define EXPAND2(...) EXPAND3(EXPAND3(EXPAND3(EXPAND3(__VA_ARGS__))))
#define EXPAND3(...) __VA_ARGS__

namespace tables {

struct OtherLine {};  // a line without columns
template <int number>
struct Line : OtherLine {};

inline constexpr int longestRowType = 80;  // in lines

template <class Row, class Visit, int... line>
void eachColumnOfLines(Row& row, Visit& visit, std::integer_sequence<int, line...>) {
    (Row::columns(Line<Row::firstColumnLine + line>{}, row, visit), ...);
}

// Calls visit(name, member) for every column of a row, in their order.
template <class Row>
void eachColumn(Row& row, auto&& visit) {
    eachColumnOfLines(row, visit, std::make_integer_sequence<int, longestRowType + 1>());
}

}  // namespace tables
