#include "app/Furniture/PreviewLayer.h"

#include "app/QVutil.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/FurnitureEvents.h"
#include "engine/scene/Loop.h"

namespace {
constexpr double side = 227;
constexpr std::int64_t ringZ = 100;
}  // namespace

PreviewLayer::PreviewLayer() {
    setSize({side, side});
    setPosition(engine::Loop::current()->screenSize().width, side);
    const LayoutMap ring = QVutil->createCellNode("MainUI/Node_preview");
    ring.widget("Image_1").setTouchEnabled(true);
    addChild(ring.root, ringZ);
}

void PreviewLayer::setPreViewItemId(int tab, int category, int decoration) {
    tip_id = tab;
    content_id = category;
    item_id = decoration;
}

void PreviewLayer::cancelEvent() { QvEventCenter->DispichEvent(QvEvent::hidePreViewLayer); }
