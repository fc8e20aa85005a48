#include "tools/pack/bitmap.h"

#include <librsvg/rsvg.h>
#include <png.h>

#include <memory>
#include <stdexcept>

namespace {

template <auto Free>
struct Freer {
    void operator()(auto* object) const { Free(object); }
};
using Surface = std::unique_ptr<cairo_surface_t, Freer<cairo_surface_destroy>>;
using Context = std::unique_ptr<cairo_t, Freer<cairo_destroy>>;
using Handle = std::unique_ptr<RsvgHandle, Freer<g_object_unref>>;

[[noreturn]] void Fail(GError* error) {
    const std::string text = error ? error->message : "cannot be drawn";
    g_clear_error(&error);
    throw std::runtime_error(text);
}

Surface SurfaceOf(Bitmap& bitmap) {
    return Surface(cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(bitmap.pixels.data()),
                                                       CAIRO_FORMAT_ARGB32, bitmap.width, bitmap.height,
                                                       bitmap.width * 4));
}

png_image ImageOf(const Bitmap& bitmap) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(bitmap.width);
    image.height = static_cast<png_uint_32>(bitmap.height);
    image.format = PNG_FORMAT_BGRA;
    return image;
}

}  // namespace

Bitmap DrawSvg(std::string_view svg, int width, int height, int margin) {
    GError* error = nullptr;
    GInputStream* stream =
        g_memory_input_stream_new_from_data(svg.data(), static_cast<gssize>(svg.size()), nullptr);
    const Handle handle(
        rsvg_handle_new_from_stream_sync(stream, nullptr, RSVG_HANDLE_FLAG_UNLIMITED, nullptr, &error));
    g_object_unref(stream);
    if (!handle) Fail(error);

    Bitmap bitmap(width, height);
    const Surface surface = SurfaceOf(bitmap);
    const Context context(cairo_create(surface.get()));
    const RsvgRectangle whole{-1. * margin, -1. * margin, width + 2. * margin, height + 2. * margin};
    if (!rsvg_handle_render_document(handle.get(), context.get(), &whole, &error)) Fail(error);
    cairo_surface_flush(surface.get());
    return bitmap;
}

std::string ToPng(const Bitmap& bitmap, bool fast) {
    png_image image = ImageOf(bitmap);
    if (fast) image.flags |= PNG_IMAGE_FLAG_FAST;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string png(size, '\0');
    if (!png_image_write_to_memory(&image, png.data(), &size, 0, bitmap.pixels.data(), 0, nullptr)) {
        throw std::runtime_error(image.message);
    }
    png.resize(size);
    return png;
}

Bitmap FromPng(std::string_view png) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, png.data(), png.size()))
        throw std::runtime_error(image.message);
    image.format = PNG_FORMAT_BGRA;
    Bitmap bitmap(static_cast<int>(image.width), static_cast<int>(image.height));
    if (!png_image_finish_read(&image, nullptr, bitmap.pixels.data(), 0, nullptr))
        throw std::runtime_error(image.message);
    return bitmap;
}

std::string ToPlainPng(Bitmap bitmap) {
    std::string png;
    const auto append = [](void* out, const unsigned char* data, unsigned size) {
        static_cast<std::string*>(out)->append(reinterpret_cast<const char*>(data), size);
        return CAIRO_STATUS_SUCCESS;
    };
    if (cairo_surface_write_to_png_stream(SurfaceOf(bitmap).get(), append, &png) != CAIRO_STATUS_SUCCESS) {
        throw std::runtime_error("cannot be written as PNG");
    }
    return png;
}
