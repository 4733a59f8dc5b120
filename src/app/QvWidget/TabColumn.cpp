#include "app/QvWidget/TabColumn.h"

#include <algorithm>
#include <vector>

#include "engine/ui/ScrollView.h"

using namespace engine;

void stackTabs(ScrollView& column, double pitch) {
    std::vector<Node*> tabs;
    for (const auto& tab : column.children()) {
        if (tab->isVisible()) tabs.push_back(tab.get());
    }
    const double height = std::max(column.size().height, pitch * static_cast<double>(tabs.size()));
    column.setInnerSize({column.size().width, height});
    double y = height + pitch / 2;
    for (Node* tab : tabs) tab->setPosition(tab->position().x, y -= pitch);
}
