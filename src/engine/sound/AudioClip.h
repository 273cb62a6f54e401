#pragma once
#include "engine/async/Promise.h"

namespace engine {

class World;

// A sound in memory: 16 bits, one or two channels. Shared by all sources that play it.
struct AudioClip {
    std::string name;
    int rate = 48'000;  // samples a second
    int channels = 1;
    std::vector<std::int16_t> samples;  // channels side by side; none yet while a long file is being read
    double announced = 0;               // seconds that it will have then; infinity while nobody knows

    bool isRead() const { return !samples.empty(); }
    double length() const { return isRead() ? double(samples.size()) / channels / rate : announced; }  // seconds

    // Throws std::runtime_error for what is no Ogg Vorbis file, or longer than ten minutes.
    static std::shared_ptr<AudioClip> decode(std::string name, std::string_view file);
    // "ball/hit" is sounds/ball/hit.ogg. Kept while somebody has it. None, with a log line, when it cannot be read.
    // Music and other long ones are read beside the frames.
    static std::shared_ptr<const AudioClip> load(World& world, const std::string& name);
    // The same for a caller that does not need it yet: nothing of it takes time in a frame.
    static Promise<std::shared_ptr<const AudioClip>> loadAhead(World& world, const std::string& name);
};

}
