#pragma once

#include <functional>
#include <string>

#include "app/ScreenLayer.h"

// Asks for one line of text, of so many characters at most, beside a picture of what it names.
// Cancelling tells nobody.
class PopupKENode : public ScreenLayer {
public:
    using Callback = std::function<void(const std::string& text, int characters)>;
    PopupKENode(Callback callback, int limit, const std::string& picture);
};
