/*
 * Plays a burst and counts its quads: none before play(), 40 while it flies. After 100 frames
 * altogether it has stopped by itself and told so once.
 */
#include "engine/interface/ParticleBurst.h"

#include "InterfaceFixture.h"

namespace engine {

TEST_F(InterfaceFixture, ABurstFliesOutAndEndsOnce) {
    auto& burst = box(root, {500, 500}, {80, 80}).node().add<ParticleBurst>();
    int ended = 0;
    burst.onEnd.subscribe(&burst, [&] { ++ended; });
    QuadList quads;
    burst.build(quads);
    EXPECT_TRUE(quads.quads.empty());
    burst.play();
    for (int i = 0; i < 10; ++i) world.frame();
    burst.build(quads);
    EXPECT_EQ(quads.quads.size(), 40u);
    for (int i = 0; i < 90; ++i) world.frame();
    EXPECT_FALSE(burst.isPlaying());
    EXPECT_EQ(ended, 1);
}

}
