#include "Forms.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>
#include <sstream>
#include <vector>

#include "Template.h"

namespace {

using Point = std::complex<double>;

struct Knot {
    Point at;
    double radius = 0;
    bool corner = false;
};

std::string written(Point point) { return Value(point.real()).text() + " " + Value(point.imag()).text() + " "; }

std::vector<Knot> knotsOf(std::string_view text, bool withRadius) {
    std::string blanks(text);
    std::ranges::replace(blanks, ',', ' ');
    std::istringstream words(blanks);
    std::vector<Knot> knots;
    for (std::string x, y, radius = "0"; words >> x;) {
        if (!(words >> y) || (withRadius && !(words >> radius)))
            throw PaintError("\"" + std::string(text) + "\" ends within a point");
        const bool corner = x[0] == '!';
        knots.push_back({{Value(x.substr(corner)).number(), Value(y).number()}, Value(radius).number(), corner});
    }
    if (knots.size() < 2) throw PaintError("\"" + std::string(text) + "\" has too few points");
    return knots;
}

Knot between(const Knot& a, const Knot& b, double share) {
    return {a.at + (b.at - a.at) * share, std::lerp(a.radius, b.radius, share)};
}

class Spine {
public:
    explicit Spine(std::string_view text) : knots_(knotsOf(text, true)) {
        for (int round = 0; round < 5; ++round) cutCorners();
        for (std::size_t i = 1; i < knots_.size(); ++i)
            reached_.push_back(reached_.back() + std::abs(knots_[i].at - knots_[i - 1].at));
    }

    double length() const { return reached_.back(); }

    Knot at(double share) const {
        const double way = std::clamp(share, 0., 1.) * length();
        const std::size_t i = std::lower_bound(reached_.begin() + 1, reached_.end() - 1, way) - reached_.begin();
        const double step = reached_[i] - reached_[i - 1];
        return between(knots_[i - 1], knots_[i], step > 0 ? (way - reached_[i - 1]) / step : 0);
    }

    Point heading(double share) const { return std::polar(1., std::arg(at(share + .01).at - at(share - .01).at)); }

private:
    void cutCorners() {
        std::vector<Knot> finer{knots_.front()};
        for (std::size_t i = 1; i < knots_.size(); ++i)
            for (const double share : {.25, .75}) finer.push_back(between(knots_[i - 1], knots_[i], share));
        finer.push_back(knots_.back());
        knots_ = std::move(finer);
    }

    std::vector<Knot> knots_;
    std::vector<double> reached_{0};
};

}  // namespace

std::string curveOf(std::string_view points) {
    const std::vector<Knot> knots = knotsOf(points, false);
    const auto leaving = [&](std::size_t i) {
        const Knot &knot = knots[i], &next = knots[(i + 1) % knots.size()];
        return knot.corner ? knot.at : next.corner ? next.at : between(knot, next, .5).at;
    };
    std::string path = "M" + written(leaving(knots.size() - 1));
    for (std::size_t i = 0; i < knots.size(); ++i)
        path += knots[i].corner ? "L" + written(knots[i].at) : "Q" + written(knots[i].at) + written(leaving(i));
    return path + "z";
}

std::string twinOf(std::string_view points, double axis) {
    std::string mirrored;
    for (const Knot& knot : knotsOf(points, false))
        mirrored.insert(0, (knot.corner ? "!" : "") + written({2 * axis - knot.at.real(), knot.at.imag()}));
    return std::string(points) + " " + mirrored;
}

std::string limbOf(std::string_view text, const Stretch& stretch) {
    constexpr int steps = 32, stepsOfEnd = 12;
    constexpr double bulgeOfCut = .28;
    const Spine spine(text);
    // A point on the outline, at a share of the length. A `turn` of 0 is the left edge, pi / 2 straight ahead, pi the
    // right edge.
    const auto edge = [&](double share, double turn, double bulge = 1) {
        const Knot knot = spine.at(share);
        const double eased =
            stretch.ease > 0 ? std::min(1., (share - stretch.from) * spine.length() / stretch.ease) : 1;
        const double radius = knot.radius + stretch.grow * eased;
        return written(knot.at + spine.heading(share) * Point(std::sin(turn) * bulge, -std::cos(turn)) * radius);
    };
    constexpr double pi = std::numbers::pi;
    std::string path = "M";
    for (int i = 0; i < steps; ++i) path += edge(std::lerp(stretch.from, stretch.to, double(i) / steps), 0);
    for (int i = 0; i < stepsOfEnd; ++i) path += edge(stretch.to, pi * i / stepsOfEnd, stretch.to < 1 ? bulgeOfCut : 1);
    for (int i = 0; i < steps; ++i) path += edge(std::lerp(stretch.to, stretch.from, double(i) / steps), pi);
    for (int i = 0; i < stepsOfEnd; ++i)
        path += edge(stretch.from, pi + pi * i / stepsOfEnd, stretch.from > 0 ? -bulgeOfCut : 1);
    return path + "z";
}

std::string placeAlong(std::string_view text, double share) {
    const Spine spine(text);
    return "translate(" + written(spine.at(share).at) + ") rotate(" +
           Value(std::arg(spine.heading(share)) * 180 / std::numbers::pi).text() + ")";
}
