#include <gmock/gmock.h>

#include "rules/tables/Loader.h"

namespace tables {
namespace {

struct DishRow {
    COLUMNS;
    NUMBERS(id, slot);
    TEXTS(name);
    NUMBERS(goto_);
};

std::vector<DishRow> read(std::string_view content) { return readRows<DishRow>("st_dish.json", content); }

std::string refusal(const std::function<void()>& load) {
    try {
        load();
    } catch (const TableError& error) {
        return error.what();
    }
    return "accepted";
}

constexpr auto dishes = R"([
{"id": 7, "slot": 2, "name": "국수", "goto": -99999},
{"id": 3, "slot": 1, "name": "a \"b\" \\u00A0", "goto": 0},
{"goto": 1, "name": "", "slot": 1, "id": 7}
])";

TEST(TableLoader, ReadsCellsAsTheyStand) {
    const auto rows = read(dishes);
    ASSERT_EQ(rows.size(), 3u);
    EXPECT_EQ(rows[0].name, "국수");
    EXPECT_EQ(rows[0].goto_, -99999);
    EXPECT_EQ(rows[1].name, R"(a "b" \u00A0)");
    EXPECT_EQ(rows[2].id, 7) << "columns may stand in any order";
    EXPECT_TRUE(read("[]").empty());
}

TEST(TableLoader, RefusesBrokenTablesNamingThePlace) {
    const std::string good = R"({"id": 1, "slot": 1, "name": "x", "goto": 0})";
    const struct {
        std::string row, message;
    } cases[] = {
        {R"({"id": 1, "slot": 1, "goto": 0})", "column name: is missing"},
        {R"({"id": 1, "slot": 1, "nane": "x", "goto": 0})", "column nane: is no column of this table"},
        {R"({"id": 1, "slot": 1, "name": "x", "goto": 0, "more": 1})", "column more: is no column of this table"},
        {R"({"id": 1, "id": 1, "name": "x", "goto": 0})", "column id: stands twice in this row"},
        {R"({"id": "1", "slot": 1, "name": "x", "goto": 0})", "column id: must be a whole number"},
        {R"({"id": 1.5, "slot": 1, "name": "x", "goto": 0})", "column id: must be a whole number"},
        {R"({"id": 3000000000, "slot": 1, "name": "x", "goto": 0})", "column id: is too large a number"},
        {R"({"id": 1, "slot": 1, "name": 5, "goto": 0})", "column name: a text in quotes expected"},
        {R"({"id": 1, "slot": 1, "name": "\q", "goto": 0})", "column name: an escape in the text is broken"},
        {"{\"id\": 1, \"slot\": 1, \"name\": \"x\n", "column name: the text does not end in its line"},
    };
    for (const auto& [row, message] : cases)
        EXPECT_EQ(refusal([&, row = row] { read("[" + good + ",\n" + row + "]"); }), "st_dish.json:2, " + message)
            << row;

    // A file that was cut off anywhere is refused, never read as a shorter table.
    const std::string whole = "[" + good + ",\n" + good + "]";
    for (std::size_t length = 0; length < whole.size(); ++length)
        EXPECT_NE(refusal([&] { read(whole.substr(0, length)); }), "accepted") << whole.substr(0, length);
    EXPECT_NE(refusal([&] { read(whole + good); }), "accepted");
}

TEST(TableIndexes, FindRowsByKeysAndGroups) {
    RowsByKey<DishRow, &DishRow::id, &DishRow::slot> byKeys;
    fill(byKeys, "st_dish.json", dishes);
    ASSERT_TRUE(byKeys.find(7, 2));
    EXPECT_EQ(byKeys.find(7, 2)->name, "국수");
    EXPECT_FALSE(byKeys.find(7, 3));
    EXPECT_EQ(byKeys.find(7).size(), 2u);
    EXPECT_EQ(byKeys.find(7).front().slot, 1) << "the rows below a key come by the next key";
    EXPECT_TRUE(byKeys.find(4).empty());

    RowLists<DishRow, &DishRow::id> groups;
    fill(groups, "st_dish.json", dishes);
    ASSERT_EQ(groups.find(7).size(), 2u);
    EXPECT_EQ(groups.find(7).front().slot, 2) << "a group keeps the order of the file";
    const ListOfRowLists lists(groups);
    ASSERT_EQ(lists.size(), 2u);
    EXPECT_EQ(lists[1].size(), 2u);

    RowArray<DishRow> array;
    fill(array, "st_dish.json", dishes);
    EXPECT_EQ(array.find(2)->id, 3);
    EXPECT_FALSE(array.find(0));
    EXPECT_FALSE(array.find(4));

    RowsByKey<DishRow, &DishRow::id> byId;
    fill(byId, "st_dish.json", dishes);
    EXPECT_EQ(byId.size(), 2u);
    EXPECT_EQ(byId.find(7)->slot, 1) << "of two rows with one key the later one counts";
}

}  // namespace
}  // namespace tables
