#pragma once

namespace engine {
class ScrollView;
}

// For tabs that stand in a scroll view: those that are visible close up from the top, `pitch` apart.
void stackTabs(engine::ScrollView& column, double pitch);
