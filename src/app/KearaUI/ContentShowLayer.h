#pragma once

#include <string>

#include "app/ScreenLayer.h"

// A long text to scroll through; without one, the terms of purchase.
class ContentShowLayer : public ScreenLayer {
public:
    explicit ContentShowLayer(const std::string& content_desc = "");
};
