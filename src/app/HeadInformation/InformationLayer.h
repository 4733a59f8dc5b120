#pragma once

#include <cstdint>
#include <string_view>

#include "app/ScreenLayer.h"

// The player's own page: who they are, how far they have come, and what they own.
class InformationLayer : public ScreenLayer {
public:
    InformationLayer();

private:
    void showManager();
    void addButtons();
    void initHeadUI();
    void showLevel(std::string_view bar, int level, std::int64_t exp, std::int64_t needed);
    void showCollection(std::string_view group, std::int64_t owned, std::int64_t all);
    void updateChangeHeadIcon();
    void showName();
    void updateChangeName();
    void addInheritButton();
};
