#include "engine/math/ContentHash.h"

#include <gtest/gtest.h>

using engine::ContentHash;

// Names of bundles and versions of texts and game data are made of it: other values would bring every player all of
// them anew.
TEST(ContentHash, KeepsItsValues) {
    EXPECT_EQ(ContentHash().text(), "cbf29ce484222325");
    EXPECT_EQ(ContentHash().add("foo").add("bar").text(), "85944171f73967e8");
    EXPECT_EQ(ContentHash().add("\xff").value(), 0xaf64724c8602eb6eu);
}
