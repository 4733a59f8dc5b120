#pragma once

#include "app/ScreenLayer.h"

// Explains how a restaurant becomes popular, on three pages. Each page has two buttons, which open screens where the
// player can make his restaurant more popular.
class PersonHotHelp : public ScreenLayer {
public:
    PersonHotHelp();

private:
    void leadsTo(std::string_view page, std::string_view button, const std::function<void()>& way);
};
