#include <gtest/gtest.h>

#include "engine/math/Functions.h"
#include "engine/sound/AudioSource.h"
#include "engine/world/World.h"

using namespace engine;

namespace {

std::shared_ptr<AudioClip> tone(float pitch, double length) {
    auto clip = std::make_shared<AudioClip>();
    for (int i = 0; i < int(length * clip->rate); ++i)
        clip->samples.push_back(std::int16_t(3000 * sine(float(i) / float(clip->rate) * pitch * 2 * pi)));
    return clip;
}

struct SoundTest : testing::Test {
    World world{{.clock = std::make_shared<ManualClock>()}};
    World::Scope scope{world};
    SoundDevice& device = world.part<SoundDevice>();
};

std::vector<float> mixOfAllVoices() {
    SoundDevice device;
    EXPECT_TRUE(device.open(SoundDevice::Output::Memory));
    for (int i = 0; i < SoundDevice::mostVoices; ++i)
        EXPECT_GE(device.play(tone(200.0f + 37 * i, 0.4), {0.2f, 0.8f + 0.01f * i, i % 2 == 0}), 0);
    EXPECT_EQ(device.play(tone(100, 1), {}), -1);
    std::vector<float> mix(48'000);
    device.render(mix);
    return mix;
}

}

TEST(Sound, TheSameMixTwiceIsTheSameToTheBit) {
    auto mix = mixOfAllVoices();
    EXPECT_EQ(mix, mixOfAllVoices());
    EXPECT_GT(*std::ranges::max_element(mix), 0.1f);
}

TEST_F(SoundTest, ASourceGoesTheSameWayWithAndWithoutADevice) {
    for (bool hasDevice : {false, true}) {
        if (hasDevice) {
            ASSERT_TRUE(device.open(SoundDevice::Output::Memory));
        }
        auto& source = Node::create("source").add<AudioSource>();
        source.setClip(tone(440, 0.5));
        source.setPitch(2);
        world.time.scale = 0;  // sounds go on
        world.frame();
        source.play();
        for (int i = 0; i < 14; ++i) world.frame();
        EXPECT_TRUE(source.isPlaying());
        for (int i = 0; i < 3; ++i) world.frame();
        EXPECT_FALSE(source.isPlaying());
        source.setLooping(true);
        source.play();
        source.fadeTo(0, 0.5s);
        for (int i = 0; i < 60; ++i) world.frame();
        EXPECT_TRUE(source.isPlaying());
        EXPECT_EQ(source.volume(), 0);
        std::vector<float> rest(96'000);
        device.render(rest), device.render(rest);  // what was still to come of the first clip, then silence
        EXPECT_EQ(*std::ranges::max_element(rest), 0) << "faded out, yet audible";
        source.node().destroy();
        world.frame();
    }
}

TEST(Sound, DamagedFilesAreErrors) {
    EXPECT_THROW(AudioClip::decode("x", "OggS"), std::runtime_error);
    EXPECT_THROW(AudioClip::decode("x", ""), std::runtime_error);
}
