#pragma once

#include <functional>
#include <span>
#include <vector>

#include "app/LayoutMap.h"
#include "engine/ui/Widget.h"
#include "rules/tables/PetRows.h"

// A pet's wardrobe: its skins on a carousel that snaps to one of them, to be tried on, bought or worn. It is part of
// the pet's page, which shows it, slides it aside and hides it.
class PetSubSkinLayer : public engine::Node {
public:
    explicit PetSubSkinLayer(std::function<void(int skin_id)> tryOn);

    // Shows the skins of this pet, with the worn one in the middle.
    void updateUI(int pet_id);

    const LayoutMap skinUI;

private:
    // Positions count from 1.
    int count() const { return static_cast<int>(skins.size()); }
    const PetSkinRow* skinAt(int position) const;
    double limited(double offset) const;

    void touched(const engine::TouchEvent& event);
    int neighbourAt(engine::Vec2 point) const;
    void centre(int position);
    void handleReleaseLogic(double offset);
    void scrollViewDidScroll(double offset);

    void updateOwnState();
    void showBadge(std::string_view badge, const PetSkinRow* skin) const;
    void wear() const;
    void skinShopBuyTouch() const;
    void reportPurchase(int index) const;

    const std::function<void(int skin_id)> tryOn;
    int petId = 0;
    std::span<const PetSkinRow> skins;
    std::vector<LayoutMap> childrens;  // the cards; those that this pet has no skin for are hidden
    double offset = 0, offsetAtTouch = 0;
    int centerIndex = 0, centerAtTouch = 0;
};
