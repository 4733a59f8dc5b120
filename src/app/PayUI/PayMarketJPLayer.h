#pragma once

#include <optional>

#include "app/LayoutMap.h"
#include "app/texts/ShopTexts.h"
#include "engine/scene/Node.h"

// Two buttons that show what the law wants to be said where money is spent. Part of the Japan edition's purchase
// screen.
class PayMarketJPLayer : public engine::Node {
public:
    PayMarketJPLayer();

    // Moves a button from where it stands.
    void setButtuonText1Position(std::optional<double> x, std::optional<double> y) { move("Button_txt1", x, y); }
    void setButtuonText2Position(std::optional<double> x, std::optional<double> y) { move("Button_txt2", x, y); }

    void showAgreement(int agreement_type);
    // Empty for a text that there is none of.
    const texts::Notice& getShowContent(int agreement_type) const;

private:
    void move(const char* button, std::optional<double> x, std::optional<double> y);
    void buildPanel();

    LayoutMap uimap, agreement;
    engine::Ref<engine::Node> panel;
};
