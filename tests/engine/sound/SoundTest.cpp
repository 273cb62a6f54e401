/*
 * Plays generated tones and measures what the device mixes into memory, so no loudspeaker is
 * needed. A clip is played either on the device directly or through an AudioSource in the world.
 * Frames move the sources on and pass their place and volume to the device, while render fetches
 * the samples; neither does the other's work. Tests with sources therefore run their frames first
 * and listen afterwards.
 */
#include <gtest/gtest.h>

#include "engine/math/Functions.h"
#include "engine/picture/Camera.h"
#include "engine/sound/AudioSource.h"
#include "engine/world/World.h"

using namespace engine;

namespace {

std::shared_ptr<AudioClip> tone(float pitch, double length) {
    auto clip = std::make_shared<AudioClip>();
    // The peak of 3000 is about 0.09 of the full 16-bit range, which leaves room for many voices
    // at once.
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
    // Each call has a device of its own, so nothing from an earlier mix can reach the next.
    SoundDevice device;
    EXPECT_TRUE(device.open(SoundDevice::Output::Memory));
    for (int i = 0; i < SoundDevice::mostVoices; ++i)
        EXPECT_GE(device.play(tone(200.0f + 37 * i, 0.4), {0.2f, 0.8f + 0.01f * i, i % 2 == 0}), 0);
    // All voices are taken by louder sounds, so this one gets none.
    EXPECT_EQ(device.play(tone(100, 1), {.volume = 0.1f}), -1);
    // Left and right samples alternate, so this holds 24,000 of each.
    std::vector<float> mix(48'000);
    device.render(mix);
    return mix;
}

}

TEST(Sound, TheSameMixTwiceIsTheSameToTheBit) {
    auto mix = mixOfAllVoices();
    // The numbers are compared exactly, so the mix must not depend on timing. The line after it
    // rules out silence, which would be equal as well.
    EXPECT_EQ(mix, mixOfAllVoices());
    EXPECT_GT(*std::ranges::max_element(mix), 0.1f);
}

TEST_F(SoundTest, WhenAllVoicesSoundTheLeastImportantMakesRoom) {
    ASSERT_TRUE(device.open(SoundDevice::Output::Memory));
    std::vector<SoundDevice::Voice> voices;
    // Voice 7 is the quietest of equals and so the first that has to go.
    for (int i = 0; i < SoundDevice::mostVoices; ++i)
        voices.push_back(device.play(tone(440, 1), {.volume = i == 7 ? 0.1f : 0.5f, .priority = 1}));
    EXPECT_EQ(device.play(tone(440, 1), {.volume = 1}), -1) << "louder, but less important";
    // Priority counts before volume: even a silent sound gets in when it is more important, and it
    // takes over voice 7.
    const auto taken = device.play(tone(440, 1), {.volume = 0, .priority = 2});
    EXPECT_GE(taken, 0);
    // The old handle must not stop the new sound. If it did, a voice would be free and the next
    // play would succeed.
    device.stop(voices[7]);  // which is somebody else's now
    EXPECT_EQ(device.play(tone(440, 1), {.volume = 0.1f, .priority = 1}), -1);
}

TEST_F(SoundTest, WhatStandsInTheWorldIsHeardFromThere) {
    ASSERT_TRUE(device.open(SoundDevice::Output::Memory));
    // The camera is the ear. It is at the origin and looks along z, so positive x is to its right.
    Node::create("Ear").add<Camera>();
    auto& source = Node::create("Brook").add<AudioSource>();
    source.setClip(tone(440, 1));
    source.setLooping(true);
    source.near = 10, source.far = 50;
    source.play();
    auto loudness = [&](const Vec3& place) {
        source.node().setPosition(place);
        world.frame();
        std::vector<float> mix(9600);
        device.render(mix);
        Vec2 most(0);
        // Only the second half is measured, which gives the mix time to settle after the move. The
        // result has left in x and right in y.
        for (std::size_t i = mix.size() / 2; i < mix.size(); i += 2)
            most = glm::max(most, Vec2(std::abs(mix[i]), std::abs(mix[i + 1])));
        return most;
    };
    // The three places are tried from left to right, as separate declarations would be.
    const Vec2 right = loudness({15, 0, 0}), further = loudness({30, 0, 0}), ahead = loudness({0, 0, 5});
    EXPECT_GT(right.y, right.x * 1.5f);
    EXPECT_GT(right.x, 0);
    EXPECT_LT(further.y, right.y * 0.7f);
    EXPECT_NEAR(ahead.x, ahead.y, 1e-3f);
    // At 60 the source is beyond its far limit of 50, where exactly nothing may be left.
    EXPECT_EQ(loudness({60, 0, 0}), Vec2(0));
}

TEST_F(SoundTest, ASourceGoesTheSameWayWithAndWithoutADevice) {
    // The first round runs before the device is opened, and the source has to keep time by itself.
    for (bool hasDevice : {false, true}) {
        if (hasDevice) {
            ASSERT_TRUE(device.open(SoundDevice::Output::Memory));
        }
        auto& source = Node::create("source").add<AudioSource>();
        source.setClip(tone(440, 0.5));
        // At double speed the half second lasts 15 frames: the source still plays after 14 and is
        // done after 17.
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
        // The fade takes 30 of the next 60 frames. Being silent does not end a looping source, so
        // it still plays.
        source.fadeTo(0, 0.5s);
        for (int i = 0; i < 60; ++i) world.frame();
        EXPECT_TRUE(source.isPlaying());
        EXPECT_EQ(source.volume(), 0);
        std::vector<float> rest(96'000);
        device.render(rest), device.render(rest);  // what was still to come of the first clip, then silence
        EXPECT_EQ(*std::ranges::max_element(rest), 0) << "faded out, yet audible";
        // The source has to be gone before the second round makes its own.
        source.node().destroy();
        world.frame();
    }
}

TEST_F(SoundTest, MusicThatIsStillBeingReadComesInWhereItWouldBe) {
    ASSERT_TRUE(device.open(SoundDevice::Output::Memory));
    auto music = std::make_shared<AudioClip>();
    // The length is known before there are any samples, so the source can already keep time.
    music->announced = 1;
    auto& source = Node::create("Band").add<AudioSource>();
    source.setClip(music);
    source.play();
    auto loudest = [&] {
        std::vector<float> mix(9600);
        device.render(mix);
        return *std::ranges::max_element(mix);
    };
    // These frames are 0.75 seconds of silence, during which the place in the music moves on.
    for (int i = 0; i < 45; ++i) world.frame();
    EXPECT_EQ(loudest(), 0);
    music->samples = tone(440, 1)->samples;
    world.frame();
    EXPECT_GT(loudest(), 0.05f);
    // With these, 62 frames have passed since the start, just over the announced second. Had the
    // music begun at its start when it arrived, it would still have most of itself to play.
    for (int i = 0; i < 16; ++i) world.frame();
    EXPECT_FALSE(source.isPlaying());
    loudest(), loudest();
    EXPECT_EQ(loudest(), 0) << "its end came later than announced";
}

TEST(Sound, DamagedFilesAreErrors) {
    // These four letters begin an Ogg page, but nothing follows them.
    EXPECT_THROW(AudioClip::decode("x", "OggS"), std::runtime_error);
    EXPECT_THROW(AudioClip::decode("x", ""), std::runtime_error);
}
