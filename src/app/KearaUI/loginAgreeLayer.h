#pragma once

#include <array>
#include <functional>
#include <string>

#include "app/LayoutMap.h"
#include "app/ScreenLayer.h"

// The Korea edition's terms of use and privacy policy side by side. It can be closed only once both are agreed to.
class loginAgreeLayer : public ScreenLayer {
public:
    static bool isAgreed();

    explicit loginAgreeLayer(std::function<void()> callback = {});

private:
    struct Consent {
        const char *key, *panel, *document;
        std::string given, withdrawn;  // texts of the toasts
        bool value = false;
        LayoutMap box;
    };

    void build(Consent& consent);
    void change(Consent& consent, bool agreed);
    void refresh();

    std::array<Consent, 2> consents;
};
