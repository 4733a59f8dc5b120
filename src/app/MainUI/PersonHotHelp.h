#pragma once

#include "app/ScreenLayer.h"

// How a restaurant becomes popular: three pages, each with two ways to do something for it.
class PersonHotHelp : public ScreenLayer {
public:
    PersonHotHelp();

private:
    void leadsTo(std::string_view page, std::string_view button, const std::function<void()>& way);
};
