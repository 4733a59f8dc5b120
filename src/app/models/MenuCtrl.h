#pragma once

#include "app/models/MessageHandlers.h"

// Recipes, ingredients and the restaurant menu.
class MenuCtrl : public MessageHandlers {
public:
    void init() override;
};
