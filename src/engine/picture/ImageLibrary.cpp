/*
 * Decodes, encodes and compares pictures, with the stb libraries compiled privately into this
 * source. decodeImage first goes through decodeImageSize, so the limits are checked before memory
 * is taken for pixels. Failures are thrown as std::runtime_error.
 */
#include <fstream>

#include "engine/picture/Image.h"

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_ONLY_GIF
#define STBI_NO_STDIO
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wsign-compare"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace engine {

Color Image::colorAt(int x, int y) const {
    // The coordinates are not checked and must lie inside the picture. The values are only scaled,
    // 51 to 0.2, and remain sRGB.
    const std::uint8_t* p = at(x, y);
    return {float(p[0]) / 255, float(p[1]) / 255, float(p[2]) / 255, float(p[3]) / 255};
}

Image decodeImageSize(std::string_view data, int mostPixels) {
    Image image;
    int parts = 0;
    // stb takes the length as an int, so longer data is refused before the cast could cut it.
    if (data.size() > std::size_t(std::numeric_limits<int>::max()) ||
        !stbi_info_from_memory(reinterpret_cast<const stbi_uc*>(data.data()), int(data.size()), &image.width,
                               &image.height, &parts))
        throw std::runtime_error("this is no picture of a known kind");
    // Multiplied in 64 bits: 65536 x 65536 would overflow an int and could slip under the limit.
    // By default 4096 x 4096 just passes.
    if (image.width < 1 || image.height < 1 || std::int64_t(image.width) * image.height > mostPixels)
        throw std::runtime_error("the picture is too large: " + std::to_string(image.width) + "x" +
                                 std::to_string(image.height));
    return image;
}

Image decodeImage(std::string_view data, int mostPixels) {
    Image image = decodeImageSize(data, mostPixels);
    int parts = 0;
    // The 4 asks for four channels whatever the file holds, which the size of the copy below
    // relies on. The pointer frees stb's memory even if that copy throws.
    std::unique_ptr<stbi_uc, void (*)(void*)> read(
        stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(data.data()), int(data.size()), &image.width,
                              &image.height, &parts, 4),
        stbi_image_free);
    if (!read) throw std::runtime_error("the picture is damaged");
    image.pixels.assign(read.get(), read.get() + std::size_t(image.width) * std::size_t(image.height) * 4);
    return image;
}

std::string encodePng(const Image& image) {
    std::string file;
    auto append = [](void* file, void* data, int size) {
        static_cast<std::string*>(file)->append(static_cast<char*>(data), std::size_t(size));
    };
    // stb hands over the file in pieces, which append collects. It reads width * height * 4 bytes,
    // so an image from decodeImageSize, which has a size but no pixels, must not be passed.
    if (!stbi_write_png_to_func(append, &file, image.width, image.height, 4, image.pixels.data(), image.width * 4))
        throw std::runtime_error("the picture could not be written");
    return file;
}

void writePng(const std::filesystem::path& file, const Image& image) {
    std::ofstream out(file, std::ios::binary);
    out << encodePng(image);
    // One check is enough: a stream that failed to open or to write stays failed through the
    // flush.
    if (!out.flush()) throw std::runtime_error("can't write " + file.string());
}

ImageDifference difference(const Image& a, const Image& b) {
    // Two empty pictures count as different too, which also avoids dividing by zero points below.
    if (a.width != b.width || a.height != b.height || a.isEmpty()) return {255, 1};
    constexpr int strong = 24;
    double sum = 0;
    std::size_t strongPoints = 0;
    for (std::size_t i = 0; i < a.pixels.size(); i += 4) {
        int most = 0;
        // Alpha is left out of the comparison.
        for (std::size_t part = 0; part < 3; ++part) {
            int apart = std::abs(int(a.pixels[i + part]) - int(b.pixels[i + part]));
            sum += apart;
            most = std::max(most, apart);
        }
        // A point counts once, by its strongest colour, and a difference of exactly 24 does not
        // count. If one of two points differs by 30 in red alone, the mean is 30 / 2 / 3 = 5 and
        // the share 0.5.
        strongPoints += most > strong;
    }
    double points = double(a.pixels.size()) / 4;
    return {sum / points / 3, double(strongPoints) / points};
}

}
