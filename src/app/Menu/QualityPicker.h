#pragma once

#include <functional>
#include <vector>

#include "app/ScreenLayer.h"
#include "rules/formulas/Recipes.h"

// The best quality of this material that the player can cook with; nothing when he has none.
const MaterialRow* bestInStock(const MaterialRow& material);

// Lets the player choose one of the five qualities of a material, and shows how long each will last. He can ask his
// friends for one that he lacks.
class QualityPicker : public ScreenLayer {
public:
    using Callback = std::function<void(const recipes::Material& choice)>;
    QualityPicker(recipes::Material current, Callback confirmed, std::string_view layout = "MenuUI/Node_produce_prop2");

    const LayoutMap& layout() const { return uimap; }
    void confirm();

protected:
    virtual void highlight(const MaterialRow& quality);
    engine::Node& cellOf(const MaterialRow& quality) const;

    recipes::Material choice;

private:
    void setCell(const MaterialRow& quality);

    Callback confirmed;
};

// Lets the player choose the quality and the amount of a seasoning.
class SeasoningPicker : public QualityPicker {
public:
    static constexpr int maxNums = recipes::mostUnits;

    // `tried` is called with every amount while the player is choosing, and with the old one if he cancels.
    SeasoningPicker(recipes::Material current, Callback tried, Callback confirmed);

    void setAmount(int amount);
    void dismiss() override;

private:
    void highlight(const MaterialRow& quality) override;
    void showAmount();
    void setPercent(double percent);

    const recipes::Material before;
    Callback tried;
};
