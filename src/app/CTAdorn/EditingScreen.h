#pragma once

#include <functional>
#include <string>

#include "app/ScreenLayer.h"

// What the arrange screen and the furniture shop have in common. They are two faces of one editing: while either is in
// the scene, decorations answer to the finger; both show the player's money, what the cart costs, and a button that
// saves.
class EditingScreen : public ScreenLayer {
public:
    // Asks first, and warns of what is not saved.
    void dismiss() override;

protected:
    EditingScreen(std::string_view layout, int helpType);

    void showTotals() const;
    // Furniture/Decorating hears of it and removes both screens.
    static void leaveEditing();

    virtual void giveUp() = 0;
};
