#pragma once

namespace engine {
class ScrollView;
}

// For tabs that stand by name in a scroll view's layout: those that are visible close up from the top, `pitch` apart,
// and the view is scrolled to the first.
void stackTabs(engine::ScrollView& column, double pitch);
