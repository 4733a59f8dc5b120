#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// A static table, read from the file that the client reads too. One that is missing counts as empty.
class Table {
public:
    class Row {
    public:
        // The value in a column; throws, naming table and column, when the table has no such column.
        std::int64_t number(std::string_view column) const { return cell(column).number; }
        const std::string& text(std::string_view column) const { return cell(column).text; }

    private:
        friend class Table;
        struct Cell {
            std::int64_t number = 0;
            std::string text;
        };
        const Cell& cell(std::string_view column) const;

        const Table* table = nullptr;
        std::vector<Cell> cells;
    };

    Table(const std::filesystem::path& folder, std::string name);
    Table(const Table&) = delete;

    const std::string& name() const { return table_name; }
    bool empty() const { return rows.empty(); }
    std::size_t size() const { return rows.size(); }
    auto begin() const { return rows.begin(); }
    auto end() const { return rows.end(); }

    // The row with this key, which is the value of the first column, or nullptr.
    const Row* find(std::int64_t key) const;
    // The same for a row that must exist: throws, naming table and key.
    const Row& at(std::int64_t key) const;

private:
    std::string table_name;
    std::vector<std::string> columns;
    std::vector<Row> rows;
    std::unordered_map<std::int64_t, std::size_t> rows_by_key;
};

struct Tables {
    explicit Tables(const std::filesystem::path& folder) : folder(folder) {}

    // A named constant of the game; throws, naming it, when there is none.
    std::int64_t constant(std::string_view key) const;

    std::filesystem::path folder;
    const Table st_chapter{folder, "st_chapter"};
    const Table st_const_data{folder, "st_const_data"};
    const Table st_customer{folder, "st_customer"};
    const Table st_head{folder, "st_head"};
    const Table st_menu{folder, "st_menu"};
    const Table st_menu_lv{folder, "st_menu_lv"};
    const Table st_menu_material{folder, "st_menu_material"};
    const Table st_menu_material_group{folder, "st_menu_material_group"};
    const Table st_mission{folder, "st_mission"};
    const Table st_pet{folder, "st_pet"};
    const Table st_pet_break{folder, "st_pet_break"};
    const Table st_player_lv{folder, "st_player_lv"};
    const Table st_res_furniture{folder, "st_res_furniture"};
    const Table st_res_furniture_level{folder, "st_res_furniture_level"};
    const Table st_res_lv{folder, "st_res_lv"};
    const Table st_reward{folder, "st_reward"};
    const Table st_shop{folder, "st_shop"};

    // The names of the tables without rows, for the one line that the server prints at its start.
    std::string missing() const;
};
