#pragma once

#include <functional>
#include <string>

#include "app/ScreenLayer.h"

// The base of the two screens on which the player arranges the restaurant: the arrange screen and the furniture shop.
// While either is in the scene, decorations can be touched. Both show the player's money, what the cart costs, and a
// button that saves.
class EditingScreen : public ScreenLayer {
public:
    // Asks the player whether to leave, and warns him of what isn't saved.
    void dismiss() override;

protected:
    EditingScreen(std::string_view layout, int helpType);

    void showTotals() const;
    // Tells Furniture/Decorating to remove both screens.
    static void leaveEditing();

    virtual void giveUp() = 0;
};
