#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "app/LayoutMap.h"
#include "rules/tables/RestaurantRows.h"

// What the rows of the management window share. A row lives in its cell of the list, and shows whatever entry that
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
    // Nothing: the row takes no taps.
    void setCheckBoxTouch(const std::function<void()>& tapped) const;

protected:
    LayoutMap map() const { return LayoutMap(engine::Ref<engine::Node>(&root)); }

    // For the places in the staff and on the menu.
    enum State { locked, vacant, filled };
    void setState(State state, int page) const;
    // The restaurant level at which there are so many places.
    void showOpeningLevel(int RestaurantLevelRow::* places, int place) const;

private:
    engine::Node& root;
};
