// Soft shapes for drawing figures, as SVG path data. Points come as texts of numbers, parted by blanks or commas.
#pragma once

#include <string>
#include <string_view>

// A closed curve that its points "x y, x y …" pull into shape. It runs through those written "!x y", with a corner.
std::string curveOf(std::string_view points);

// The points, and after them their mirror image about `axis`: one half of an outline makes the whole.
std::string twinOf(std::string_view points, double axis);

// An arm, a leg or a tail about a spine "x y radius, x y radius …", whose joints are rounded.
struct Stretch {
    double from = 0, to = 1;  // shares of its length; its own two ends are round, others are cut
    double grow = 0;          // added to the radius,
    double ease = 0;          // by and by over this length
};
std::string limbOf(std::string_view spine, const Stretch& stretch);

// The transform to a share of a spine's length, with x pointing on along it.
std::string placeAlong(std::string_view spine, double share);
