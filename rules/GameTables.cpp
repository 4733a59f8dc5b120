#include "rules/GameTables.h"

#include <charconv>

#include "rules/formulas/Decorations.h"
#include "rules/tables/Loader.h"

int ConstTable::number(std::string_view name, int absent) const {
    const auto text = find(name);
    if (!text) return absent;
    int value = absent;
    std::from_chars(text->data(), text->data() + text->size(), value);
    return value;
}

void GameTables::load(const Source& source) {
    tables::load(st_const_data.rows, "st_const_data", source);
    tables::eachColumn(*this, [&source](const char* name, auto& table) { tables::load(table, name, source); });
    for (const auto& row : st_res_furniture) {
        if (decorations::hasKnownShape(row)) continue;
        throw tables::TableError("st_res_furniture.json", "furniture_wide, furniture_long, table_num",
                                 "no decoration has the shape of " + std::to_string(row.furniture_id));
    }
    tables::load(st_note_skill, "st_note", source);
    st_customer_name_index = decltype(st_customer_name_index)(st_customer_name);
}
