#include "Sounds.h"

#include "engine/math/Functions.h"

// Everything is dry and close, as on a quiet morning: wood, grass, a light ball. Nothing rings longer than it must.
namespace Game::soundmaker {

namespace {

using Modes = std::vector<Sound::Mode>;

// A club head: a crack, the body's ring, the thump of the swing.
Sound strike(double hardness, const Modes& body, double thump, double level) {
    Sound sound(0.7);
    sound.hiss(0, 1200 + 2000 * hardness, 9000, 0.9 * hardness, 0.0004, 0.02 + 0.02 * hardness);
    sound.hiss(0, 300, 1800, 0.5, 0.0006, 0.05, 2);
    sound.ring(0, body);
    sound.ring(0, {{thump, 0.5, 0.09}, {thump * 1.6, 0.25, 0.06}});
    sound.hiss(0.01, 900, 4000, 0.08, 0.05, 0.25, 3);  // the ball leaves through the air
    return sound.room(0.6, 0.06).peak(level);
}

Sound landing(double low, double high, double softness, double level) {
    Sound sound(0.4);
    sound.ring(0, {{140, 0.6, 0.06 + softness}, {210, 0.3, 0.05}}, 0.001 + softness * 0.01);
    sound.hiss(0, low, high, 0.7, 0.001 + softness * 0.02, 0.05 + softness);
    return sound.peak(level);
}

const Modes cup{{820, 0.5, 0.09}, {1370, 0.4, 0.07}, {2240, 0.25, 0.05}, {3650, 0.12, 0.03}};
const Modes wood{{610, 0.6, 0.05}, {1180, 0.35, 0.035}, {2330, 0.15, 0.02}};

Sound marimba(const std::vector<double>& pitches, double step, double length) {
    Sound sound(length);
    double at = 0;
    for (double pitch : pitches) {
        sound.ring(at, {{pitch, 0.7, 0.7}, {pitch * 3.93, 0.16, 0.18}, {pitch * 9.2, 0.05, 0.05}}, 0.001);
        at += step;
    }
    return sound.room(1.2, 0.12);
}

Sound drop() {
    Sound sound(1.1);
    double at = 0;
    for (double level : {0.5, 1.0, 0.62, 0.4, 0.27, 0.17, 0.1, 0.06}) {  // rim, floor, and ever smaller hops
        sound.add(Sound(0.2).ring(0, cup).hiss(0, 500, 5000, 0.2, 0.0005, 0.02), at, level);
        at += 0.05 + 0.13 * level;
    }
    return sound.ring(0.115, {{190, 0.5, 0.08}}).room(0.4, 0.1).peak(0.8);
}

Sound splash() {
    Sound sound(1.4);
    sound.ring(0, {{95, 0.8, 0.12}}, 0.004).hiss(0, 500, 3500, 1, 0.012, 0.35);
    engine::Random random(5);
    for (int i = 0; i < 26; ++i) {  // drops fall back: short tones that rise
        double at = 0.12 + 0.9 * random.unit() * random.unit(), pitch = 500 + 1500 * random.unit();
        sound.glide(at, 0.03 + 0.03 * random.unit(), pitch, pitch * 1.5, 0.16 * (1.1 - at));
    }
    return sound.room(0.8, 0.08).peak(0.8);
}

Sound wind() {
    Sound sound(16);
    for (int band = 0; band < 4; ++band) {
        Sound gusts(16);
        double low = 120 * (1 << band);
        gusts.hiss(0, low, low * 2.2, 1.0 / (1 + band), 0.1, 1e6, 20 + band);
        gusts.shape([band](double time) {
            float a = engine::sine(float(time * 0.41 + band)), b = engine::sine(float(time * 0.97 + 2 * band));
            return 0.5 + 0.28 * a + 0.18 * b;
        });
        sound.add(gusts, 0, 1);
    }
    return sound.loop(2).peak(0.35);
}

Sound birds() {
    Sound sound(24);
    engine::Random random(11);
    struct Song { double pitch, spread, length, pause; int notes; double level; };
    for (auto [pitch, spread, length, pause, notes, level] :
         {Song{3900, 900, 0.07, 0.04, 5, 0.5}, {2600, 500, 0.16, 0.1, 3, 0.35}, {5200, 700, 0.035, 0.03, 9, 0.22}})
        for (double at = 0.5 + 2 * random.unit(); at < 21; at += 2.5 + 4.5 * random.unit()) {
            double time = at;
            for (int note = 0; note < notes; ++note, time += length + pause) {
                double from = pitch + spread * random.between(-0.5f, 0.5f);
                sound.glide(time, length, from, from + spread * random.between(-1.0f, 1.0f), level, 45, 0.03);
            }
        }
    return sound.room(2.5, 0.25).loop(1).peak(0.3);
}

Sound applause(int people, double length) {
    Sound sound(length);
    engine::Random random(3);
    for (int i = 0; i < people; ++i) {
        double pace = 0.16 + 0.08 * random.unit(), tone = 700 + 1400 * random.unit(), level = 0.3 + 0.7 * random.unit();
        double stop = length * (0.55 + 0.35 * random.unit());
        Sound clap(0.08);
        clap.hiss(0, tone, tone * 2.5, 1, 0.001, 0.03, random.next());
        for (double at = 0.3 * random.unit(); at < stop; at += pace * (0.93 + 0.14 * random.unit())) sound.add(clap, at, level);
    }
    return sound.shape([length](double time) { return std::min(1.0, time * 4) * std::min(1.0, (length - time) * 1.5); })
        .room(2, 0.2).peak(0.6);
}

// Four calm chords, plucked, with a small tune above that leaves room.
Sound morning() {
    constexpr double beat = 60.0 / 84;
    auto pitch = [](int note) { return 440.0 * engine::power(2, (note - 69) / 12.0f); };
    Sound sound(beat * 32 + 3);
    const int chords[4][4] = {{48, 55, 64, 67}, {45, 52, 60, 64}, {41, 48, 57, 64}, {43, 50, 59, 62}};
    const int tune[32] = {76, 0, 0, 74, 72, 0, 0, 0, 0, 72, 74, 0, 76, 0, 0, 0, 79, 0, 0, 76, 72, 0, 0, 0, 0, 74, 0, 71, 72, 0, 0, 0};
    for (int i = 0; i < 64; ++i) {
        const int* chord = chords[i / 16 % 4];
        static constexpr int fingers[8] = {0, 2, 3, 1, 2, 3, 1, 2};
        sound.pluck(i * beat / 2, pitch(chord[fingers[i % 8]]), i % 8 ? 0.32 : 0.5, 2.6, 0.28, 40 + i);
    }
    for (int i = 0; i < 32; ++i)
        if (tune[i]) sound.ring(i * beat, {{pitch(tune[i]), 0.14, 1.5}, {pitch(tune[i]) * 3.93, 0.025, 0.3}}, 0.002);
    return sound.room(1.8, 0.14).loop(3).peak(0.6);
}

}

const std::vector<std::pair<std::string, Sound (*)()>>& allSounds() {
    static const std::vector<std::pair<std::string, Sound (*)()>> sounds{
        {"ball/drive", [] { return strike(1, {{2480, 0.35, 0.16}, {3920, 0.3, 0.12}, {5650, 0.2, 0.08}}, 170, 0.9); }},
        {"ball/iron", [] { return strike(0.6, {{1650, 0.25, 0.07}, {3100, 0.16, 0.05}}, 150, 0.8); }},
        {"ball/chip", [] { return strike(0.3, {{1400, 0.2, 0.05}, {2700, 0.1, 0.03}}, 190, 0.6); }},
        {"ball/putt", [] { return Sound(0.25).ring(0, {{1120, 0.5, 0.05}, {2050, 0.3, 0.035}, {330, 0.4, 0.05}}).hiss(0, 1500, 6000, 0.15, 0.0005, 0.01).peak(0.5); }},
        {"ball/grass", [] { return landing(300, 1600, 0.03, 0.5); }},
        {"ball/sand", [] { return landing(900, 5500, 0.12, 0.5); }},
        {"ball/path", [] { return Sound(0.3).ring(0, {{1900, 0.6, 0.05}, {3400, 0.4, 0.04}, {420, 0.4, 0.04}}).peak(0.6); }},
        {"ball/wood", [] { return Sound(0.4).ring(0, {{420, 0.8, 0.09}, {890, 0.5, 0.06}, {1730, 0.3, 0.04}}).room(1, 0.15).peak(0.7); }},
        {"ball/leaves", [] { return Sound(0.5).hiss(0, 1800, 7000, 0.5, 0.02, 0.14).hiss(0.07, 1500, 6000, 0.4, 0.01, 0.2, 4).peak(0.4); }},
        {"ball/pole", [] { return Sound(0.9).ring(0, {{1240, 0.5, 0.5}, {2870, 0.4, 0.35}, {4620, 0.2, 0.2}, {310, 0.3, 0.08}}).peak(0.6); }},
        {"ball/rim", [] { return Sound(0.25).ring(0, cup).peak(0.5); }},
        {"ball/cup", drop},
        {"ball/splash", splash},
        {"nature/wind", wind},
        {"nature/birds", birds},
        {"crowd/clap", [] { return applause(14, 2.6); }},
        {"crowd/cheer", [] { return applause(60, 4.5); }},
        {"interface/press", [] { return Sound(0.12).ring(0, wood).peak(0.35); }},
        {"interface/release", [] { return Sound(0.12).ring(0, {{820, 0.5, 0.05}, {1610, 0.3, 0.03}}).peak(0.25); }},
        {"interface/toggle", [] { return Sound(0.2).ring(0, wood).ring(0.05, {{900, 0.5, 0.05}, {1750, 0.3, 0.03}}).peak(0.35); }},
        {"interface/open", [] { return Sound(0.35).hiss(0, 600, 3200, 0.3, 0.08, 0.15).ring(0.06, {{523, 0.25, 0.2}}).peak(0.3); }},
        {"interface/close", [] { return Sound(0.3).hiss(0, 400, 2200, 0.3, 0.03, 0.15).ring(0.02, {{392, 0.25, 0.15}}).peak(0.28); }},
        {"interface/refused", [] { return Sound(0.3).ring(0, {{233, 0.6, 0.1}}).ring(0.09, {{208, 0.6, 0.13}}).peak(0.35); }},
        {"interface/count", [] { return Sound(0.06).ring(0, {{1480, 0.5, 0.03}, {2950, 0.2, 0.02}}).peak(0.2); }},
        {"interface/flag", [] { return Sound(0.5).hiss(0, 500, 3000, 0.5, 0.05, 0.08).hiss(0.12, 700, 4000, 0.7, 0.02, 0.12, 7).ring(0.02, {{1100, 0.12, 0.2}}).peak(0.4); }},
        {"interface/reward", [] { return marimba({523.25, 659.25, 783.99, 1046.5}, 0.09, 1.4).peak(0.5); }},
        {"music/morning", morning},
    };
    return sounds;
}

}
