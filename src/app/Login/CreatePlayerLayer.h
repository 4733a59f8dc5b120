#pragma once

#include <string>

#include "app/ScreenLayer.h"

// Where a new player's restaurant gets its name.
class CreatePlayerLayer : public ScreenLayer {
public:
    CreatePlayerLayer();

private:
    void confirm();
    void nameChecked();

    // The Japan edition's terms: without the tick no name is confirmed.
    void addTerms();
    void accept(bool accepted);
    void showTerms();

    std::string name;  // as last confirmed
    bool accepted = false;
    LayoutMap terms;
};
