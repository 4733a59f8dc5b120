#pragma once

#include "app/ScreenLayer.h"

class HostScene;

// How a restaurant becomes popular: three pages, each with two ways to do something for it.
class PersonHotHelp : public ScreenLayer {
public:
    explicit PersonHotHelp(HostScene& host);

private:
    void leadsTo(std::string_view page, std::string_view button, std::function<void(HostScene&)> jump);

    HostScene& host;
};
