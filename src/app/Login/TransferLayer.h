#pragma once

#include "app/ScreenLayer.h"

// Where a guest types the code that another device has shown, to go on with that one's restaurant. The Japan edition's.
class TransferLayer : public ScreenLayer {
public:
    TransferLayer();

private:
    void confirm();
    void showWaiting(bool waiting);
};
