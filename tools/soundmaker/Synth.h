#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/random/Random.h"

// Sounds made from a few parts: ringing modes, shaped noise, gliding tones.
namespace Game::soundmaker {

inline constexpr int rate = 48'000;

class Sound {
public:
    explicit Sound(double seconds) : samples(std::size_t(seconds * rate)) {}

    // Rings at a pitch and dies away: `decay` is the time in which it loses 60 dB.
    struct Mode {
        double pitch, level, decay;
    };
    Sound& ring(double at, const std::vector<Mode>& modes, double attack = 0.0005);
    // Noise between two pitches, that swells within `attack` and loses 60 dB within `decay`.
    Sound& hiss(double at, double low, double high, double level, double attack, double decay, std::uint64_t seed = 1);
    // A tone whose pitch glides.
    Sound& glide(double at, double length, double from, double to, double level, double wobble = 0,
                 double wobbleLevel = 0);
    Sound& add(const Sound& other, double at, double level);
    Sound& shape(const std::function<double(double time)>& level);
    Sound& room(double size, double level);  // a short, soft echo
    Sound& far(double highest);              // what lies above this pitch stays on the way
    Sound& loop(double overlap);             // noise: the end flows into the beginning
    Sound& ringOver(double tail);            // notes: what still rings at the end sounds on over the beginning
    // As loud as this in its loudest 100 ms, in LUFS. Peaks that do not fit are held down for a moment, so that a short
    // click gets there, too.
    Sound& loud(double level);
    Sound& ending(double seconds);  // falls to silence at its end, so that it ends without a click

    double length() const { return double(samples.size()) / rate; }
    std::vector<float> samples;

private:
    void limit();
    void put(std::size_t place, double value) {
        if (place < samples.size()) samples[place] += float(value);
    }
};

// What differs each time that the same thing is struck: all that is made of it lies a little beside what is asked for.
class Take {
public:
    explicit Take(int number) : random(std::uint64_t(700 + number)) {}
    double near(double value, double share) { return value * (1 + share * random.between(-1.0f, 1.0f)); }
    std::vector<Sound::Mode> near(std::vector<Sound::Mode> modes, double pitch = 0.015, double level = 0.15) {
        for (auto& mode : modes) mode.pitch = near(mode.pitch, pitch), mode.level = near(mode.level, level);
        return modes;
    }
    std::uint64_t seed() { return random.next(); }

private:
    engine::Random random;
};

std::string encodeOgg(const Sound& sound, float quality = 0.4f);

}
