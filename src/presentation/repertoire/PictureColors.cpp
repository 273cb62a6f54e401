/*
 * Boils a picture down to one colour in three ways, and writes pictures as TGA. The averages share
 * mean, which runs a conversion on each point and averages the four results. The HQ ones convert
 * the stored sRGB numbers to linear light first and convert the result back at the end, since a
 * mean of stored numbers comes out darker than the mixed light.
 */
#include "presentation/repertoire/PictureColors.h"

#include <cmath>
#include <fstream>

#include "engine/math/Functions.h"
#include "engine/math/Vector.h"

namespace Game {

using namespace engine;

namespace {

// The sRGB curve, straight near black and a power above: a stored 0.5 is about 0.214 of full
// light. fromLight is its inverse.
float toLight(float part) { return part <= 0.04045f ? part / 12.92f : power((part + 0.055f) / 1.055f, 2.4f); }
float fromLight(float part) { return part <= 0.0031308f ? part * 12.92f : 1.055f * power(part, 1 / 2.4f) - 0.055f; }

// Hue is counted in turns, from 0 to below 1, not in degrees.
Vec3 toHsv(const Vec3& c) {
    const float value = std::max({c.x, c.y, c.z}), range = value - std::min({c.x, c.y, c.z});
    // Greys have no hue, and black would also divide by a value of zero below.
    if (range <= 0) return {0, 0, value};
    const float hue = value == c.x   ? (c.y - c.z) / range
                      : value == c.y ? 2 + (c.z - c.x) / range
                                     : 4 + (c.x - c.y) / range;
    // Red with more blue than green comes out negative: (1, 0, 0.5) gives -0.5, which becomes 5.5
    // and then 0.917 of a turn.
    return {(hue < 0 ? hue + 6 : hue) / 6, range / value, value};
}

Vec3 fromHsv(const Vec3& hsv) {
    auto part = [&](float turn) {
        const float at = std::fmod(hsv.x * 6 + turn, 6.0f);
        // For hue 0, red has at = 5, which clamps to 0 and leaves the full value; green at 3 and
        // blue at 1 both clamp to 1 and are lowered by the saturation.
        return hsv.z * (1 - hsv.y * glm::clamp(std::min(at, 4 - at), 0.0f, 1.0f));
    };
    return {part(5), part(3), part(1)};
}

// The mean of what `read` makes of each point.
template <class Read>
Vec4 mean(const Image& image, Read read) {
    double sum[4] = {};
    for (int y = 0; y < image.height; ++y)
        for (int x = 0; x < image.width; ++x) {
            const Vec4 point = read(image.colorAt(x, y));
            for (int i = 0; i < 4; ++i) sum[i] += double(point[i]);
        }
    // At least 1, so that an empty picture gives zeros instead of a division by zero.
    const double count = std::max(image.width * image.height, 1);
    return {sum[0] / count, sum[1] / count, sum[2] / count, sum[3] / count};
}

Vec3 lightOf(const Color& color) { return {toLight(color.r), toLight(color.g), toLight(color.b)}; }

}

Color getAverageColorOfTexture(const Image& image) {
    const Vec4 color = mean(image, [](const Color& c) { return Vec4(c.r, c.g, c.b, c.a); });
    return {color.x, color.y, color.z, color.w};
}

Color getAverageColorOfTexture_HQ(const Image& image) {
    const Vec4 light = mean(image, [](const Color& c) { return Vec4(lightOf(c), 1); });
    return {fromLight(light.x), fromLight(light.y), fromLight(light.z), 1};
}

Color getAverageHSVColorOfTexture_HQ(const Image& image) {
    // Hue is averaged as a plain number, not around the circle: 0.1 and 0.9 give 0.5.
    const Vec3 light = fromHsv(Vec3(mean(image, [](const Color& c) { return Vec4(toHsv(lightOf(c)), 1); })));
    return {fromLight(light.x), fromLight(light.y), fromLight(light.z), 1};
}

std::string encodeTga(const Image& image) {
    constexpr char trueColor = 2, bits = 32, alphaBitsFromTheTop = 8 | 32;
    std::string file(18, '\0');
    auto setNumber = [&](std::size_t at, int number) {
        // Low byte first, as TGA wants it: 300 becomes 44, 1. Two bytes hold sizes up to 65535.
        file[at] = char(number & 255), file[at + 1] = char(number >> 8);
    };
    file[2] = trueColor, file[16] = bits, file[17] = alphaBitsFromTheTop;
    setNumber(12, image.width), setNumber(14, image.height);
    for (std::size_t i = 0; i < image.pixels.size(); i += 4)
        for (std::size_t part : {2, 1, 0, 3}) file += char(image.pixels[i + part]);
    return file;
}

void saveTextureToTGA(const Image& image, const std::filesystem::path& path) {
    std::ofstream file(path, std::ios::binary);
    // Flushing before the test brings out errors, such as a full disk, that would otherwise pass
    // unnoticed when the stream closes.
    if (!(file << encodeTga(image)).flush()) throw std::runtime_error("cannot write " + path.string());
}

}
