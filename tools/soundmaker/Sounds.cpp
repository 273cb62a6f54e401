/*
 * Holds the recipes for wind, birds, music and interface sounds, and lists them by name. A recipe
 * reserves a length, lays tones, noise or recorded notes into it, filters or echoes the whole
 * where needed, and sets the loudness last, since the other steps change it. Sounds that repeat
 * reserve extra seconds, which `loop` or `ringOver` folds back over the beginning. Random numbers
 * come from fixed seeds, so each run makes the same samples.
 */
#include "Sounds.h"
#include "Instruments.h"

#include "engine/math/Functions.h"

// Everything is dry and close, as on a quiet morning: wood and strings. Nothing rings longer than it must. What is
// tapped all day is the quietest; what goes on for minutes stays behind all the rest.
namespace Game::soundmaker {

namespace {

using Modes = std::vector<Sound::Mode>;

const Modes wood{{610, 0.6, 0.05}, {1180, 0.35, 0.035}, {2330, 0.15, 0.02}};

Sound wind() {
    Sound sound(18);
    for (int band = 0; band < 4; ++band) {
        Sound gusts(18);
        double low = 120 * (1 << band);
        // A decay of 1e6 seconds keeps the noise steady for the whole 18. Each band has its own
        // seed, or all four would be cut from the same noise.
        gusts.hiss(0, low, low * 2.2, 1.0 / (1 + band), 0.1, 1e6, 20 + band);
        gusts.shape([band](double time) {
            float a = engine::sine(float(time * 0.41 + band)), b = engine::sine(float(time * 0.97 + 2 * band));
            // Stays between 0.04 and 0.96, so the wind never falls quite silent.
            return 0.5 + 0.28 * a + 0.18 * b;
        });
        sound.add(gusts, 0, 1);
    }
    return sound.loop(2).loud(-23);
}

// Three birds, each with its song and its own pauses, some nearer than others.
Sound birds() {
    constexpr double length = 64;
    // The 3 extra seconds catch the last echoes; `ringOver(3)` brings the sound back to 64.
    Sound sound(length + 3);
    engine::Random random(11);
    struct Song {
        double pitch, spread, length, pause;
        int notes;
        double level, rest, first;
    };
    // The gaps are uneven: with a rest of 9 and a draw of 0.5 the next song starts 9 * 1.05 = 9.45
    // seconds later. None starts in the last two of the 64 seconds, so each is sung to its end.
    for (const Song& song : {Song{3300, 700, 0.08, 0.05, 5, 0.5, 9, 2},
                             {2300, 450, 0.17, 0.11, 3, 0.4, 13, 6},
                             {4100, 500, 0.04, 0.035, 7, 0.2, 17, 11}})
        for (double at = song.first; at < length - 2; at += song.rest * (0.6 + 0.9 * random.unit())) {
            const double level = song.level * (0.35 + 0.65 * random.unit());
            const int notes = song.notes - 1 + int(random.unit() * 3);
            double time = at;
            for (int note = 0; note < notes; ++note, time += song.length + song.pause) {
                const double from = song.pitch + song.spread * random.between(-0.5f, 0.5f);
                sound.glide(time, song.length, from, from + song.spread * random.between(-1.0f, 1.0f), level, 45, 0.02);
            }
        }
    return sound.far(5000).room(2.5, 0.3).ringOver(3).loud(-27);
}

// A guitar on the porch: chords that are left to ring, and a small tune above that takes long rests. Four parts of
// eight bars, some hundred seconds until it comes again.
Sound morning() {
    // 32 bars of four beats at 76 a minute last about 101 seconds; the tail holds what still rings
    // then.
    constexpr double beat = 60.0 / 76, tail = 4;
    constexpr int bars = 32;
    struct Bar {
        int chord[4];
        int tune[4];
    };
    // Chords are note numbers from low to high, picked by the index in `fingers`; the tune has one
    // entry for each beat, and 0 is a rest.
    static constexpr Bar theme[8] = {{{48, 55, 64, 67}, {76, 0, 79, 0}},  {{45, 52, 60, 64}, {81, 0, 0, 79}},
                                     {{41, 53, 57, 60}, {0, 0, 72, 0}},   {{43, 50, 59, 62}, {74, 0, 0, 0}},
                                     {{48, 55, 64, 67}, {76, 0, 0, 74}},  {{40, 52, 59, 67}, {0, 0, 79, 0}},
                                     {{41, 53, 57, 60}, {81, 79, 0, 72}}, {{43, 50, 59, 62}, {74, 0, 0, 0}}};
    static constexpr Bar answer[8] = {{{45, 52, 60, 64}, {0, 0, 76, 0}}, {{40, 52, 59, 67}, {79, 0, 0, 76}},
                                      {{41, 53, 57, 60}, {0, 0, 72, 0}}, {{48, 55, 64, 67}, {76, 0, 0, 0}},
                                      {{50, 57, 62, 65}, {0, 0, 77, 0}}, {{45, 52, 60, 64}, {76, 0, 72, 0}},
                                      {{41, 53, 57, 60}, {0, 0, 69, 0}}, {{43, 50, 59, 62}, {71, 0, 74, 0}}};
    // Which string is plucked at each half beat; -1 lets the others ring.
    static constexpr int fingers[4][8] = {{0, -1, 2, 3, 1, -1, 2, -1},
                                          {0, 2, 3, -1, 1, -1, 3, 2},
                                          {0, -1, 2, -1, 3, -1, 1, -1},
                                          {0, -1, 1, 2, 3, -1, -1, -1}};
    Sound strings(beat * 4 * bars + tail), tune(beat * 4 * bars + tail);
    // Strings and tune draw from one sequence, so an added or dropped note changes the timing of
    // those after it.
    engine::Random random(40);
    for (int i = 0; i < bars; ++i) {
        const int part = i / 8;
        const Bar& bar = (part == 2 ? answer : theme)[i % 8];
        // Each fourth bar takes the last, calmer pattern; the others change among the first three.
        // Bar 10 lies in part 1, so it takes (10 / 2 + 1) % 3 = 0.
        const auto& hand = fingers[i % 4 == 3 ? 3 : (i / 2 + part) % 3];
        for (int half = 0; half < 8; ++half) {
            if (hand[half] < 0) continue;
            const double at = (i * 4 + half * 0.5) * beat + 0.012 * random.unit();  // no hand is a clock
            const double level = (half == 0 ? 0.5 : 0.3) * (0.8 + 0.35 * random.unit());
            Instrument::guitar().play(strings, at, bar.chord[hand[half]], level);
        }
        // The first part leaves the tune out until the strings have said where we are.
        for (int step = 0; step < 4; ++step)
            if (bar.tune[step] && (part > 0 || i >= 4)) {
                const double at = (i * 4 + step) * beat + 0.015 * random.unit();
                Instrument::marimba().play(tune, at, bar.tune[step] - (part == 3 ? 12 : 0), 0.3);
            }
    }
    // Each gets its own `far` before they are joined, then both share one echo. `ringOver` comes
    // after `room`, so that the echo in the tail is folded back, too.
    return strings.far(6000).add(tune.far(4000), 0, 1).room(1.8, 0.16).ringOver(tail).loud(-15);
}

}

// The name becomes the path of the .ogg file. Its first folder has to be among those that `main`
// removes, or a renamed sound would leave its old file behind.
const SoundList& sounds() {
    static const SoundList sounds{
        {"nature/wind", wind},
        {"nature/birds", birds},
        {"interface/press", [] { return Sound(0.12).ring(0, wood).loud(-26); }},
        {"interface/release",
         [] {
             return Sound(0.12).ring(0, {{820, 0.5, 0.05}, {1610, 0.3, 0.03}}).loud(-29.5);
         }},
        {"interface/toggle",
         [] {
             return Sound(0.2).ring(0, wood).ring(0.05, {{900, 0.5, 0.05}, {1750, 0.3, 0.03}}).loud(-25);
         }},
        {"interface/open",
         [] {
             return Sound(0.35).hiss(0, 600, 3200, 0.3, 0.08, 0.15).ring(0.06, {{523, 0.25, 0.2}}).loud(-25.5);
         }},
        {"interface/close",
         [] {
             return Sound(0.3).hiss(0, 400, 2200, 0.3, 0.03, 0.15).ring(0.02, {{392, 0.25, 0.15}}).loud(-26);
         }},
        {"interface/refused",
         [] {
             return Sound(0.3)
                 .ring(0, {{523, 0.5, 0.1}, {1046, 0.1, 0.06}}, 0.003)
                 .ring(0.1, {{440, 0.5, 0.14}, {880, 0.1, 0.08}}, 0.003)
                 .loud(-24);
         }},
        {"interface/count",
         [] {
             return Sound(0.06).ring(0, {{1480, 0.5, 0.03}, {2950, 0.1, 0.02}}, 0.001).loud(-32);
         }},
        {"interface/flag",
         [] {
             // The second noise has a seed of its own; with the default, both would run through
             // the same random numbers.
             return Sound(0.5)
                 .hiss(0, 500, 3000, 0.5, 0.05, 0.08)
                 .hiss(0.12, 700, 4000, 0.7, 0.02, 0.12, 7)
                 .ring(0.02, {{1100, 0.12, 0.2}})
                 .far(6000)
                 .loud(-24);
         }},
        {"interface/reward",
         [] {
             Sound sound(1.4);
             double at = 0;
             // The notes start 0.09 seconds apart and ring into one another; `ending` fades
             // whatever still sounds when the 1.4 seconds are over.
             for (int note : {72, 76, 79, 84}) Instrument::marimba().play(sound, at, note, 0.7), at += 0.09;
             return sound.room(1.2, 0.12).ending(0.2).loud(-20);
         }},
        {"music/morning", morning},
    };
    return sounds;
}
}
