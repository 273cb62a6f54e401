#pragma once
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
    // For an output to memory: the next stretch of the mix, two channels side by side. The same calls give the same
    // bits.
    void render(std::span<float> stereo);
    void pause(bool isPaused);     // everything stands still until it goes on
    void setVolume(float volume);  // of all there is, over each sound's own

    // -1 is none. When all voices sound, the least important one makes room: among equals the quietest, and that may be
    // the new one. Calls for a voice that was taken away change nothing.
    using Voice = int;
    struct Settings {
        float volume = 1, pitch = 1;
        bool isLooping = false;
        double start = 0;  // seconds
        float side = 0;    // -1: left, 1: right; for sounds of one channel
        int priority = 0;
    };
    Voice play(std::shared_ptr<const AudioClip> clip, const Settings& settings);
    void change(Voice voice, const Settings& settings);
    void stop(Voice voice);
    void release(Voice voice);  // plays out by itself

private:
    struct Mixer;
    std::unique_ptr<Mixer> mixer;
};

}
