#pragma once

#include "app/LayoutMap.h"

// A strip on the Korea edition's main screen that counts down the running adverts.
class MainAdNode : public engine::Node {
public:
    MainAdNode();

private:
    void updateAdItem();

    LayoutMap uimap;
};
