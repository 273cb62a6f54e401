/*
 * Makes and reworks samples of one channel at 48 kHz. Tones and noise are added to what is already
 * there, and what lies past the end is dropped, so parts can overlap freely. The other steps
 * change the buffer in place, which makes their order matter. `loop` and `ringOver` shorten it and
 * nothing here lengthens it, so an echo needs its time reserved beforehand. `loud` belongs last,
 * as it measures the finished samples and limits their peaks.
 */
#include "Synth.h"

#include "engine/math/Functions.h"
#include "engine/sound/Loudness.h"

namespace Game::soundmaker {

using engine::cosine, engine::exponential, engine::pi, engine::sine;

namespace {

constexpr double silence = 6.9078;  // ln 1000: a level 60 dB lower

// At `decay` the level is a thousandth, at half of it about 0.032.
double fallen(double time, double decay) { return exponential(float(-silence * time / decay)); }
// Whole turns are dropped while still in double, as a float would lose the fraction in a long
// sound: 12.25 cycles become a quarter turn.
double wave(double cycles) { return sine(float((cycles - std::floor(cycles)) * 2 * pi)); }

// Two poles each way: takes what lies between two pitches.
struct Band {
    Band(double low, double high)
        : down(1 - exponential(float(-2 * pi * high / rate))), up(1 - exponential(float(-2 * pi * low / rate))) {}
    double operator()(double in) {
        // `b` is the input smoothed twice, which holds back what is above `high`; `c` and `d`
        // follow what is slower than `low` and are taken away. The state runs on between calls, so
        // a `Band` serves one stream, in order.
        a += down * (in - a), b += down * (a - b);
        c += up * (b - c), d += up * (b - c - d);
        return b - c - d;
    }
    double down, up, a = 0, b = 0, c = 0, d = 0;
};

}

Sound& Sound::ring(double at, const std::vector<Mode>& modes, double attack) {
    std::size_t start = std::size_t(at * rate);
    for (auto& mode : modes)
        for (std::size_t i = 0; start + i < samples.size() && double(i) / rate < mode.decay * 1.3; ++i) {
            double time = double(i) / rate;
            put(start + i,
                mode.level * std::min(1.0, time / attack) * fallen(time, mode.decay) * wave(time * mode.pitch));
        }
    return *this;
}

Sound& Sound::hiss(double at, double low, double high, double level, double attack, double decay, std::uint64_t seed) {
    engine::Random random(seed);
    Band band(low, high);
    std::size_t start = std::size_t(at * rate);
    for (std::size_t i = 0; start + i < samples.size() && double(i) / rate < attack + decay * 1.3; ++i) {
        double time = double(i) / rate;
        double shape = time < attack ? time / attack : fallen(time - attack, decay);
        put(start + i, level * shape * band(random.between(-1.0f, 1.0f)));
    }
    return *this;
}

Sound& Sound::glide(double at, double length, double from, double to, double level, double wobble, double wobbleLevel) {
    std::size_t start = std::size_t(at * rate), count = std::size_t(length * rate);
    double cycles = 0;
    for (std::size_t i = 0; i < count; ++i) {
        double t = double(i) / double(count), time = double(i) / rate;
        // Summing the pitch sample by sample keeps the wave unbroken while it glides; pitch times
        // time would run ahead of the pitch asked for.
        cycles += (from + (to - from) * t) * (1 + wobbleLevel * wave(time * wobble)) / rate;
        double shape = sine(float(pi * t));
        put(start + i, level * shape * shape * wave(cycles));
    }
    return *this;
}

Sound& Sound::add(const Sound& other, double at, double level) {
    std::size_t start = std::size_t(at * rate);
    for (std::size_t i = 0; i < other.samples.size(); ++i) put(start + i, other.samples[i] * level);
    return *this;
}

Sound& Sound::shape(const std::function<double(double)>& level) {
    for (std::size_t i = 0; i < samples.size(); ++i) samples[i] *= float(level(double(i) / rate));
    return *this;
}

Sound& Sound::room(double size, double level) {
    std::vector<float> dry = samples;
    // Each delay is fed from the dry copy, so the four echoes do not feed one another.
    for (double way : {0.0297, 0.0371, 0.0411, 0.0533}) {
        std::size_t delay = std::size_t(way * size * rate);
        std::vector<double> echo(samples.size());
        double soft = 0;
        for (std::size_t i = delay; i < samples.size(); ++i) {
            // Each trip keeps 0.6 of the echo and smooths it again, so the repeats grow weaker and
            // duller.
            soft += 0.35 * (dry[i - delay] + 0.6 * echo[i - delay] - soft);
            echo[i] = soft;
            samples[i] += float(level * soft);
        }
    }
    return *this;
}

Sound& Sound::loop(double overlap) {
    // Of 18 seconds with an overlap of 2, 16 are kept. The new first sample is the one that
    // followed the last kept one, so the seam does not click. The overlap must not exceed the
    // length, as `kept` is unsigned.
    std::size_t count = std::size_t(overlap * rate), kept = samples.size() - count;
    for (std::size_t i = 0; i < count; ++i) {
        float t = float(i) / float(count);  // equal power: both are noise to each other
        samples[i] = samples[i] * sine(t * pi / 2) + samples[kept + i] * cosine(t * pi / 2);
    }
    samples.resize(kept);
    return *this;
}

Sound& Sound::far(double highest) {
    // Two passes make the slope steeper; the lower bound of 1 Hz takes little more than a constant
    // offset.
    for (int times = 0; times < 2; ++times) {
        Band band(1, highest);
        for (float& sample : samples) sample = float(band(sample));
    }
    return *this;
}

Sound& Sound::ringOver(double tail) {
    const std::size_t kept = samples.size() - std::size_t(tail * rate);
    for (std::size_t i = kept; i < samples.size(); ++i) samples[i - kept] += samples[i];
    samples.resize(kept);
    return *this;
}

Sound& Sound::ending(double seconds) {
    const std::size_t count = std::min(std::size_t(seconds * rate), samples.size());
    for (std::size_t i = 0; i < count; ++i) samples[samples.size() - 1 - i] *= float(i) / float(count);
    return *this;
}

// Turned down a moment before each peak and up again after it, not cut off: that would rattle.
void Sound::limit() {
    constexpr float highest = 0.78f;                  // the encoder adds a little
    constexpr float before = 0.0004f, after = 0.03f;  // seconds
    const float falls = 1 / (before * rate), rises = 1 / (after * rate);
    std::vector<float> gain(samples.size());
    float now = 1;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        // The gain drops at once to what a peak needs, 0.5 for a sample of 1.56, then regains
        // 1/1440 of what is missing at each sample.
        now = std::min(now + (1 - now) * rises, highest / std::max(std::abs(samples[i]), highest));
        gain[i] = now;
    }
    // Going backwards turns those sudden drops into slopes that begin before the peak. The gain
    // never exceeds that of the first pass, so no sample ends above `highest`.
    for (std::size_t i = samples.size(); i-- > 0;) {
        now = std::min(now + (1 - now) * falls, gain[i]);
        samples[i] *= now;
    }
}

Sound& Sound::loud(double level) {
    const std::vector<float> plain = samples;
    double raised = level - engine::loudnessOf(samples);  // decibels
    for (int times = 0; times < 12; ++times) {            // what the limiter takes is given back
        const float factor = engine::power(10, float(raised) / 20);
        // Each round starts from the plain samples, so limiting does not pile up. If 6 dB were
        // added and 1 is still missing, the next round adds 7. After 12 rounds the level may still
        // fall short.
        for (std::size_t i = 0; i < plain.size(); ++i) samples[i] = plain[i] * factor;
        limit();
        const double missing = level - engine::loudnessOf(samples);
        if (missing < 0.1) break;
        raised += missing;
    }
    return *this;
}

}
