#pragma once

#include "app/ScreenLayer.h"

// A board that the manager of the visited restaurant stands beside.
class HostPopup : public ScreenLayer {
protected:
    explicit HostPopup(std::string_view layout);

    // Darkens the board and lays another layout over it.
    engine::Ref<engine::Panel> cover(const LayoutMap& content);
    static int hostId();
};
