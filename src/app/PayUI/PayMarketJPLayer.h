#pragma once

#include <optional>

#include "app/LayoutMap.h"
#include "app/texts/ShopTexts.h"
#include "engine/scene/Node.h"

// Two buttons that open the notices which the law requires where something is sold for money. Part of the Japan
// edition's purchase screen.
class PayMarketJPLayer : public engine::Node {
public:
    PayMarketJPLayer();

    // Each function moves one of the two buttons by `x` and `y`.
    void setButtuonText1Position(std::optional<double> x, std::optional<double> y) { move("Button_txt1", x, y); }
    void setButtuonText2Position(std::optional<double> x, std::optional<double> y) { move("Button_txt2", x, y); }

    void showAgreement(int agreement_type);
    // Returns a notice, which is empty if there is none of this type.
    const texts::Notice& getShowContent(int agreement_type) const;

private:
    void move(const char* button, std::optional<double> x, std::optional<double> y);
    void buildPanel();

    LayoutMap uimap, agreement;
    engine::Ref<engine::Node> panel;
};
