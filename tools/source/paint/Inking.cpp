#include "Inking.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Strokes.h"

namespace {

using Rgb = std::array<double, 3>;

double smoothStep(double from, double to, double value) {
    const double t = std::clamp((value - from) / (to - from), 0., 1.);
    return t * t * (3 - 2 * t);
}

// Warms a colour of an icon. The icons shade white and grey things in lilac, which becomes cream and brown. Real
// colours become a little stronger.
Rgb warmed(Rgb colour) {
    const auto [red, green, blue] = colour;
    const double chroma = std::ranges::max(colour) - std::ranges::min(colour);
    const double light = .3 * red + .59 * green + .11 * blue;
    const double lilac =
        (1 - smoothStep(.17, .3, chroma)) * smoothStep(-.05, -.01, red - green) * smoothStep(-.03, .01, blue - green);
    const double depth = std::min(light * .5, (1 - light) * .9 + .03);
    const Rgb warm{light + depth * .36 + .02, light + .01, light - depth * .46};
    for (int i = 0; i < 3; ++i) {
        const double stronger = light + (colour[i] - light) * 1.1;
        colour[i] = std::clamp(std::lerp(stronger, warm[i], lilac), 0., 1.);
    }
    return colour;
}

// Warms the icon and returns its silhouette, without the haze that some icons have around them.
Surface warmAndTrace(cairo_surface_t* icon) {
    const int width = cairo_image_surface_get_width(icon), height = cairo_image_surface_get_height(icon);
    Surface silhouette(cairo_image_surface_create(CAIRO_FORMAT_A8, width, height));
    cairo_surface_flush(icon);
    for (int y = 0; y < height; ++y) {
        unsigned char* pixel = cairo_image_surface_get_data(icon) + y * cairo_image_surface_get_stride(icon);
        unsigned char* trace =
            cairo_image_surface_get_data(silhouette.get()) + y * cairo_image_surface_get_stride(silhouette.get());
        for (int x = 0; x < width; ++x, pixel += 4) {
            const double alpha = pixel[3];
            if (alpha == 0) continue;
            trace[x] = static_cast<unsigned char>(255 * smoothStep(110, 255, alpha));
            const Rgb colour = warmed({pixel[2] / alpha, pixel[1] / alpha, pixel[0] / alpha});
            for (int i = 0; i < 3; ++i) pixel[2 - i] = static_cast<unsigned char>(colour[i] * alpha);
        }
    }
    cairo_surface_mark_dirty(icon);
    cairo_surface_mark_dirty(silhouette.get());
    return silhouette;
}

}  // namespace

Surface inked(Surface icon, double line, std::string_view ink) {
    const int width = cairo_image_surface_get_width(icon.get()), height = cairo_image_surface_get_height(icon.get());
    const Surface silhouette = warmAndTrace(icon.get());

    const Surface grown(cairo_image_surface_create(CAIRO_FORMAT_A8, width, height));
    const Pen stamp(cairo_create(grown.get()));
    constexpr int turns = 20;
    for (const double reach : {line * .45, line - .3})
        for (int i = 0; i < turns; ++i)
            cairo_mask_surface(stamp.get(), silhouette.get(), reach * std::cos(2 * M_PI * i / turns),
                               reach * std::sin(2 * M_PI * i / turns));

    Surface result(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
    const Pen pen(cairo_create(result.get()));
    const auto [red, green, blue] = channels(ink);
    for (const auto& [opacity, drop] : {std::pair(.26, line * .9), std::pair(1., 0.)}) {
        cairo_set_source_rgba(pen.get(), red / 255., green / 255., blue / 255., opacity);
        cairo_mask_surface(pen.get(), grown.get(), 0, drop);
    }
    cairo_set_source_surface(pen.get(), icon.get(), 0, 0);
    cairo_paint(pen.get());
    return result;
}
