#pragma once

#include "app/ScreenLayer.h"

// In the Japan edition, a guest types here the code that another device has shown, to go on with the restaurant of that
// device.
class TransferLayer : public ScreenLayer {
public:
    TransferLayer();

private:
    void confirm();
    void showWaiting(bool waiting);
};
