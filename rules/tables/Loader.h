#pragma once

#include <stdexcept>

#include "rules/tables/Columns.h"
#include "rules/tables/Indexes.h"

// Loads a table's rows from its file. Only code that builds the indexes needs this header.
namespace tables {

// Says which file, line and column is wrong, and how.
class TableError : public std::runtime_error {
public:
    TableError(std::string_view place, std::string_view column, std::string_view what);
};

struct Column {
    std::string_view name;
    std::size_t offset;  // of the member within the row
    bool text;
};

// Reads a JSON array of flat rows straight into their members. Strict: every row has exactly the table's columns, each
// once and of its kind. There are thousands of rows, and the client has to start in a moment, so no JSON document is
// built in between.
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
    bool begun = false;
    std::vector<Column> columns;
};

inline std::size_t offsetIn(const void* row, const void* member) {
    return static_cast<const char*>(member) - static_cast<const char*>(row);
}

// Collects the columns of a row, as the visitor of eachColumn().
struct ColumnFinder {
    void operator()(const char* name, const int& member);
    void operator()(const char* name, const std::string& member);

    const void* row;
    std::vector<Column> columns{};
};

template <class Row>
std::vector<Column> columnsOf() {
    const Row row;
    ColumnFinder finder{&row};
    eachColumn(row, finder);
    return std::move(finder.columns);
}

template <class Row>
std::vector<Row> readRows(std::string_view table, std::string_view content) {
    Reader reader(table, content, columnsOf<Row>());
    std::vector<Row> rows;
    rows.reserve(std::count(content.begin(), content.end(), '\n'));  // one row a line
    for (Row row; reader.next(&row);) rows.push_back(std::move(row));
    return rows;
}

enum class Doubles { kept, lastCounts };

// Rows of any type, so that sorting them is compiled once and not for every table.
struct AnyRows {
    const void* first;
    std::size_t count, size;
};
// The positions of the rows in the order of their key columns, which are given by their offsets.
std::vector<std::size_t> orderBy(AnyRows rows, const std::vector<Column>& columns,
                                 std::initializer_list<std::size_t> keys, Doubles doubles);

template <auto... keys, class Row>
std::vector<Row> sortedBy(std::vector<Row> rows, Doubles doubles) {
    const Row any;
    const auto order =
        orderBy({rows.data(), rows.size(), sizeof(Row)}, columnsOf<Row>(), {offsetIn(&any, &(any.*keys))...}, doubles);
    std::vector<Row> sorted(order.size());
    for (std::size_t i = 0; i < order.size(); ++i) sorted[i] = std::move(rows[order[i]]);
    return sorted;
}

template <class Row, auto... keys>
void fill(RowsByKey<Row, keys...>& index, std::string_view table, std::string_view content) {
    index = RowsByKey<Row, keys...>(sortedBy<keys...>(readRows<Row>(table, content), Doubles::lastCounts), table);
}

template <class Row, auto... keys>
void fill(RowLists<Row, keys...>& index, std::string_view table, std::string_view content) {
    index = RowLists<Row, keys...>(sortedBy<keys...>(readRows<Row>(table, content), Doubles::kept), table);
}

template <class Row>
void fill(RowArray<Row>& index, std::string_view table, std::string_view content) {
    index = RowArray<Row>(readRows<Row>(table, content));
}

// Loads a table from its file. `source` returns the content of a file, or nothing if there is no such file.
void load(auto& index, std::string_view table, const auto& source) {
    const std::string file = std::string(table) + ".json";
    const auto content = source(file);
    if (!content) throw TableError(file, "", "the file is missing");
    fill(index, file, *content);
}

}  // namespace tables
