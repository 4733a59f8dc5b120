#include "Figures.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <sstream>

#include "Render.h"

namespace fs = std::filesystem;

namespace {

constexpr int border = 1;  // transparent, so that neighbours on the sheet never show

struct Cut {
    Surface picture;
    int left = 0, top = 0, width = 0, height = 0;  // the painted part of the picture, with the border
    int x = 0, y = 0;                              // on the sheet
};

Cut cutOut(Surface picture) {
    cairo_surface_flush(picture.get());
    const int width = cairo_image_surface_get_width(picture.get());
    const int height = cairo_image_surface_get_height(picture.get());
    const int stride = cairo_image_surface_get_stride(picture.get());
    const unsigned char* pixels = cairo_image_surface_get_data(picture.get());
    int left = width, right = -1, top = height, bottom = -1;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            if (pixels[y * stride + x * 4 + 3] < 3) continue;
            left = std::min(left, x);
            right = std::max(right, x);
            top = std::min(top, y);
            bottom = std::max(bottom, y);
        }
    if (right < 0) return {};
    return {std::move(picture), left - border, top - border, right - left + 1 + 2 * border,
            bottom - top + 1 + 2 * border};
}

// Places the parts on the sheet in rows, the tallest first. Returns the sheet's width and height.
std::pair<int, int> arrange(std::vector<Cut>& cuts) {
    std::vector<Cut*> order;
    long area = 0;
    int widest = 0;
    for (Cut& cut : cuts) {
        area += long(cut.width) * cut.height;
        widest = std::max(widest, cut.width);
        order.push_back(&cut);
    }
    std::ranges::stable_sort(order, std::greater(), &Cut::height);
    const int width = std::max(widest, int(std::sqrt(double(area) * 1.15)));
    int x = 0, y = 0, row = 0;
    for (Cut* cut : order) {
        if (x + cut->width > width) {
            x = 0;
            y += row;
            row = 0;
        }
        cut->x = x;
        cut->y = y;
        x += cut->width;
        row = std::max(row, cut->height);
    }
    return {width, y + row};
}

void write(const fs::path& file, const std::string& text) {
    std::ofstream out(file, std::ios::binary);
    if (!(out << text).flush()) throw PaintError("can't write " + file.string());
}

}  // namespace

bool isFigure(const fs::path& file) { return file.extension() == ".json" || file.extension() == ".ExportJson"; }

FigureDrawing drawFigure(Studio& studio, const Order& order) {
    const Drawing plan = studio.draw(order);
    const std::size_t from = plan.svg.find("<desc>"), to = plan.svg.find("</desc>");
    if (from == std::string::npos || to == std::string::npos)
        throw PaintError("look " + order.look + " draws no figures");
    std::istringstream words(plan.svg.substr(from + 6, to - from - 6));
    std::string names;
    std::getline(words, names);
    FigureDrawing figure;
    figure.model.assign(std::istreambuf_iterator<char>(words), {});
    figure.digest = plan.digest;
    std::istringstream list(names);
    list >> figure.perUnit;
    for (std::string name; list >> name;) {
        Order part = order;
        part.own.push_back("part=" + name);
        figure.parts.push_back({name, studio.draw(part)});
        figure.digest += figure.parts.back().drawing.digest;
    }
    figure.digest = digestOf(figure.digest);
    return figure;
}

void saveFigure(Studio& studio, const FigureDrawing& figure, const fs::path& file) {
    fs::create_directories(file.parent_path());
    if (!figure.parts.empty()) {
        std::vector<Cut> cuts;
        for (const auto& part : figure.parts)
            cuts.push_back(cutOut(render(studio.withIcons(part.drawing.svg), part.drawing.width, part.drawing.height)));
        const auto [width, height] = arrange(cuts);
        const Surface sheet(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
        const Pen pen(cairo_create(sheet.get()));
        std::ostringstream atlas;
        atlas << "sheet " << file.stem().string() << ".png " << figure.perUnit << '\n';
        for (std::size_t i = 0; i < cuts.size(); ++i) {
            const Cut& cut = cuts[i];
            if (!cut.picture) continue;
            cairo_save(pen.get());
            cairo_rectangle(pen.get(), cut.x, cut.y, cut.width, cut.height);
            cairo_clip(pen.get());
            cairo_set_source_surface(pen.get(), cut.picture.get(), cut.x - cut.left, cut.y - cut.top);
            cairo_paint(pen.get());
            cairo_restore(pen.get());
            const Drawing& drawing = figure.parts[i].drawing;
            atlas << figure.parts[i].name << ' ' << cut.x << ' ' << cut.y << ' ' << cut.width << ' ' << cut.height
                  << ' ' << drawing.width / 2. - cut.left << ' ' << drawing.height / 2. - cut.top << '\n';
        }
        const fs::path picture = fs::path(file).replace_extension(".png");
        if (cairo_surface_write_to_png(sheet.get(), picture.c_str()) != CAIRO_STATUS_SUCCESS)
            throw PaintError("can't write " + picture.string());
        write(fs::path(file).replace_extension(".atlas"), atlas.str());
    }
    write(file, figure.model);
}
