// SVG text to pixels, by librsvg.
#pragma once

#include <cairo.h>

#include <memory>
#include <string>

template <auto Free>
struct Freed {
    template <class T>
    void operator()(T* thing) const {
        Free(thing);
    }
};
using Surface = std::unique_ptr<cairo_surface_t, Freed<cairo_surface_destroy>>;
using Pen = std::unique_ptr<cairo_t, Freed<cairo_destroy>>;

Surface render(const std::string& svg, int width, int height);
std::string asPng(cairo_surface_t* surface);
