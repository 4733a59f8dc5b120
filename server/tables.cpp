#include "server/tables.h"

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>
#include <stdexcept>

Table::Table(const std::filesystem::path& folder, std::string name) : table_name(std::move(name)) {
    const auto file = folder / (table_name + ".json");
    std::ifstream stream(file);
    if (!stream) return;
    try {
        for (const auto& record : nlohmann::ordered_json::parse(stream)) {
            if (columns.empty()) {
                for (const auto& [column, value] : record.items()) columns.push_back(column);
            }
            Row row;
            row.table = this;
            for (const auto& column : columns) {
                const auto& value = record.at(column);
                Row::Cell& cell = row.cells.emplace_back();
                if (value.is_string()) {
                    value.get_to(cell.text);
                } else {
                    value.get_to(cell.number);
                }
            }
            rows_by_key[row.cells.front().number] = rows.size();
            rows.push_back(std::move(row));
        }
    } catch (const nlohmann::json::exception& error) {
        throw std::runtime_error(file.string() + ", row " + std::to_string(rows.size() + 1) + ": " + error.what());
    }
}

const Table::Row::Cell& Table::Row::cell(std::string_view column) const {
    const auto found = std::find(table->columns.begin(), table->columns.end(), column);
    if (found == table->columns.end()) {
        throw std::runtime_error(table->table_name + " has no column " + std::string(column));
    }
    return cells[found - table->columns.begin()];
}

const Table::Row* Table::find(std::int64_t key) const {
    const auto found = rows_by_key.find(key);
    return found == rows_by_key.end() ? nullptr : &rows[found->second];
}

const Table::Row& Table::at(std::int64_t key) const {
    if (const Row* row = find(key)) return *row;
    throw std::runtime_error(table_name + " has no row " + std::to_string(key));
}

std::int64_t Tables::constant(std::string_view key) const {
    for (const auto& row : st_const_data) {
        if (row.text("key") == key) return std::stoll(row.text("value"));
    }
    throw std::runtime_error("st_const_data has no " + std::string(key));
}

std::string Tables::missing() const {
    std::string names;
    for (const Table* table :
         {&st_chapter, &st_const_data, &st_customer, &st_head, &st_menu, &st_menu_lv, &st_menu_material,
          &st_menu_material_group, &st_mission, &st_pet, &st_pet_break, &st_player_lv, &st_res_furniture,
          &st_res_furniture_level, &st_res_lv, &st_reward, &st_shop}) {
        if (table->empty()) names += " " + table->name();
    }
    return names;
}
