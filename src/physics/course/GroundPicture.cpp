/*
 * Packs a hole's ground picture into a short string and restores it without loss. Each value is
 * replaced by its difference from what its neighbours foretell, which leaves small numbers that
 * deflate well. Both directions must use the same forecast, the same order of points and the same
 * split into low and high bytes, so a change to one needs the same change in the other.
 */
#include "physics/course/GroundPicture.h"

#include <stdexcept>

#include "engine/files/Deflate.h"

namespace Game {

namespace {

constexpr char groundPictureMark[4] = {'G', 'P', 'I', '2'};
constexpr int largestSize = 4096;

// Copied byte for byte into the packed data, so its fields, their order and their sizes are the
// file format.
struct Header {
    char mark[4];
    std::int32_t size;
    float cornerX, cornerZ, cell;
};

// Distances and slopes change evenly, so each value is near to what its neighbours to the left and below foretell.
int foretold(const std::vector<std::int16_t>& values, int size, int x, int z) {
    std::size_t at = std::size_t(z) * std::size_t(size) + std::size_t(x), row = std::size_t(size);
    if (x == 0) return z == 0 ? 0 : values[at - row];
    if (z == 0) return values[at - 1];
    // Carries the slope on: 10 to the left, 12 below and 9 between them foretell 13. On an evenly
    // sloping plane the difference is 0.
    return values[at - 1] + values[at - row] - values[at - row - 1];
}

}

std::string pack(const GroundPicture& picture) {
    // Each layer must hold size x size values, and unpacking accepts only sizes from 1 to 4096.
    const std::size_t count = std::size_t(picture.size) * std::size_t(picture.size);
    // Low bytes, then high bytes: the latter are nearly all alike.
    std::string plain(count * GroundPicture::layers * 2, '\0');
    std::size_t at = 0;
    for (const auto& layer : picture.values)
        for (int z = 0; z < picture.size; ++z)
            for (int x = 0; x < picture.size; ++x, ++at) {
                int left = layer[std::size_t(z) * std::size_t(picture.size) + std::size_t(x)] -
                           foretold(layer, picture.size, x, z);
                // The sign moves to the lowest bit: 3 becomes 6 and -3 becomes 5, so the high byte
                // stays 0. A difference too large for 16 bits wraps around, and wraps back when it
                // is added again.
                auto bits = std::uint16_t(std::int16_t(left) << 1 ^
                                          std::int16_t(left) >> 15);  // small numbers of either sign stay small
                plain[at] = char(bits);
                plain[at + count * GroundPicture::layers] = char(bits >> 8);
            }
    Header header{{}, picture.size, picture.cornerX, picture.cornerZ, picture.cell};
    std::memcpy(header.mark, groundPictureMark, 4);
    std::string packed(reinterpret_cast<const char*>(&header), sizeof header);
    packed += engine::deflated(plain, engine::Wrapping::Short);
    return packed;
}

GroundPicture unpackGroundPicture(std::string_view packed) {
    Header header;
    if (packed.size() < sizeof header) throw std::runtime_error("a ground picture is cut off");
    std::memcpy(&header, packed.data(), sizeof header);
    // The size is checked before memory is reckoned from it; the largest one allows about 302
    // million bytes.
    if (std::memcmp(header.mark, groundPictureMark, 4) != 0 || header.size < 1 || header.size > largestSize)
        throw std::runtime_error("this is no ground picture");
    const std::size_t count = std::size_t(header.size) * std::size_t(header.size);
    const std::string plain =
        engine::inflated(packed.substr(sizeof header), engine::Wrapping::Short, count * GroundPicture::layers * 2);
    // The loops below read without checking bounds, so the length must be exact.
    if (plain.size() != count * GroundPicture::layers * 2) throw std::runtime_error("a ground picture is damaged");

    GroundPicture picture{header.size, header.cornerX, header.cornerZ, header.cell, {}};
    std::size_t at = 0;
    for (auto& layer : picture.values) {
        layer.resize(count);
        for (int z = 0; z < header.size; ++z)
            for (int x = 0; x < header.size; ++x, ++at) {
                auto byte = [&plain](std::size_t i) { return unsigned(static_cast<unsigned char>(plain[i])); };
                const unsigned bits = byte(at) | byte(at + count * GroundPicture::layers) << 8;
                // Undoes the sign step: 5 gives 2 with all bits turned, which is -3, and 6 gives
                // 3.
                auto left = std::int16_t(std::uint16_t(bits >> 1 ^ (0u - (bits & 1))));
                // foretold() reads values restored just before, so rows must be filled from the
                // first on, and each from its start.
                layer[std::size_t(z) * std::size_t(header.size) + std::size_t(x)] =
                    std::int16_t(foretold(layer, header.size, x, z) + left);
            }
    }
    return picture;
}

}
