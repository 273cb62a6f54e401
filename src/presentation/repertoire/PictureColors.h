#pragma once
#include "engine/picture/Image.h"

namespace Game {

using engine::Color;
using engine::Image;

// What a picture is like as a whole. An empty one is black.
Color getAverageColorOfTexture(const Image& image);        // of the numbers in its file: quick
Color getAverageColorOfTexture_HQ(const Image& image);     // of its light
Color getAverageHSVColorOfTexture_HQ(const Image& image);  // of hue, saturation and value, each by itself

std::string encodeTga(const Image& image);
void saveTextureToTGA(const Image& image, const std::filesystem::path& path);  // throws std::runtime_error

}
