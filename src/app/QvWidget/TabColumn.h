#pragma once

namespace engine {
class ScrollView;
}

// Stacks the visible tabs of a scroll view from the top, `pitch` apart, so that hidden ones leave no gap.
void stackTabs(engine::ScrollView& column, double pitch);
