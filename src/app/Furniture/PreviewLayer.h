#pragma once

#include "engine/ui/Widget.h"

// The ring for a decoration that is being tried out. No screen uses this class, as the ring on the map does its work.
class PreviewLayer : public engine::Widget {
public:
    PreviewLayer();

    void setPreViewItemId(int tab, int category, int decoration);
    void turnEvent() {}
    // Cancelling and confirming both lead back to the shop.
    void cancelEvent();
    void sureEvent() { cancelEvent(); }

    int tip_id = 0, content_id = 0, item_id = 0;
};
