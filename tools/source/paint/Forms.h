// Soft shapes for drawing figures, as SVG path data. Points come as texts of numbers, separated by blanks or commas.
#pragma once

#include <string>
#include <string_view>

// A closed curve with the control points "x y, x y …". It passes through a point only if that is written "!x y", with a
// corner there.
std::string curveOf(std::string_view points);

// The points, followed by their mirror image about x = `axis`, so that half of an outline is enough.
std::string twinOf(std::string_view points, double axis);

// The part of a limb to draw.
struct Stretch {
    double from = 0, to = 1;  // as shares of its length; the limb's own ends are round, others are cut
    double grow = 0;          // added to the radius
    double ease = 0;          // the length over which `grow` sets in; 0 = at once
};
// An arm, a leg or a tail along a spine "x y radius, x y radius …", whose joints are rounded.
std::string limbOf(std::string_view spine, const Stretch& stretch);

// Returns the transform that moves a drawing to a share of a spine's length, with its x axis along the spine.
std::string placeAlong(std::string_view spine, double share);
