#pragma once

#include <functional>
#include <string>

#include "app/ScreenLayer.h"

// Asks for one line of text, up to `limit` characters, beside a picture of what it names. If the player cancels, the
// callback isn't called.
class PopupKENode : public ScreenLayer {
public:
    using Callback = std::function<void(const std::string& text, int characters)>;
    PopupKENode(Callback callback, int limit, const std::string& picture);
};
