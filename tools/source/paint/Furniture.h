// Isometric furniture: boxes, drums, flat marks and standing icons on a grid of 80 x 40 tiles, drawn back to front
// in any of the four directions.
#pragma once

#include <string>
#include <vector>

class Furniture {
public:
    // The block covers `wide` x `deep` cells; (x, y) is where the centre of its footprint lies in the picture.
    void place(double x, double y, double wide, double deep, int direction);

    void box(double m, double n, double a, double b, double z, double height, const std::string& colour);
    void drum(double m, double n, double radius, double z, double height, const std::string& colour);
    // Anything flat that always faces the player, such as an icon: its foot stands at (m, n, z).
    void stand(double m, double n, double z, double size, const std::string& svg);

    // Draws and forgets what was built; svg of standing things is moved to its place.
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
    // Where a piece lies once the block is turned.
    Piece cover(double m, double n, double a, double b, double z, double height) const;

    double centreX_ = 0, centreY_ = 0, wide_ = 1, deep_ = 1;
    int direction_ = 1;
    std::vector<Piece> pieces_;
    std::string shadows_;  // lie below all pieces
};
