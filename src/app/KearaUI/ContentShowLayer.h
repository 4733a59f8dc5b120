#pragma once

#include <string>

#include "app/ScreenLayer.h"

// Shows a long text to scroll through, by default the terms of purchase.
class ContentShowLayer : public ScreenLayer {
public:
    explicit ContentShowLayer(const std::string& content_desc = "");
};
