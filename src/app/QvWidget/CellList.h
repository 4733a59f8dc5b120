#pragma once

#include <functional>
#include <map>
#include <memory>
#include <ranges>
#include <string>
#include <type_traits>
#include <vector>

#include "app/LayoutMap.h"
#include "engine/ui/ScrollView.h"

// How the cells of a list are arranged. A line is a row in an upright list, and a column in one that scrolls sideways.
struct ListShape {
    engine::Size cell = {};  // size of a cell, without the gap; 0 = what its layout covers
    double gap = 0;          // between two cells
    double margin = 0;       // before the first line and after the last
    int across = 0;          // cells in a line; 0 = one in a list, as many as fit in a grid
    double scale = 1;
    std::function<double(int index)> lengthOf = {};  // length of the line that begins at `index`, if lines differ
};

// The cells of a scroll view. Only those in sight exist. A cell that scrolls out of sight is filled again for another
// entry, so `fill` must set everything in which two entries may differ. Created by fillList() and fillGrid(); indexes
// count from 0.
class CellList {
public:
    using Fill = std::function<void(const LayoutMap& cell, int index)>;

    explicit CellList(engine::ScrollView& view);
    // Returns the list of this view. The view owns it.
    static CellList& of(engine::Node& view);

    // Shows the entries. The view keeps its scroll position.
    void show(std::string_view layout, int count, Fill fill, ListShape shape);
    // Fills the cells again, with the same entries.
    void refresh();

    // How far the list is scrolled from its start.
    double scrolled() const;
    void scrollTo(double distance);
    void jumpToStart() { jumpTo(0); }
    void jumpToEnd() { jumpTo(count - 1); }
    // Scrolls the entry's line to the start of the view, as far as the list allows.
    void jumpTo(int index);
    // Scrolls only as far as needed to show the whole cell, and returns the cell.
    LayoutMap bringIntoSight(int index);
    LayoutMap cellAt(int index) const;  // nothing while it is out of sight
    // Use this instead of the view's own onScroll(), which the list needs itself.
    void onScroll(std::function<void(engine::ScrollEvent)> callback) { whenScrolled = std::move(callback); }

private:
    bool isUpright() const;
    double along(engine::Size size) const { return isUpright() ? size.height : size.width; }
    double athwart(engine::Size size) const { return isUpright() ? size.width : size.height; }
    int lineOf(int index) const;

    void measure();
    void arrange();
    void follow();
    void dropCellsOutside(int first, int end);
    LayoutMap takeCell();
    void place(const LayoutMap& cell, int index) const;

    engine::ScrollView& view;
    std::string layout;
    int count = 0;
    Fill fill;
    ListShape shape;
    engine::Rect covered;        // what a cell covers, relative to its origin
    std::vector<double> starts;  // where each line begins, and where one after the last would
    std::map<int, LayoutMap> cells;
    std::vector<LayoutMap> spare;
    std::function<void(engine::ScrollEvent)> whenScrolled;
};

// Shows the entries in lines of several cells. `fill` takes the cell, the entry and, if it wants, the entry's index.
// The list keeps a copy of the entries; when they have changed, call this again.
template <class Entries, class Fill>
CellList& fillGrid(engine::Node& view, std::string_view layout, Entries&& entries, Fill fill, ListShape shape = {}) {
    using Entry = std::ranges::range_value_t<Entries>;
    const auto kept = std::make_shared<std::vector<Entry>>();
    for (auto&& entry : entries) kept->push_back(entry);
    const auto fillCell = [kept, fill = std::move(fill)](const LayoutMap& cell, int index) {
        const Entry& entry = (*kept)[static_cast<std::size_t>(index)];
        if constexpr (std::is_invocable_v<const Fill&, const LayoutMap&, const Entry&, int>)
            fill(cell, entry, index);
        else
            fill(cell, entry);
    };
    CellList& list = CellList::of(view);
    list.show(layout, static_cast<int>(kept->size()), fillCell, std::move(shape));
    return list;
}

// Like fillGrid(), but with one cell in a line.
template <class Entries, class Fill>
CellList& fillList(engine::Node& view, std::string_view layout, Entries&& entries, Fill fill, ListShape shape = {}) {
    shape.across = 1;
    return fillGrid(view, layout, std::forward<Entries>(entries), std::move(fill), std::move(shape));
}
