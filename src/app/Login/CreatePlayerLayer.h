#pragma once

#include <string>

#include "app/ScreenLayer.h"

// The screen on which a new player names his restaurant.
class CreatePlayerLayer : public ScreenLayer {
public:
    CreatePlayerLayer();

private:
    void confirm();
    void nameChecked();

    // Adds the Japan edition's terms. The player has to tick them before he can confirm a name.
    void addTerms();
    void accept(bool accepted);
    void showTerms();

    std::string name;  // as last confirmed
    bool accepted = false;
    LayoutMap terms;
};
