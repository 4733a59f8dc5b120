#include "rules/tables/Loader.h"

#include <charconv>
#include <nlohmann/json.hpp>
#include <numeric>
#include <utility>

namespace tables {

namespace {

// If a column's name is a C++ keyword, its member has a "_" at the end.
std::string_view nameInFile(std::string_view member) { return member.substr(0, member.size() - member.ends_with('_')); }

int compare(const Column& column, const char* a, const char* b) {
    a += column.offset;
    b += column.offset;
    if (column.text) return reinterpret_cast<const std::string*>(a)->compare(*reinterpret_cast<const std::string*>(b));
    const int left = *reinterpret_cast<const int*>(a), right = *reinterpret_cast<const int*>(b);
    return (left > right) - (left < right);
}

}  // namespace

TableError::TableError(std::string_view place, std::string_view column, std::string_view what)
    : std::runtime_error(std::string(place) + (column.empty() ? "" : ", column ") + std::string(column) + ": " +
                         std::string(what)) {}

void missingRow(const std::string& table, std::initializer_list<std::int64_t> keys) {
    std::string message = table + " has no row";
    for (const auto key : keys) message += " " + std::to_string(key);
    throw std::out_of_range(message);
}

void ColumnFinder::operator()(const char* name, const int& member) {
    columns.push_back({nameInFile(name), offsetIn(row, &member), false});
}

void ColumnFinder::operator()(const char* name, const std::string& member) {
    columns.push_back({nameInFile(name), offsetIn(row, &member), true});
}

std::vector<std::size_t> orderBy(AnyRows rows, const std::vector<Column>& columns,
                                 std::initializer_list<std::size_t> offsets, Doubles doubles) {
    std::vector<Column> keys;
    for (const auto offset : offsets) keys.push_back(*std::ranges::find(columns, offset, &Column::offset));
    const auto difference = [&](std::size_t a, std::size_t b) {
        const auto* first = static_cast<const char*>(rows.first);
        for (const Column& key : keys)
            if (const int sign = compare(key, first + a * rows.size, first + b * rows.size)) return sign;
        return 0;
    };
    std::vector<std::size_t> order(rows.count);
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [&](auto a, auto b) { return difference(a, b) < 0; });
    if (doubles == Doubles::kept) return order;

    // Reversed, so that the last of several equal rows is the one that stays.
    std::ranges::reverse(order);
    const auto earlier = std::ranges::unique(order, [&](auto a, auto b) { return difference(a, b) == 0; });
    order.erase(earlier.begin(), earlier.end());
    std::ranges::reverse(order);
    return order;
}

Reader::Reader(std::string_view table, std::string_view content, std::vector<Column> columns)
    : table(table), content(content), columns(std::move(columns)) {}

bool Reader::next(void* target) {
    if (!std::exchange(begun, true)) {
        expect('[', "");
        if (skip(']')) return false;
    } else if (!skip(',')) {
        expect(']', "");
        if (peek() != '\0') refuse("", "something stands after the end of the table");
        return false;
    }

    expect('{', "");
    std::size_t read = 0;
    std::vector<bool> seen(columns.size());
    for (; !skip('}'); ++read) {
        if (read > 0) expect(',', "");
        const Column& column = readColumnName(read);
        if (const auto index = &column - columns.data(); seen[index])
            refuse(column.name, "stands twice in this row");
        else
            seen[index] = true;
        expect(':', column.name);
        char* cell = static_cast<char*>(target) + column.offset;
        if (column.text)
            *reinterpret_cast<std::string*>(cell) = readText(column.name);
        else
            *reinterpret_cast<int*>(cell) = readNumber(column);
    }
    if (read < columns.size())
        refuse(columns[std::find(seen.begin(), seen.end(), false) - seen.begin()].name, "is missing");
    return true;
}

void Reader::refuse(std::string_view column, std::string_view what) const {
    const auto line = 1 + std::ranges::count(content.substr(0, at), '\n');
    throw TableError(std::string(table) + ":" + std::to_string(line), column, what);
}

// The next character that is no blank; a zero at the end.
char Reader::peek() {
    while (at < content.size() && std::string_view(" \n\r\t").find(content[at]) != std::string_view::npos) ++at;
    return at < content.size() ? content[at] : '\0';
}

bool Reader::skip(char wanted) {
    if (peek() != wanted) return false;
    ++at;
    return true;
}

void Reader::expect(char wanted, std::string_view column) {
    if (!skip(wanted)) refuse(column, std::string{'\'', wanted} + "' expected");
}

// Looks at the expected column first: nearly always the columns are in the order of the row type.
const Column& Reader::readColumnName(std::size_t expected) {
    const std::string name = readText("");
    if (expected < columns.size() && columns[expected].name == name) return columns[expected];
    const auto found = std::find_if(columns.begin(), columns.end(), [&](const Column& c) { return c.name == name; });
    if (found == columns.end()) refuse(name, "is no column of this table");
    return *found;
}

int Reader::readNumber(const Column& column) {
    peek();
    int number = 0;
    const char* const end = content.data() + content.size();
    const auto [stopped, error] = std::from_chars(content.data() + at, end, number);
    if (error == std::errc::result_out_of_range) refuse(column.name, "is too large a number");
    if (error != std::errc() || (stopped != end && std::string_view(".eE").find(*stopped) != std::string_view::npos))
        refuse(column.name, "must be a whole number");
    at = stopped - content.data();
    return number;
}

std::string Reader::readText(std::string_view column) {
    if (!skip('"')) refuse(column, "a text in quotes expected");
    const std::size_t start = at;
    bool escapes = false;
    for (; at < content.size() && content[at] != '"'; ++at) {
        if (static_cast<unsigned char>(content[at]) < ' ') refuse(column, "the text does not end in its line");
        if (content[at] != '\\') continue;
        escapes = true;
        ++at;
    }
    if (at >= content.size()) refuse(column, "the text does not end");
    ++at;
    if (!escapes) return std::string(content.substr(start, at - 1 - start));
    const auto decoded = nlohmann::json::parse(content.substr(start - 1, at + 1 - start), nullptr, false);
    if (!decoded.is_string()) refuse(column, "an escape in the text is broken");
    return decoded.get<std::string>();
}

}  // namespace tables
