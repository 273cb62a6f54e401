/*
 * Times the mixing of as many voices as the device plays at once, into memory.
 */
#include "Bench.h"
#include "engine/sound/SoundDevice.h"

using namespace engine;

static Bench sound("sound", [] {
    SoundDevice device;
    if (!device.open(SoundDevice::Output::Memory)) return;
    auto clip = std::make_shared<AudioClip>();
    for (int i = 0; i < 48'000; ++i) clip->samples.push_back(std::int16_t(i * 37));
    for (int i = 0; i < SoundDevice::mostVoices; ++i) device.play(clip, {0.1f, 0.9f + 0.003f * float(i), true});
    std::vector<float> tenth(9600);
    // The buffer counts as 0.1 s of sound: 2 ms of work are 2%.
    report("sound.share_of_real_time_for_64_voices", secondsPerCall([&] { device.render(tenth); }) / 0.1 * 100, "%");
});
