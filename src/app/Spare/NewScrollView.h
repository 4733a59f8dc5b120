#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "app/LayoutMap.h"
#include "engine/ui/ScrollView.h"

// Shows a long list through a small pool of cells: those that leave the window are filled again with the entries that
// enter it. The owner keeps the data, and makes, fills and places cells in one callback. The game's own screens use
// CellList, which does that for them.
class NewScrollView : public engine::Widget {
public:
    enum SCROLL_DIR { UP, DOWN, LEFT, RIGHT };  // DOWN and RIGHT fill once and refill nothing

    struct CellParams {
        int showLine = 0;             // the pool line; 0 when columns are refilled
        bool NOT_UPDATE_POS = false;  // fill only: the cell stays where it stands
    };
    // Gets the cell to fill (nothing for an empty place: make one), and the entry's index from 1. Answers the cell, or
    // nothing when there is no such entry.
    using CellCallback = std::function<LayoutMap(LayoutMap cell, int index, const CellParams& params)>;
    using Observer = std::function<void(engine::ScrollEvent)>;

    // `step` is the distance between two lines, or columns when the list is horizontal.
    NewScrollView(engine::ScrollView& scroll, double step, CellCallback callback, SCROLL_DIR direction = UP,
                  int lines = 1, int columns = 1, Observer observer = {});
    // Also places the list beside the scroll view, to live as long as the screen.
    static engine::Ref<NewScrollView> create(engine::ScrollView& scroll, double step, CellCallback callback,
                                             SCROLL_DIR direction = UP, int lines = 1, int columns = 1,
                                             Observer observer = {});

    void initScrollContent();        // fills from the first entries and goes back to the start
    void onlyUpdateScrollContent();  // fills every cell with the entry it shows
    void setMaxIndex(int index) { maxIndex = index; }
    void setScrollShow(bool on) { scrollShow = on; }
    void setScrollOnEvent(Observer observer) { scrollOnEvent = std::move(observer); }

    LayoutMap getCardOfIndex(int index) const;  // nothing outside the window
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
    int lastInWindow() const;  // the line (column)
    void refill(int last);
    void refillLine(int line);

    engine::Weak<engine::ScrollView> scroll;
    double step;
    CellCallback cellDataCallback;
    SCROLL_DIR direction;
    int lines, columns;
    Observer scrollOnEvent;
    std::vector<Place> pool;
    int shownLast = 0;  // the last data line (column) that the pool shows
    std::optional<double> start;
    std::optional<int> maxIndex;
    bool scrollShow = true;
};
