#pragma once

#include <array>
#include <optional>

#include "app/LayoutMap.h"
#include "engine/animation/Skeleton.h"

// A life-size pet that can tell where it is being touched.
class PetPortrait : public engine::Node {
public:
    // `look` is the pet itself or one of its skins.
    PetPortrait(int pet_id, int look);

    enum Position { ears = 1, face, chest, bottom, tail, elsewhere };
    Position positionAt(engine::Vec2 screenPoint) const;
    std::optional<engine::Rect> areaOf(Position position) const;  // on the screen
    bool hits(engine::Vec2 screenPoint) const;

    enum Expression { normal = 1, happy, angry };
    // Shows an expression, which stays until the next one or until calm().
    void express(int expression);
    void calm();
    void cheer();  // once

private:
    void readAreas(int pet_id);

    engine::Ref<engine::Skeleton> model;
    int expression = normal;
    std::array<std::optional<engine::Vec2>, 6> areas;  // the middle of each, from the bone that marks it
};

// Puts one of the player's pets, in what it wears, onto the layout's `Node_portrait`.
PetPortrait& standPet(const LayoutMap& map, int pet_id);
