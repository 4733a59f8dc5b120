#pragma once

#include "app/ScreenLayer.h"

namespace engine {
class PageView;
}

// The help pages of a screen, as many as there are pictures.
class HelpLayer : public ScreenLayer {
public:
    static constexpr std::int64_t z = 20;
    explicit HelpLayer(int helpType);

private:
    void addPages(int helpType);
    void turnTo(int page);
    void showArrows();

    engine::PageView* pages = nullptr;
};
