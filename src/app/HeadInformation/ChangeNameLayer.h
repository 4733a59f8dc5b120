#pragma once

#include <string>

#include "app/ScreenLayer.h"

// Gives the player another name, for a price.
class ChangeNameLayer : public ScreenLayer {
public:
    ChangeNameLayer();
    void dismiss() override;

private:
    void confirm();
    // Whether the server could accept the name. If not, tells the player why.
    bool isAcceptable(const std::string& name) const;
};
