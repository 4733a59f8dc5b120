#pragma once

#include "app/ScreenLayer.h"

// A popup during a visit: a board, with the manager of the visited restaurant beside it.
class HostPopup : public ScreenLayer {
protected:
    explicit HostPopup(std::string_view layout);

    // Darkens the board and lays another layout over it.
    engine::Ref<engine::Panel> cover(const LayoutMap& content);
    static int hostId();
};
