#include "app/QvWidget/CellList.h"

#include <algorithm>
#include <optional>

#include "app/QVutil.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr std::string_view field = "cellList";

// Finds the area that a cell's widgets cover. Texts don't count: they are still as long as their placeholder happens to
// be.
void cover(const Node& node, const Affine& toCell, std::optional<Rect>& covered) {
    for (const auto& child : node.children()) {
        if (!child->isVisible() || dynamic_cast<const Label*>(child.get())) continue;
        const Affine place = toCell * child->toParent();
        const Rect box = place.apply(child->area());
        if (box.width <= 0 || box.height <= 0) {
            cover(*child, place, covered);
            continue;
        }
        const Rect was = covered.value_or(box);
        const double x = std::min(was.x, box.x), y = std::min(was.y, box.y);
        covered = Rect{x, y, std::max(was.right(), box.right()) - x, std::max(was.top(), box.top()) - y};
    }
}

}  // namespace

CellList::CellList(ScrollView& view) : view(view) {
    view.onScroll([this](ScrollEvent event) {
        follow();
        if (const auto callback = whenScrolled) callback(event);
    });
}

CellList& CellList::of(Node& view) {
    if (!view.fields.has(field)) view.fields.set(field, std::make_shared<CellList>(dynamic_cast<ScrollView&>(view)));
    return **view.fields.get<std::shared_ptr<CellList>>(field);
}

void CellList::show(std::string_view cellLayout, int entries, Fill fillCell, ListShape wanted) {
    count = entries;
    fill = std::move(fillCell);
    shape = std::move(wanted);
    if (layout != cellLayout) {
        layout = cellLayout;
        measure();
    }
    arrange();
    refresh();
}

void CellList::refresh() {
    const auto before = cells;
    follow();
    for (const auto& [index, cell] : before) {
        if (!cells.contains(index)) continue;
        place(cell, index);
        fill(cell, index);
    }
}

LayoutMap CellList::cellAt(int index) const {
    const auto found = cells.find(index);
    return found == cells.end() ? LayoutMap() : found->second;
}

// ---- scrolling ----

bool CellList::isUpright() const { return view.getDirection() != ScrollView::Direction::horizontal; }

double CellList::scrolled() const {
    const Vec2 at = view.innerPosition();
    return isUpright() ? at.y + view.innerSize().height - view.size().height : -at.x;
}

void CellList::scrollTo(double distance) {
    const double most = along(view.innerSize()) - along(view.size());
    distance = std::clamp(distance, 0.0, std::max(0.0, most));
    view.setInnerPosition(isUpright() ? Vec2{0, distance - most} : Vec2{-distance, 0});
}

int CellList::lineOf(int index) const { return std::clamp(index, 0, count - 1) / shape.across; }

void CellList::jumpTo(int index) { scrollTo(count > 0 ? starts[lineOf(index)] - shape.margin : 0); }

LayoutMap CellList::bringIntoSight(int index) {
    if (count == 0) return {};
    const int line = lineOf(index);
    const double least = starts[line + 1] - shape.gap + shape.margin - along(view.size());
    scrollTo(std::min(std::max(scrolled(), least), starts[line] - shape.margin));
    return cellAt(index);
}

// ---- sizes and places ----

void CellList::measure() {
    dropCellsOutside(0, 0);
    spare = {QVutil->createCellNode(layout)};
    std::optional<Rect> box;
    cover(*spare.front().root, {}, box);
    covered = box.value_or(Rect{});
}

void CellList::arrange() {
    if (shape.cell.width <= 0) shape.cell.width = covered.width * shape.scale;
    if (shape.cell.height <= 0) shape.cell.height = covered.height * shape.scale;
    if (shape.across <= 0) {
        const double pitch = std::max(1.0, athwart(shape.cell) + shape.gap);
        shape.across = std::max(1, static_cast<int>((athwart(view.size()) + shape.gap) / pitch));
    }
    starts = {shape.margin};
    for (int first = 0; first < count; first += shape.across)
        starts.push_back(starts.back() + (shape.lengthOf ? shape.lengthOf(first) : along(shape.cell)) + shape.gap);
    const double length = starts.back() - shape.gap + shape.margin;
    view.setInnerSize(isUpright() ? Size{view.size().width, length} : Size{length, view.size().height});
}

// Puts a cell in its place. Full lines are centred in the view.
void CellList::place(const LayoutMap& cell, int index) const {
    const int line = index / shape.across;
    const double forward = (starts[line] + starts[line + 1] - shape.gap) / 2;
    const double aside = (index % shape.across - (shape.across - 1) / 2.0) * (athwart(shape.cell) + shape.gap);
    const Size room = view.innerSize();
    const Vec2 middle =
        isUpright() ? Vec2{room.width / 2 + aside, room.height - forward} : Vec2{forward, room.height / 2 - aside};
    const Vec2 ownMiddle{covered.x + covered.width / 2, covered.y + covered.height / 2};
    cell.root->setScale(shape.scale);
    cell.root->setPosition(middle - ownMiddle * shape.scale);
}

// ---- the cells in sight ----

void CellList::follow() {
    if (starts.empty()) return;
    const double from = scrolled(), to = from + along(view.size());
    const auto firstLine = std::upper_bound(starts.begin() + 1, starts.end(), from) - (starts.begin() + 1);
    const auto endLine = std::lower_bound(starts.begin(), starts.end(), to) - starts.begin();
    const int first = static_cast<int>(firstLine) * shape.across;
    const int end = std::min(count, static_cast<int>(endLine) * shape.across);
    dropCellsOutside(first, end);
    for (int index = first; index < end; ++index) {
        if (cells.contains(index)) continue;
        const LayoutMap cell = cells[index] = takeCell();
        view.addChild(cell.root);
        place(cell, index);
        fill(cell, index);
    }
}

void CellList::dropCellsOutside(int first, int end) {
    std::erase_if(cells, [&](const auto& entry) {
        const auto& [index, cell] = entry;
        if (index >= first && index < end) return false;
        cell.root->removeFromParent();
        spare.push_back(cell);
        return true;
    });
}

LayoutMap CellList::takeCell() {
    if (spare.empty()) return QVutil->createCellNode(layout);
    LayoutMap cell = std::move(spare.back());
    spare.pop_back();
    return cell;
}
