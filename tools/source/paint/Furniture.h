// Isometric furniture: boxes, drums, flat marks and standing icons on a grid of 80 x 40 tiles, drawn back to front
// in any of the four directions.
#pragma once

#include <string>
#include <vector>

class Furniture {
public:
    // Begins a piece of furniture that covers `wide` x `deep` cells. The centre of its footprint lies at (x, y) in the
    // picture.
    void place(double x, double y, double wide, double deep, int direction);

    void box(double m, double n, double a, double b, double z, double height, const std::string& colour);
    void drum(double m, double n, double radius, double z, double height, const std::string& colour);
    // Adds something flat that always faces the player, such as an icon. The origin of `svg` is its foot, which stands
    // at (m, n, z).
    void stand(double m, double n, double z, double size, const std::string& svg);

    // Returns the SVG of what was built, and forgets it.
    std::string finish();

    double x(double m, double n) const;
    double y(double m, double n, double z) const;

private:
    struct Piece {
        double m0, n0, z0, m1, n1, z1;  // after turning
        std::string svg;
    };
    struct Spot {
        double m, n;
    };
    Spot turn(double m, double n) const;
    // Returns where a piece lies once the furniture is turned in its direction.
    Piece cover(double m, double n, double a, double b, double z, double height) const;

    double centreX_ = 0, centreY_ = 0, wide_ = 1, deep_ = 1;
    int direction_ = 1;
    std::vector<Piece> pieces_;
    std::string shadows_;  // lie below all pieces
};
