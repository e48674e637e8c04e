// A painting as a PNG file.
#pragma once
#include "disc/make/recipe.h"
#include "disc/paint/look.h"

inline Bytes png_file(const Painting &picture) {
    Bytes file;
    // Cairo hands over the file in pieces, which are joined in order. The function captures
    // nothing, as Cairo takes a plain function pointer, so `file` comes through `to`.
    const auto append = [](void *to, const unsigned char *data, unsigned size) {
        static_cast<Bytes *>(to)->insert(static_cast<Bytes *>(to)->end(), data, data + size);
        return CAIRO_STATUS_SUCCESS;
    };
    if (cairo_surface_write_to_png_stream(picture.surface.get(), append, &file) != CAIRO_STATUS_SUCCESS)
        refuse("the picture can't be written");
    return file;
}
