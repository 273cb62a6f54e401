/*
 * Makes a resized copy of a picture with stb_image_resize and leaves the source as it was.
 */
#include "assets/StreamedAssets.h"

#define STB_IMAGE_RESIZE_IMPLEMENTATION
#define STB_IMAGE_RESIZE_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wunused-parameter"
#pragma GCC diagnostic ignored "-Wunused-but-set-variable"
#include <stb/stb_image_resize.h>
#pragma GCC diagnostic pop

namespace Game {

Texture2D createReadableTexture(const Image& source, int width, int height) {
    auto scaled = std::make_shared<Image>(width, height);
    constexpr int colors = 4, alpha = 3;
    // A stride of 0 means that the rows follow each other without gaps. Naming channel 3 as alpha
    // weights the colors by it, so that hidden pixels do not tint the edges.
    if (!stbir_resize_uint8_srgb(source.pixels.data(), source.width, source.height, 0, scaled->pixels.data(), width,
                                 height, 0, colors, alpha, 0))
        throw std::invalid_argument("an empty picture has no other size");
    return scaled;
}

}
