#include "engine/picture/Image.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// The beginning of a camera's file, with nothing in its Exif list but how it was held.
std::string heldAs(int orientation, bool lowFirst) {
    const auto number = [&](int value, int size) {
        std::string bytes;
        for (int i = 0; i < size; ++i) bytes += char(value >> 8 * (lowFirst ? i : size - 1 - i) & 0xFF);
        return bytes;
    };
    const std::string exif = std::string("Exif\0\0", 6) + (lowFirst ? "II" : "MM") + number(42, 2) + number(8, 4) +
                             number(1, 2) + number(0x0112, 2) + number(3, 2) + number(1, 4) + number(orientation, 2) +
                             number(0, 2);
    const std::string earlier("\xFF\xE0\x00\x04\x00\x00", 6);
    return "\xFF\xD8" + earlier + "\xFF\xE1" + std::string(1, '\0') + char(exif.size() + 2) + exif;
}

}

TEST(Photo, StandsUprightHoweverTheCameraWasHeld) {
    // Red, green and blue lie in a row of three; where they must come to lie, from the top left corner on.
    const char* const upright[] = {"rgb", "bgr", "bgr", "rgb", "r/g/b", "r/g/b", "b/g/r", "b/g/r"};
    Image photo(3, 1);
    for (int x = 0; x < 3; ++x) photo.at(x, 0)[x] = 255;
    for (int orientation = 1; orientation <= 8; ++orientation)
        for (const bool lowFirst : {false, true}) {
            ASSERT_EQ(photoOrientation(heldAs(orientation, lowFirst)), orientation);
            const Image turned = turnedUpright(photo, orientation);
            std::string seen;
            for (int y = 0; y < turned.height; ++y) {
                if (y) seen += '/';
                for (int x = 0; x < turned.width; ++x)
                    seen += "rgb"[std::max_element(turned.at(x, y), turned.at(x, y) + 3) - turned.at(x, y)];
            }
            EXPECT_EQ(seen, upright[orientation - 1]) << orientation;
        }
    const std::string whole = heldAs(6, true);
    for (std::size_t length = 0; length < whole.size() - 4; ++length)
        EXPECT_EQ(photoOrientation(whole.substr(0, length)), 1) << "a file that ends too early";
}
