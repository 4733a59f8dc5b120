#include "Render.h"

#include <librsvg/rsvg.h>

#include "Template.h"

Surface render(const std::string& svg, int width, int height) {
    GError* error = nullptr;
    const auto check = [&](bool good) {
        if (good) return;
        const std::string reason = error ? error->message : "unknown error";
        g_clear_error(&error);
        throw PaintError("the look gives no good SVG: " + reason);
    };
    const std::unique_ptr<GInputStream, Freed<g_object_unref>> stream(
        g_memory_input_stream_new_from_data(svg.data(), static_cast<gssize>(svg.size()), nullptr));
    const std::unique_ptr<RsvgHandle, Freed<g_object_unref>> handle(
        rsvg_handle_new_from_stream_sync(stream.get(), nullptr, RSVG_HANDLE_FLAG_UNLIMITED, nullptr, &error));
    check(handle != nullptr);
    Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
    const Pen pen(cairo_create(surface.get()));
    const RsvgRectangle whole{0, 0, double(width), double(height)};
    check(rsvg_handle_render_document(handle.get(), pen.get(), &whole, &error));
    return surface;
}

std::string asPng(cairo_surface_t* surface) {
    std::string png;
    cairo_surface_write_to_png_stream(
        surface,
        [](void* out, const unsigned char* data, unsigned length) {
            static_cast<std::string*>(out)->append(reinterpret_cast<const char*>(data), length);
            return CAIRO_STATUS_SUCCESS;
        },
        &png);
    return png;
}
