// Animated figures: a line whose file ends in .json or .ExportJson gives a model file, and beside it the sheet with the
// figure's parts and the atlas that tells where each lies.
#pragma once

#include "Studio.h"

struct FigureDrawing {
    struct Part {
        std::string name;
        Drawing drawing;
    };
    std::vector<Part> parts;  // none: the model uses another figure's sheet
    double perUnit = 1;       // pixels per unit
    std::string model, digest;
};

bool isFigure(const std::filesystem::path& file);

// First draws the look without a `part`. The look then returns
//     <desc>2 head body tail
//     {"rig": …}</desc>
// These are the pixels per unit, the names of the parts, and the model file. Then draws the look once for each part,
// about the middle of the picture.
FigureDrawing drawFigure(Studio& studio, const Order& order);
void saveFigure(Studio& studio, const FigureDrawing& figure, const std::filesystem::path& file);
