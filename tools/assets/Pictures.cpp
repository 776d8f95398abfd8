#include "tools/assets/Pictures.h"

#include <librsvg/rsvg.h>
#include <zlib.h>

#include <cstdint>
#include <memory>

#include "tools/assets/Expression.h"

namespace {

template <auto free>
struct Free {
    template <class T>
    void operator()(T* object) const {
        free(object);
    }
};
using Surface = std::unique_ptr<cairo_surface_t, Free<cairo_surface_destroy>>;

Surface draw(const std::string& svg) {
    GError* error = nullptr;
    auto check = [&error](bool fine) {
        if (fine) return;
        std::string reason = error ? error->message : "can't be drawn";
        g_clear_error(&error);
        throw Mistake(reason);
    };
    std::unique_ptr<RsvgHandle, Free<g_object_unref>> handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
    check(handle != nullptr);
    double width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle.get(), &width, &height))
        throw Mistake("the drawing has no size in pixels");
    Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, int(width), int(height)));
    std::unique_ptr<cairo_t, Free<cairo_destroy>> cairo(cairo_create(surface.get()));
    const RsvgRectangle all{0, 0, width, height};
    check(rsvg_handle_render_document(handle.get(), cairo.get(), &all, &error));
    cairo_surface_flush(surface.get());
    return surface;
}

cairo_status_t append(void* text, const unsigned char* bytes, unsigned count) {
    static_cast<std::string*>(text)->append(reinterpret_cast<const char*>(bytes), count);
    return CAIRO_STATUS_SUCCESS;
}

template <class Number>
void add(std::string& text, Number number) {
    text.append(reinterpret_cast<const char*>(&number), sizeof number);
}

// Returns a PVR file of version 3 in a "CCZ!" packet. Red, green, blue and alpha have eight bits each, and
// the colours are multiplied by alpha.
std::string packedPvr(cairo_surface_t* surface) {
    const int width = cairo_image_surface_get_width(surface),
              height = cairo_image_surface_get_height(surface);
    std::string pvr = "PVR\3";
    constexpr int multiplied = 2, asItIs = 0, bytes = 0, one = 1, noMetadata = 0;
    add(pvr, uint32_t(multiplied));
    pvr += std::string("rgba\x08\x08\x08\x08", 8);
    // Colour space and type of the channels, size, and depth, surfaces, faces and reduced copies.
    for (int value : {asItIs, bytes, height, width, one, one, one, one, noMetadata})
        add(pvr, uint32_t(value));
    for (int y = 0; y < height; ++y) {
        const auto* row = cairo_image_surface_get_data(surface) + y * cairo_image_surface_get_stride(surface);
        for (int x = 0; x < width; ++x)
            for (int channel : {2, 1, 0, 3}) pvr += char(row[4 * x + channel]);
    }
    uLongf size = compressBound(pvr.size());
    std::string packed(size, 0);
    compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(pvr.data()),
              pvr.size(), 6);
    packed.resize(size);
    std::string head("CCZ!\0\0\0\1\0\0\0\0", 12);
    for (int shift : {24, 16, 8, 0}) head += char(pvr.size() >> shift);
    return head + packed;
}

// JPEG, for large pictures without transparency.
std::string jpeg(cairo_surface_t* surface) {
    const int width = cairo_image_surface_get_width(surface),
              height = cairo_image_surface_get_height(surface);
    std::unique_ptr<GdkPixbuf, Free<g_object_unref>> picture(
        gdk_pixbuf_new(GDK_COLORSPACE_RGB, false, 8, width, height));
    for (int y = 0; y < height; ++y) {
        const auto* from =
            cairo_image_surface_get_data(surface) + y * cairo_image_surface_get_stride(surface);
        guchar* to = gdk_pixbuf_get_pixels(picture.get()) + y * gdk_pixbuf_get_rowstride(picture.get());
        for (int x = 0; x < width; ++x)
            for (int channel : {2, 1, 0}) *to++ = from[4 * x + channel];
    }
    gchar* bytes = nullptr;
    gsize size = 0;
    if (!gdk_pixbuf_save_to_buffer(picture.get(), &bytes, &size, "jpeg", nullptr, "quality", "88", nullptr))
        throw Mistake("can't be written as JPEG");
    std::string file(bytes, size);
    g_free(bytes);
    return file;
}

}  // namespace

std::string drawPicture(const std::string& svg, const std::string& path) {
    const Surface surface = draw(svg);
    if (path.ends_with(".pvr.ccz")) return packedPvr(surface.get());
    if (path.ends_with(".jpg")) return jpeg(surface.get());
    if (!path.ends_with(".png")) throw Mistake("pictures are PNG, JPEG or packed PVR, not " + path);
    std::string png;
    cairo_surface_write_to_png_stream(surface.get(), append, &png);
    return png;
}
