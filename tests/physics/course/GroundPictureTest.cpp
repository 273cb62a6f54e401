/*
 * Packs a picture of 8 by 8 values a layer, reads it back unchanged, then damages the bytes in
 * three ways that must each throw.
 */
#include "physics/course/GroundPicture.h"

#include <gtest/gtest.h>

namespace Game {

TEST(GroundPicture, PacksWithoutLossAndRefusesDamage) {
    GroundPicture picture{8, -100.5f, 20, 1.7f, {}};
    unsigned seed = 1;
    // The cast keeps the low 16 bits, so the values run 149, 11249, -8219 and no layer starts
    // again from the first.
    for (auto& layer : picture.values)
        for (int i = 0; i < 64; ++i)
            layer.push_back(std::int16_t(seed = seed * 75 + 74));  // jumps over the whole range
    std::string packed = pack(picture);

    GroundPicture read = unpackGroundPicture(packed);
    EXPECT_EQ(read.values, picture.values);
    EXPECT_EQ(read.cornerX, -100.5f);
    EXPECT_EQ(read.cell, 1.7f);

    EXPECT_THROW(unpackGroundPicture(packed.substr(0, packed.size() - 9)), std::runtime_error);
    packed[4] = 7;  // the size
    EXPECT_THROW(unpackGroundPicture(packed), std::runtime_error);
    EXPECT_THROW(unpackGroundPicture("GPI1"), std::runtime_error);
}

}
