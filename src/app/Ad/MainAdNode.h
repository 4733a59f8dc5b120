#pragma once

#include "app/LayoutMap.h"

// Korea's strip on the main screen, which counts down the running adverts.
class MainAdNode : public engine::Node {
public:
    MainAdNode();

private:
    void updateAdItem();

    LayoutMap uimap;
};
