#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "app/LayoutMap.h"
#include "rules/tables/RestaurantRows.h"

// The base of all rows in the management window. A row belongs to a cell of the list, and shows whatever entry that
// cell is given.
class ManageRow {
public:
    explicit ManageRow(engine::Node& root) : root(root) {}
    ManageRow(const ManageRow&) = delete;

    template <class Row>
    static Row& in(const LayoutMap& cell) {
        constexpr std::string_view field = "manageRow";
        engine::Fields& fields = cell.root->fields;
        if (!fields.has(field)) fields.set(field, std::make_shared<Row>(*cell.root));
        return **fields.get<std::shared_ptr<Row>>(field);
    }

    engine::Node& node() const { return root; }
    void setBgVisible(bool shown) const;
    void setChosen(bool chosen) const;
    // If `tapped` is empty, the row takes no taps.
    void setCheckBoxTouch(const std::function<void()>& tapped) const;

protected:
    LayoutMap map() const { return LayoutMap(engine::Ref<engine::Node>(&root)); }

    // The state of a place in the staff or on the menu.
    enum State { locked, vacant, filled };
    void setState(State state, int page) const;
    // Shows the restaurant level that opens this place.
    void showOpeningLevel(int RestaurantLevelRow::* places, int place) const;

private:
    engine::Node& root;
};
