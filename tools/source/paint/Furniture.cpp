#include "Furniture.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "Strokes.h"

namespace {

constexpr double halfTileWidth = 40, halfTileHeight = 20;

template <class... Numbers>
std::string print(const char* format, Numbers... numbers) {
    char text[600];
    std::snprintf(text, sizeof text, format, numbers...);
    return text;
}

std::string shape(const std::string& element, const std::string& fill, const std::string& stroke, double width) {
    return "<" + element + " fill='" + fill + "' stroke='" + stroke + print("' stroke-width='%.1f'", width) +
           " stroke-linejoin='round' stroke-linecap='round'/>";
}

std::string edgeOf(const std::string& colour) { return shade(deep(colour, .6), -.3); }

// Returns the shadow on the floor where something stands.
std::string contactShadow(const std::string& foot) {
    return "<g opacity='.11'>" + shape(foot, "none", "#4a2a18", 13) + "</g><g opacity='.13'>" +
           shape(foot, "none", "#4a2a18", 8) + "</g>";
}

}  // namespace

void Furniture::place(double x, double y, double wide, double deep, int direction) {
    centreX_ = x;
    centreY_ = y;
    wide_ = wide;
    deep_ = deep;
    direction_ = direction;
}

Furniture::Spot Furniture::turn(double m, double n) const {
    m -= wide_ / 2;
    n -= deep_ / 2;
    switch (direction_) {
        case 2:
            return {n, m};  // the mirror image
        case 3:
            return {-m, -n};  // seen from behind
        case 4:
            return {-n, -m};
        default:
            return {m, n};
    }
}

double Furniture::x(double m, double n) const {
    const Spot spot = turn(m, n);
    return centreX_ + (spot.m - spot.n) * halfTileWidth;
}

double Furniture::y(double m, double n, double z) const {
    const Spot spot = turn(m, n);
    return centreY_ + (spot.m + spot.n) * halfTileHeight - z;
}

Furniture::Piece Furniture::cover(double m, double n, double a, double b, double z, double height) const {
    const Spot p = turn(m, n), q = turn(m + a, n + b);
    return {std::min(p.m, q.m), std::min(p.n, q.n), z, std::max(p.m, q.m), std::max(p.n, q.n), z + height, ""};
}

void Furniture::box(double m, double n, double a, double b, double z, double height, const std::string& colour) {
    Piece piece = cover(m, n, a, b, z, height);
    const double m0 = piece.m0, n0 = piece.n0, m1 = piece.m1, n1 = piece.n1, top = piece.z1;
    const auto corner = [&](double cm, double cn, double cz) {
        return print("%.1f,%.1f ", centreX_ + (cm - cn) * halfTileWidth, centreY_ + (cm + cn) * halfTileHeight - cz);
    };
    const std::string foot = corner(m0, n1, z) + corner(m1, n1, z) + corner(m1, n0, z);
    const std::string outline = foot + corner(m1, n0, top) + corner(m0, n0, top) + corner(m0, n1, top);
    if (z == 0 && height > 3) shadows_ += contactShadow("polyline points='" + foot + "'");
    piece.svg = shape("polygon points='" + outline + "'", "none", edgeOf(colour), height > 1 ? 3.4 : 2);
    const auto face = [&](const std::string& points, const std::string& fill) {
        piece.svg += shape("polygon points='" + points + "'", fill, fill, .8);
    };
    if (height > 0) {
        face(corner(m0, n1, z) + corner(m1, n1, z) + corner(m1, n1, top) + corner(m0, n1, top), colour);
        face(corner(m1, n0, z) + corner(m1, n1, z) + corner(m1, n1, top) + corner(m1, n0, top), deep(colour, .2));
    }
    const std::string frontEdges = corner(m0, n1, top) + corner(m1, n1, top) + corner(m1, n0, top);
    face(frontEdges + corner(m0, n0, top), shade(colour, .22));
    if (height > 2) piece.svg += shape("polyline points='" + frontEdges + "'", "none", shade(colour, .55), 1.1);
    pieces_.push_back(std::move(piece));
}

void Furniture::drum(double m, double n, double radius, double z, double height, const std::string& colour) {
    const double cx = x(m, n), foot = y(m, n, z), head = foot - height;
    const double rx = radius * 56, ry = radius * 28;
    const std::string lid = print("ellipse cx='%.1f' cy='%.1f' rx='%.1f' ry='%.1f'", cx, head, rx, ry);
    const std::string side = print("path d='M%.1f %.1f V%.1f A%.1f %.1f 0 0 0 %.1f %.1f V%.1f z'", cx - rx, head, foot,
                                   rx, ry, cx + rx, foot, head);
    Piece piece = cover(m - radius, n - radius, 2 * radius, 2 * radius, z, height);
    if (z == 0 && height > 3) shadows_ += contactShadow(side);
    piece.svg = shape(lid, "none", edgeOf(colour), height > 0 ? 2.8 : 1.2);
    if (height > 0) piece.svg += shape(side, "none", edgeOf(colour), 2.8) + shape(side, deep(colour, .12), "none", 0);
    piece.svg += shape(lid, shade(colour, .2), shade(colour, .45), height > 0 ? .8 : 0);
    pieces_.push_back(std::move(piece));
}

void Furniture::stand(double m, double n, double z, double size, const std::string& svg) {
    Piece piece = cover(m - .05, n - .05, .1, .1, z, size);
    piece.svg = print("<g transform='translate(%.1f %.1f)'>", x(m, n), y(m, n, z)) + svg + "</g>";
    pieces_.push_back(std::move(piece));
}

std::string Furniture::finish() {
    // One piece hides another when it lies wholly in front of it along one axis.
    const auto behind = [](const Piece& a, const Piece& b) {
        constexpr double touch = .001;
        return a.m1 <= b.m0 + touch || a.n1 <= b.n0 + touch || a.z1 <= b.z0 + touch;
    };
    std::string out = std::exchange(shadows_, "");
    std::vector<bool> done(pieces_.size());
    for (std::size_t drawn = 0; drawn < pieces_.size(); ++drawn) {
        std::size_t next = pieces_.size();
        for (std::size_t i = 0; i < pieces_.size() && next == pieces_.size(); ++i) {
            if (done[i]) continue;
            bool free = true;
            for (std::size_t k = 0; k < pieces_.size() && free; ++k)
                free = k == i || done[k] || !behind(pieces_[k], pieces_[i]) || behind(pieces_[i], pieces_[k]);
            if (free) next = i;
        }
        if (next == pieces_.size()) next = std::ranges::find(done, false) - done.begin();
        done[next] = true;
        out += pieces_[next].svg;
    }
    pieces_.clear();
    return out;
}
