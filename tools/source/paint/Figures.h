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
    double perUnit = 1;       // pixels
    std::string model, digest;
};

bool isFigure(const std::filesystem::path& file);

// The look is asked once for `part=` nothing and answers with
//     <desc>2 head body tail
//     {"rig": …}</desc>
// which are the pixels a unit, the parts and the model file. Then it is asked for each part, drawn about the middle of
// the picture.
FigureDrawing drawFigure(Studio& studio, const Order& order);
void saveFigure(Studio& studio, const FigureDrawing& figure, const std::filesystem::path& file);
