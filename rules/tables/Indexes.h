#pragma once

#include <algorithm>
#include <cassert>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

// Holds the rows of the static tables, and finds them by their keys. Rows never change once the tables are loaded, so
// they are in one array, sorted by their key columns, and readers get pointers into it.
namespace tables {

[[noreturn]] void missingRow(const std::string& table, std::initializer_list<std::int64_t> keys);

// Rows sorted by one or more key columns. Rows with equal keys keep the order of the file.
template <class Row, auto... keys>
class SortedRows {
public:
    SortedRows() = default;
    explicit SortedRows(std::vector<Row> sorted, std::string_view table = {}) : rows(std::move(sorted)), table(table) {}

    auto begin() const { return rows.begin(); }
    auto end() const { return rows.end(); }
    std::size_t size() const { return rows.size(); }
    bool empty() const { return rows.empty(); }
    // The row with the highest key.
    const Row& back() const { return rows.back(); }

protected:
    // All rows whose first key columns have these values.
    template <class... Values>
    std::span<const Row> below(const Values&... values) const {
        static_assert(sizeof...(Values) <= sizeof...(keys), "more values than the table has keys");
        const auto wanted = std::tuple<const Values&...>(values...);
        const auto before = [&](const Row& row, const auto& value) {
            return less(leading<sizeof...(Values)>(row), value);
        };
        const auto after = [&](const auto& value, const Row& row) {
            return less(value, leading<sizeof...(Values)>(row));
        };
        const auto first = std::lower_bound(rows.begin(), rows.end(), wanted, before);
        return {first, std::upper_bound(first, rows.end(), wanted, after)};
    }

    std::vector<Row> rows;
    std::string table;

private:
    // Compares column by column, so that a text can be found by any type of string.
    template <std::size_t i = 0, class A, class B>
    static bool less(const A& a, const B& b) {
        if constexpr (i == std::tuple_size_v<A>) {
            return false;
        } else {
            if (std::get<i>(a) < std::get<i>(b)) return true;
            return !(std::get<i>(b) < std::get<i>(a)) && less<i + 1>(a, b);
        }
    }

    template <std::size_t count>
    static auto leading(const Row& row) {
        return [&]<std::size_t... i>(std::index_sequence<i...>) {
            constexpr auto columns = std::tuple(keys...);
            return std::tie(row.*std::get<i>(columns)...);
        }(std::make_index_sequence<count>());
    }
};

// One row for each key, or for each combination of keys.
template <class Row, auto... keys>
class RowsByKey : public SortedRows<Row, keys...> {
public:
    using SortedRows<Row, keys...>::SortedRows;

    // Returns the row with this key, or null.
    template <class... Values>
    requires(sizeof...(Values) == sizeof...(keys))
    const Row* find(const Values&... values) const {
        const auto found = this->below(values...);
        return found.empty() ? nullptr : &found.front();
    }

    // Returns the row with this key. If there is none, throws an exception that names the table and the key.
    template <class... Values>
    const Row& at(const Values&... values) const {
        if (const Row* row = find(values...)) return *row;
        missingRow(this->table, {values...});
    }

    // If fewer keys are given, returns all rows that share them, sorted by the remaining keys.
    template <class... Values>
    requires(sizeof...(Values) < sizeof...(keys))
    std::span<const Row> find(const Values&... values) const {
        return this->below(values...);
    }

    // Returns how far the keys run from 1 without a gap. In a table of levels, that is the top level.
    int countFromOne() const
    requires(sizeof...(keys) == 1)
    {
        int count = 0;
        while (find(count + 1)) ++count;
        return count;
    }
};

// A list of rows for each key, or for each combination of keys; in the order of the file.
template <class Row, auto... keys>
class RowLists : public SortedRows<Row, keys...> {
public:
    using SortedRows<Row, keys...>::SortedRows;

    // Returns the rows with this key, or none. If fewer keys are given, returns all rows that share them.
    template <class... Values>
    std::span<const Row> find(const Values&... values) const {
        return this->below(values...);
    }
};

// All lists of a RowLists, for code that goes through them or draws one at random.
template <class Row, auto key>
class ListOfRowLists {
public:
    ListOfRowLists() = default;
    explicit ListOfRowLists(const RowLists<Row, key>& all) {
        for (auto row = all.begin(); row != all.end(); row += lists.back().size())
            lists.push_back(all.find((*row).*key));
    }

    auto begin() const { return lists.begin(); }
    auto end() const { return lists.end(); }
    std::size_t size() const { return lists.size(); }
    std::span<const Row> operator[](std::size_t index) const { return lists[index]; }

private:
    std::vector<std::span<const Row>> lists;
};

// The rows as they stand in the file, found by their position, which counts from 1.
template <class Row>
class RowArray {
public:
    RowArray() = default;
    explicit RowArray(std::vector<Row> all) : rows(std::move(all)) {}

    const Row* find(int position) const {
        return position >= 1 && position <= static_cast<int>(rows.size()) ? &rows[position - 1] : nullptr;
    }
    auto begin() const { return rows.begin(); }
    auto end() const { return rows.end(); }
    std::size_t size() const { return rows.size(); }
    bool empty() const { return rows.empty(); }
    const Row& front() const { return rows.front(); }
    const Row& back() const { return rows.back(); }

private:
    std::vector<Row> rows;
};

}  // namespace tables
