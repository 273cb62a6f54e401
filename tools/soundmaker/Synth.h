#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/random/Random.h"

// Sounds made from a few parts: ringing modes, shaped noise, plucked strings.
namespace Game::soundmaker {

inline constexpr int rate = 48'000;

class Sound {
public:
    explicit Sound(double seconds) : samples(std::size_t(seconds * rate)) {}

    // Rings at a pitch and dies away: `decay` is the time in which it loses 60 dB.
    struct Mode { double pitch, level, decay; };
    Sound& ring(double at, const std::vector<Mode>& modes, double attack = 0.0005);
    // Noise between two pitches, that swells within `attack` and loses 60 dB within `decay`.
    Sound& hiss(double at, double low, double high, double level, double attack, double decay, std::uint64_t seed = 1);
    // A tone whose pitch glides.
    Sound& glide(double at, double length, double from, double to, double level, double wobble = 0,
                 double wobbleLevel = 0);
    Sound& pluck(double at, double pitch, double level, double decay, double brightness = 0.5, std::uint64_t seed = 1);
    Sound& add(const Sound& other, double at, double level);
    Sound& shape(const std::function<double(double time)>& level);
    Sound& room(double size, double level);  // a short, soft echo
    Sound& far(double highest);              // what lies above this pitch stays on the way
    Sound& loop(double overlap);             // noise: the end flows into the beginning
    Sound& ringOver(double tail);            // notes: what still rings at the end sounds on over the beginning
    // As loud as this, in decibels below the loudest there is, where it is loudest; heard from a phone, which has no
    // bass.
    Sound& loud(double decibels);

    double length() const { return double(samples.size()) / rate; }
    std::vector<float> samples;

private:
    void put(std::size_t place, double value) { if (place < samples.size()) samples[place] += float(value); }
};

std::string encodeOgg(const Sound& sound, float quality = 0.4f);

}
