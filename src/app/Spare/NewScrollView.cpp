#include "app/Spare/NewScrollView.h"

#include <algorithm>
#include <cmath>

using namespace engine;

NewScrollView::NewScrollView(ScrollView& scroll, double step, CellCallback callback, SCROLL_DIR direction, int lines,
                             int columns, Observer observer)
    : scroll(&scroll),
      step(step),
      cellDataCallback(std::move(callback)),
      direction(direction),
      lines(lines),
      columns(columns),
      scrollOnEvent(std::move(observer)),
      pool(lines * columns) {
    scroll.onScroll([list = Weak<NewScrollView>(this)](ScrollEvent event) {
        if (!list) return;
        list->checkWindow();
        if (const Observer observer = list->scrollOnEvent) observer(event);
    });
}

Ref<NewScrollView> NewScrollView::create(ScrollView& scroll, double step, CellCallback callback, SCROLL_DIR direction,
                                         int lines, int columns, Observer observer) {
    auto list = make<NewScrollView>(scroll, step, std::move(callback), direction, lines, columns, std::move(observer));
    if (Node* parent = scroll.parent()) parent->addChild(list);
    list->initScrollContent();
    return list;
}

void NewScrollView::fill(Place& place, int index, const CellParams& params) {
    const LayoutMap filled = cellDataCallback(place.cell, index, params);
    if (filled) {
        place.cell = filled;
        place.index = index;
    }
    if (place.cell) place.cell.root->setVisible(static_cast<bool>(filled));
}

void NewScrollView::initScrollContent() {
    if (!scrollShow || !scroll) return;
    scroll->setTouchEnabled(false);
    start.reset();
    int index = 0;
    for (int line = 1; line <= lines; ++line) {
        for (int column = 1; column <= columns; ++column) fill(place(line, column), ++index, {line, false});
    }
    shownLast = isVertical() ? lines : columns;
    if (direction == UP) scroll->jumpTo(ScrollView::End::top);
    if (direction == LEFT) scroll->jumpTo(ScrollView::End::left);
    start = isVertical() ? scroll->innerPosition().y : scroll->innerPosition().x;
    scroll->setTouchEnabled(true);
}

void NewScrollView::onlyUpdateScrollContent() {
    for (Place& place : pool) {
        if (place.cell) fill(place, place.index, {0, true});
    }
}

int NewScrollView::lastInWindow() const {
    const Vec2 now = scroll->innerPosition();
    // How far the content is scrolled towards later entries; below 0 while it is pulled beyond its start.
    const double gone = direction == UP ? now.y - *start : *start - now.x;
    const int length = isVertical() ? lines : columns, last = static_cast<int>(std::max(gone, 0.0) / step) + length;
    if (!maxIndex) return last;
    // While the list is pulled beyond its end, its cells stay as they are, so that nothing flickers when it springs
    // back.
    const int end = isVertical() ? (*maxIndex + columns - 1) / columns : *maxIndex;
    return std::min(last, std::max(end, length));
}

void NewScrollView::checkWindow() {
    if (!scrollShow || !start || !scroll || direction == DOWN || direction == RIGHT) return;
    const int last = lastInWindow();
    if (last != shownLast) refill(last);
}

void NewScrollView::refill(int last) {
    const int length = isVertical() ? lines : columns, before = std::exchange(shownLast, last);
    const bool on = last > before;
    const int far = std::min(std::abs(last - before), length);
    for (int i = 0; i < far; ++i) refillLine(on ? last - far + 1 + i : last - length + far - i);
}

void NewScrollView::refillLine(int line) {
    if (!isVertical()) return fill(place(1, (line - 1) % columns + 1), line, {});
    const int poolLine = (line - 1) % lines + 1, first = (line - 1) * columns + 1;
    for (int column = 1; column <= columns; ++column)
        fill(place(poolLine, column), first + column - 1, {poolLine, false});
}

LayoutMap NewScrollView::getCardOfIndex(int index) const {
    if (index < 1) return {};
    const int line = isVertical() ? (index + columns - 1) / columns : index;
    const int length = isVertical() ? lines : columns;
    if (line <= shownLast - length || line > shownLast) return {};
    return isVertical() ? place((line - 1) % lines + 1, (index - 1) % columns + 1).cell
                        : place(1, (line - 1) % columns + 1).cell;
}

std::vector<LayoutMap> NewScrollView::getSortCards() const {
    std::vector<LayoutMap> cards;
    for (const Place& place : pool) {
        if (place.cell) cards.push_back(place.cell);
    }
    return cards;
}
