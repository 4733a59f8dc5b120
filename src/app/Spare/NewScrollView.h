#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "app/LayoutMap.h"
#include "engine/ui/ScrollView.h"

// Shows a long list through a small pool of cells: a cell that scrolls out of sight is filled again for an entry that
// comes into sight. The owner keeps the data, and makes, fills and places the cells in one callback. The game's own
// screens use CellList, which leaves them only the filling.
class NewScrollView : public engine::Widget {
public:
    enum SCROLL_DIR { UP, DOWN, LEFT, RIGHT };  // with DOWN and RIGHT, scrolling refills nothing

    struct CellParams {
        int showLine = 0;             // line of the pool; 0 if NOT_UPDATE_POS, or when scrolling refills a column
        bool NOT_UPDATE_POS = false;  // the cell keeps its position: only fill it
    };
    // Gets the cell to fill, or an empty map if the callback has to make one, and the entry's index, which counts from
    // 1. Returns the cell, or an empty map if there is no such entry.
    using CellCallback = std::function<LayoutMap(LayoutMap cell, int index, const CellParams& params)>;
    using Observer = std::function<void(engine::ScrollEvent)>;

    // `step` is the distance between two lines, or columns when the list is horizontal.
    NewScrollView(engine::ScrollView& scroll, double step, CellCallback callback, SCROLL_DIR direction = UP,
                  int lines = 1, int columns = 1, Observer observer = {});
    // Makes the list, fills its first cells, and adds it to the scroll view's parent, which keeps it as long as the
    // screen lives.
    static engine::Ref<NewScrollView> create(engine::ScrollView& scroll, double step, CellCallback callback,
                                             SCROLL_DIR direction = UP, int lines = 1, int columns = 1,
                                             Observer observer = {});

    void initScrollContent();        // fills the cells with the first entries, and scrolls to the start
    void onlyUpdateScrollContent();  // fills every cell again, with the entry it shows
    void setMaxIndex(int index) { maxIndex = index; }
    void setScrollShow(bool on) { scrollShow = on; }
    void setScrollOnEvent(Observer observer) { scrollOnEvent = std::move(observer); }

    LayoutMap getCardOfIndex(int index) const;  // empty if the entry is out of sight
    std::vector<LayoutMap> getSortCards() const;

private:
    struct Place {
        LayoutMap cell;
        int index = 0;
    };
    bool isVertical() const { return direction == UP || direction == DOWN; }
    Place& place(int line, int column) { return pool[(line - 1) * columns + column - 1]; }
    const Place& place(int line, int column) const { return pool[(line - 1) * columns + column - 1]; }
    void fill(Place& place, int index, const CellParams& params);
    void checkWindow();
    int lastInWindow() const;  // the last line in sight, or column of a horizontal list
    void refill(int last);
    void refillLine(int line);

    engine::Weak<engine::ScrollView> scroll;
    double step;
    CellCallback cellDataCallback;
    SCROLL_DIR direction;
    int lines, columns;
    Observer scrollOnEvent;
    std::vector<Place> pool;
    int shownLast = 0;  // the last line of the list (or column) that the pool shows
    std::optional<double> start;
    std::optional<int> maxIndex;
    bool scrollShow = true;
};
