#pragma once
#include <filesystem>

#include "engine/math/Palette.h"

namespace engine {

// A picture in memory: rows from the top, four bytes a point (red, green, blue, alpha; sRGB, not multiplied by alpha).
struct Image {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;

    Image() = default;
    Image(int width, int height) : width(width), height(height), pixels(std::size_t(width) * std::size_t(height) * 4) {}

    bool isEmpty() const { return pixels.empty(); }
    std::uint8_t* at(int x, int y) { return &pixels[(std::size_t(y) * std::size_t(width) + std::size_t(x)) * 4]; }
    const std::uint8_t* at(int x, int y) const { return const_cast<Image*>(this)->at(x, y); }
    Color colorAt(int x, int y) const;
};

// Reads PNG, JPEG and GIF (its first picture). Throws std::runtime_error when the data is damaged or the picture has
// more than `mostPixels`. From any thread.
Image decodeImage(std::string_view data, int mostPixels = 4096 * 4096);
Image decodeImageSize(std::string_view data, int mostPixels = 4096 * 4096);  // without its pixels, from the first bytes
std::string encodePng(const Image& image);
void writePng(const std::filesystem::path& file, const Image& image);  // throws std::runtime_error

// How far two pictures of one size lie apart. Edges that moved by part of a pixel change few points by much, a wrong
// colour changes many by little: look at both.
struct ImageDifference {
    double mean = 0;         // over all points and colours, 0..255
    double strongShare = 0;  // of points in which a colour differs by more than 24 of 255
};
ImageDifference difference(const Image& a, const Image& b);  // sizes that differ: everything is different

// A camera writes its picture as the sensor saw it, and beside it how it was held: the Exif orientation, 1 to 8. 1 is
// upright; so is a file that does not say.
int photoOrientation(std::string_view jpeg);
Image turnedUpright(Image photo, int orientation);

}
