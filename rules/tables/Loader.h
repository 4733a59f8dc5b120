#pragma once

#include <numeric>
#include <stdexcept>
#include <type_traits>

#include "rules/tables/Columns.h"
#include "rules/tables/Indexes.h"

// From a table's file to its rows. Only what builds the indexes needs this header.
namespace tables {

// Says which file, row and column is wrong, and how.
class TableError : public std::runtime_error {
public:
    TableError(std::string_view table, std::size_t row, std::string_view column, std::string_view what);
};

struct Column {
    std::string_view name;
    std::size_t offset;  // of the member within the row
    bool text;
};

// Reads a JSON array of flat rows straight into their members. Strict: every row has exactly the table's columns, each
// once and of its kind. Rows are thousands and the client starts in a moment, so no document is built in between.
class Reader {
public:
    Reader(std::string_view table, std::string_view content, std::vector<Column> columns);

    // Fills the next row; false after the last one.
    bool next(void* row);

private:
    [[noreturn]] void refuse(std::string_view column, std::string_view what) const;
    char peek();
    void expect(char wanted, std::string_view column);
    bool skip(char wanted);
    const Column& readColumnName(std::size_t expected);
    int readNumber(const Column& column);
    std::string readText(std::string_view column);

    std::string_view table;
    std::string_view content;
    std::size_t at = 0;
    std::size_t row = 0;
    std::vector<Column> columns;
};

template <class Row>
std::vector<Column> columnsOf() {
    std::vector<Column> columns;
    const Row row;
    eachColumn(row, [&](std::string_view name, const auto& member) {
        if (name.ends_with('_')) name.remove_suffix(1);  // a column named like a word of the language
        const auto offset = reinterpret_cast<const char*>(&member) - reinterpret_cast<const char*>(&row);
        columns.push_back(
            {name, static_cast<std::size_t>(offset), !std::is_integral_v<std::decay_t<decltype(member)>>});
    });
    return columns;
}

template <class Row>
std::vector<Row> readRows(std::string_view table, std::string_view content) {
    Reader reader(table, content, columnsOf<Row>());
    std::vector<Row> rows;
    rows.reserve(std::count(content.begin(), content.end(), '\n'));  // one row a line
    for (Row row; reader.next(&row);) rows.push_back(std::move(row));
    return rows;
}

template <class Row>
std::string_view columnName(auto Row::*column) {
    const Row row;
    std::string_view found;
    eachColumn(row, [&](std::string_view name, const auto& member) {
        if (static_cast<const void*>(&member) == &(row.*column)) found = name;
    });
    return found;
}

enum class Doubles { kept, refused };

template <auto... keys, class Row>
std::vector<Row> sortedBy(std::string_view table, std::vector<Row> rows, Doubles doubles) {
    const auto key = [&](std::size_t row) { return std::tie(rows[row].*keys...); };
    std::vector<std::size_t> order(rows.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [&](auto a, auto b) { return key(a) < key(b); });
    if (doubles == Doubles::refused) {
        const auto twin =
            std::adjacent_find(order.begin(), order.end(), [&](auto a, auto b) { return key(a) == key(b); });
        if (twin != order.end()) {
            std::string names;
            ((names += (names.empty() ? "" : ", ") + std::string(columnName<Row>(keys))), ...);
            throw TableError(table, twin[1] + 1, names, "the same key as row " + std::to_string(twin[0] + 1));
        }
    }
    std::vector<Row> sorted;
    sorted.reserve(rows.size());
    for (const auto row : order) sorted.push_back(std::move(rows[row]));
    return sorted;
}

template <class Row, auto... keys>
void fill(RowsByKey<Row, keys...>& index, std::string_view table, std::string_view content) {
    index = RowsByKey<Row, keys...>(sortedBy<keys...>(table, readRows<Row>(table, content), Doubles::refused));
}

template <class Row, auto... keys>
void fill(RowLists<Row, keys...>& index, std::string_view table, std::string_view content) {
    index = RowLists<Row, keys...>(sortedBy<keys...>(table, readRows<Row>(table, content), Doubles::kept));
}

template <class Row>
void fill(RowArray<Row>& index, std::string_view table, std::string_view content) {
    index = RowArray<Row>(readRows<Row>(table, content));
}

}  // namespace tables
