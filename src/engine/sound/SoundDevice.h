#pragma once
#include <memory>
#include <span>

#include "engine/sound/AudioClip.h"

namespace engine {

// Where a world's sounds go (`world.part<SoundDevice>()`). Silent until it is opened; sources play all the same, so
// that the game runs the same way with and without sound.
class SoundDevice {
public:
    static constexpr int mostVoices = 64;
    static constexpr int rate = 48'000;
    enum class Output { Speakers, Memory };

    SoundDevice();
    ~SoundDevice();

    bool open(Output output);  // false, with a log line, when there is no such device
    // For an output to memory: the next stretch of the mix, two channels side by side. The same calls give the same bits.
    void render(std::span<float> stereo);
    void pause(bool isPaused);

    using Voice = int;  // -1 is none
    struct Settings { float volume = 1, pitch = 1; bool isLooping = false; double start = 0; };
    Voice play(std::shared_ptr<const AudioClip> clip, const Settings& settings);  // none when all voices are taken
    void change(Voice voice, const Settings& settings);
    void stop(Voice voice);
    void release(Voice voice);  // plays out by itself

private:
    struct Mixer;
    std::unique_ptr<Mixer> mixer;
};

}
