#pragma once
#include <gtest/gtest.h>

#include "engine/blueprint/Blueprint.h"
#include "engine/math/Functions.h"
#include "engine/world/World.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

// The game's own sound manager, whose mix goes into memory, frame by frame.
struct SoundFixture : testing::Test {
    World world{{.clock = std::make_shared<ManualClock>(), .usesThreads = false}};
    World::Scope scope{world};
    SoundDevice& device = world.part<SoundDevice>();
    GameSoundManager* sounds = nullptr;

    SoundFixture() {
        EXPECT_TRUE(device.open(SoundDevice::Output::Memory));
        sounds = Blueprint::load(world, "Common/Sounds")->instantiate().get<GameSoundManager>();
        world.frame();
    }

    // Steps the game, and gives the highest point of the mix in its last 50 ms.
    float run(double seconds) {
        constexpr int frames = 3;
        std::array<float, frames> heard{};
        const int count = std::max(int(seconds * 60 + 0.5), frames);
        for (int i = 0; i < count; ++i) {
            world.frame();
            std::vector<float> mix(1600);
            device.render(mix);
            heard[std::size_t(i % frames)] = std::abs(*std::ranges::max_element(mix));
            loudest = std::max(loudest, heard[std::size_t(i % frames)]);
        }
        return *std::ranges::max_element(heard);
    }
    float loudest = 0;

    // Ten seconds of a tone whose pitch is a multiple of 10; its height in the mix is 0.1 at full volume.
    static std::shared_ptr<const AudioClip> tone(int pitch = 480) {
        auto clip = std::make_shared<AudioClip>();
        const int repeats = clip->rate / 10;
        for (int i = 0; i < repeats; ++i)
            clip->samples.push_back(
                std::int16_t(3277 * sine(float(i * pitch % clip->rate) / float(clip->rate) * 2 * pi)));
        clip->samples.reserve(std::size_t(clip->rate) * 10);
        while (int(clip->samples.size()) < clip->rate * 10)
            clip->samples.push_back(clip->samples[clip->samples.size() - std::size_t(repeats)]);
        return clip;
    }
};

}
