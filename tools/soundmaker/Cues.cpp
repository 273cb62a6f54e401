/*
 * Builds the sounds around the play from notes, rung modes, glides and hisses, and lists each
 * under its name with the function that makes it. The list hands numbers to makers such as phrase,
 * tick, slide and voices, while coins, the sounds of nature and the music stand there as they are.
 * A maker lays its parts into one Sound by their time in seconds, then shapes the whole, with loud
 * as the last step. Chance starts from fixed numbers, so that a sound can be made again.
 */
#include "Instruments.h"
#include "Sounds.h"

#include <array>

#include "engine/math/Functions.h"

// What accompanies the play: the swing, results, the clubhouse far away, and a few notes for what was earned. All of it
// on wood and strings, like the rest.
namespace Game::soundmaker {

namespace {

// Notes one after the other; what stands last rings as a chord.
Sound phrase(const std::vector<int>& notes, const std::vector<int>& chord, double step, double level) {
    // The 2.2 seconds are for the chord to fade in. Seven notes at a step of 0.12 put the chord at
    // 0.84 in a sound of 3.04 seconds.
    Sound sound(step * double(notes.size()) + 2.2);
    double at = 0;
    for (int note : notes) Instrument::marimba().play(sound, at, note, 0.7), at += step;
    for (int note : chord) {
        Instrument::marimba().play(sound, at, note, 0.45);
        // The guitar doubles each note of the chord an octave lower.
        Instrument::guitar().play(sound, at, note - 12, 0.4);
        at += 0.025;  // a hand over the strings
    }
    return sound.far(6500).room(1.4, 0.14).ending(0.3).loud(level);
}

Sound coins() {
    Sound sound(0.6);
    engine::Random random(12);
    double at = 0;
    // Even with the longest gaps the sixth coin falls at 0.45, within the 0.6 seconds.
    for (int coin = 0; coin < 6; ++coin, at += random.between(0.03f, 0.09f)) {
        // One size scales all four modes, so a coin is higher or lower but still the same metal.
        // Each is fainter than the one before, down to 0.55.
        const double size = random.between(0.91f, 1.09f), near = 1 - 0.09 * coin;
        // The first two modes lie so close together that they beat, which makes the shimmer.
        sound.ring(at, {{4100 * size, 0.5 * near, 0.12},
                        {4135 * size, 0.4 * near, 0.11},
                        {6700 * size, 0.3 * near, 0.09},
                        {9300 * size, 0.15 * near, 0.05}});
    }
    return sound.ending(0.05).loud(-23);
}

// The second mode lies a little below the octave, at about 1009 for a pitch of 520, so it sounds
// more like a knock than a note.
Sound tick(double pitch, double level, double decay = 0.04) {
    return Sound(0.16).ring(0, {{pitch, 0.6, decay}, {pitch * 1.94, 0.25, decay * 0.6}}, 0.001).loud(level);
}

// The step must be 0 to 3. The four notes are a major chord with its octave on top, so they fit
// each other in any order.
Sound note(int step) {
    static constexpr int scale[] = {67, 71, 74, 79};
    Sound sound(0.8);
    Instrument::marimba().play(sound, 0, scale[step], 1);
    return sound.room(1, 0.1).ending(0.1).loud(-22);
}

Sound slide(int from, int to, double level) {
    Sound sound(0.5);
    // Multiplied before it is divided, so that the last note is exactly `to`: 64 to 70 gives 64,
    // 66, 68, 70, and 74 to 65 gives 74, 71, 68, 65. Each is struck harder than the last.
    for (int i = 0; i < 4; ++i) Instrument::marimba().play(sound, 0.05 * i, from + (to - from) * i / 3, 0.3 + 0.1 * i);
    return sound.ending(0.12).loud(level);
}

// People who hold their breath, or let it go: each has a voice with its own pitch, which sinks to `sinks` of it, and a
// mouth that shapes it.
Sound voices(double length, const std::array<double, 3>& mouth, double sinks, double breath, double level) {
    constexpr int people = 22;
    constexpr double together = 0.25;  // seconds within which all have begun
    Sound sound(length);
    // The hush and the sigh draw the same numbers in the same order, as neither mouth nor length
    // changes how many are drawn: the same people are heard in both.
    engine::Random random(21);
    for (int i = 0; i < people; ++i) {
        // Low and high voices take turns, eleven of each.
        const double pitch = i % 2 ? random.between(105.0f, 155.0f) : random.between(185.0f, 245.0f);
        const double own = 0.93 + 0.14 * random.unit(), at = together * random.unit();
        // Counted from the voice's own start, so none outlasts the sound; length must be more than
        // `together`.
        const double lasts = (length - at) * (0.75 + 0.25 * random.unit()), near = 0.4 + 0.6 * random.unit();
        for (int harmonic = 1; harmonic * pitch < 4500; ++harmonic) {
            // A little is left between the resonances, so that no harmonic falls silent.
            double shaped = 0.02;
            for (std::size_t formant = 0; formant < mouth.size(); ++formant) {
                // Distance from the resonance, in widths: at 1000 the width is 150, so a harmonic
                // 150 away gets half of the peak. Later resonances count for a half and a third.
                const double off = (harmonic * pitch - own * mouth[formant]) / (90 + 0.06 * mouth[formant]);
                shaped += 1 / (1 + off * off) / double(1 + formant);
            }
            const double high = harmonic * pitch;
            sound.glide(at, lasts, high, high * sinks, near * shaped / std::sqrt(double(harmonic)),
                        4 + 2 * random.unit(), 0.012);
        }
        sound.hiss(at, 1200, 4200, 0.12 * breath * near, 0.3 * lasts, 0.9 * lasts, random.next());
    }
    return sound.room(2, 0.2).ending(0.25).loud(level);
}

Sound shore() {
    constexpr double length = 12;
    // The 2 seconds more are those that ringOver gets below; change both together. The last drops
    // end before 13.4, so they fit.
    Sound sound(length + 2);
    engine::Random random(31);
    // A wave every 1.1 to 2.3 seconds, each with five small drops that start 0.3 to 1.3 seconds
    // after it.
    for (double at = 0; at < length; at += 1.1 + 1.2 * random.unit()) {
        sound.hiss(at, 350, 1900, 0.5 + 0.4 * random.unit(), 0.35, 0.9, random.next());
        for (int i = 0; i < 5; ++i) {
            const double pitch = 420 + 700 * random.unit();
            sound.glide(at + 0.3 + random.unit(), 0.05, pitch, pitch * 1.4, 0.05);
        }
    }
    return sound.far(3500).ringOver(2).loud(-24);
}

Sound songbird() {
    constexpr double length = 22;
    Sound sound(length + 1);
    engine::Random random(44);
    // Calls start 4 to 7.5 seconds apart and take less than one, so they never overlap.
    for (double at = 0.5; at < length - 3; at += 4 + 3.5 * random.unit()) {
        double time = at;
        for (int i = 0; i < 6; ++i, time += 0.12 + 0.05 * random.unit()) {
            // Steps of two around five pitches from 2700 to 4700, so that neighbours leap: without
            // the chance part 2700, 3700, 4700, 3200, 4200, 2700.
            const double pitch = 2700 + 500 * ((i * 2 + int(random.next() % 3)) % 5);
            sound.glide(time, 0.10, pitch, pitch * (i % 2 ? 0.86 : 1.12), 0.5, 40, 0.02);
        }
    }
    return sound.far(6000).room(2, 0.2).ringOver(1).loud(-21);
}

Sound wings() {
    Sound sound(1.8);
    engine::Random random(17);
    for (int bird = 0; bird < 14; ++bird) {
        const double first = 0.25 * random.unit(), beat = 0.07 + 0.02 * random.unit(), near = 0.4 + 0.6 * random.unit();
        for (int i = 0; i < 15; ++i) {
            const double at = first + beat * i;
            // The flock fades as it leaves. The last beat comes at 1.51 at the latest, so the
            // factor stays above 0.
            sound.hiss(at, 500, 2600, near * (1 - at / 1.8), 0.012, 0.04, random.next());
        }
    }
    return sound.far(4500).room(1.2, 0.1).ending(0.1).loud(-21);
}

// For the round: strings that are touched now and then, and long rests between them, so that nobody hears it twice.
Sound fairway() {
    // At 58 beats a minute the 24 bars last about 99 seconds, and the eight chords pass three
    // times. The tail goes to ringOver as well, so the two must agree.
    constexpr double beat = 60.0 / 58, tail = 5;
    constexpr int bars = 24;
    static constexpr int chords[8][4] = {{48, 55, 62, 67}, {45, 52, 59, 64}, {41, 53, 60, 67}, {43, 50, 57, 62},
                                         {48, 55, 64, 71}, {40, 52, 59, 66}, {41, 48, 57, 64}, {43, 55, 60, 62}};
    Sound sound(beat * 4 * bars + tail);
    engine::Random random(73);
    for (int bar = 0; bar < bars; ++bar) {
        const auto& chord = chords[bar % 8];
        for (int i = 0; i < 4; ++i) {
            // The lowest string always sounds and carries the harmony; each of the others rests
            // about one time in three.
            if (i > 0 && random.unit() < 0.35f) continue;
            // Even bars spread the strings over whole beats, odd ones over half beats, which
            // leaves their second half to ring.
            const double at = (bar * 4 + i * (bar % 2 ? 0.5 : 1)) * beat + 0.02 * random.unit();
            Instrument::guitar().play(sound, at, chord[i], 0.28 + 0.14 * random.unit());
        }
        // Every fourth bar, on its third beat. Both chords that fall there have 62 on top, so this
        // is always 74; other chords in these places would change it.
        if (bar % 4 == 3) Instrument::marimba().play(sound, (bar * 4 + 2) * beat, chord[3] + 12, 0.2);
    }
    return sound.far(6000).room(2.2, 0.2).ringOver(tail).loud(-15);
}

}

// The list is put together once, at the first call; a sound is made only when its function is
// called. The lambdas are there because the makers behind them take numbers, and the list wants
// functions without any.
const SoundList& cues() {
    static const SoundList sounds{
        {"play/needle", [] { return tick(520, -28.5); }},
        {"play/beyond", [] { return slide(64, 70, -21); }},
        {"play/align", [] { return tick(1180, -32, 0.025); }},
        {"play/zoom", [] { return Sound(0.7).hiss(0, 250, 1500, 0.5, 0.25, 0.35).far(2200).loud(-27.5); }},
        {"play/text",
         [] {
             return Sound(0.4).ring(0, {{784, 0.4, 0.14}, {1568, 0.1, 0.06}}, 0.002).ending(0.1).loud(-26);
         }},
        {"play/perfect",
         [] {
             return phrase({79, 84}, {88}, 0.07, -20.5);
         }},
        {"result/hole-in-one",
         [] {
             // The better the result, the longer the run and the fuller the chord: seven notes and
             // five here, one and two for par.
             return phrase({60, 64, 67, 72, 76, 79, 84}, {72, 76, 79, 84, 88}, 0.12, -18);
         }},
        {"result/albatross",
         [] {
             return phrase({60, 67, 72, 76, 79}, {72, 76, 79, 84}, 0.12, -18.5);
         }},
        {"result/eagle",
         [] {
             return phrase({64, 67, 72, 76}, {72, 76, 79}, 0.12, -19.5);
         }},
        {"result/birdie",
         [] {
             return phrase({67, 72, 76}, {76, 79}, 0.12, -20);
         }},
        {"result/par",
         [] {
             return phrase({67}, {72, 76}, 0.16, -21.5);
         }},
        {"result/bogey",
         [] {
             // Falls where the good results rise, and the chord is touched from the top down.
             return phrase({67, 65}, {64, 60}, 0.2, -24);
         }},
        {"result/won",
         [] {
             return phrase({67, 71, 74, 79}, {74, 79, 83, 86}, 0.11, -19.5);
         }},
        {"result/lost",
         [] {
             return phrase({67, 64, 62}, {60, 57}, 0.2, -23);
         }},
        {"interface/prize",
         [] {
             return phrase({67, 74, 79}, {83, 86}, 0.07, -20.5);
         }},
        {"interface/treasure",
         [] {
             return phrase({60, 67, 72, 76, 79, 84}, {79, 84, 88, 91}, 0.075, -18.5);
         }},
        {"interface/level",
         [] {
             return phrase({72, 76}, {79, 84}, 0.08, -21);
         }},
        {"interface/buy", coins},
        {"interface/card",
         [] {
             return Sound(0.3).hiss(0, 900, 4200, 0.5, 0.03, 0.06).ring(0.05, {{640, 0.4, 0.05}}).loud(-25);
         }},
        {"interface/rise", [] { return slide(67, 76, -23); }},
        {"interface/fall", [] { return slide(74, 65, -24); }},
        {"interface/second", [] { return tick(880, -27, 0.06); }},
        {"interface/over",
         [] {
             return phrase({72, 72}, {67}, 0.18, -21);
         }},
        {"interface/note-1", [] { return note(0); }},
        {"interface/note-2", [] { return note(1); }},
        {"interface/note-3", [] { return note(2); }},
        {"interface/note-4", [] { return note(3); }},
        {"crowd/hush",
         [] {
             // Much breath and hardly any sinking: people hold still. The sigh below has a quarter
             // of the breath, and its pitch drops to 0.72, from 200 to 144.
             return voices(2.2, {500, 1000, 2600}, 0.94, 4, -26);
         }},
        {"crowd/sigh",
         [] {
             return voices(1.5, {380, 800, 2500}, 0.72, 1, -21);
         }},
        {"nature/shore", shore},
        {"nature/songbird", songbird},
        {"nature/wings", wings},
        {"music/fairway", fairway},
    };
    return sounds;
}

}
