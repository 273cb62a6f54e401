#include "Sounds.h"

#include "engine/math/Functions.h"

// What accompanies the play: the swing, results, the clubhouse far away, and a few notes for what was earned. All of it
// on wood and strings, like the rest.
namespace Game::soundmaker {

namespace {

double pitchOf(int note) { return 440.0 * engine::power(2, float(note - 69) / 12); }

void strikeBar(Sound& sound, double at, int note, double level = 0.7) {
    const double pitch = pitchOf(note);
    sound.ring(at, {{pitch, level, 0.9}, {pitch * 3.93, 0.2 * level, 0.2}, {pitch * 9.2, 0.06 * level, 0.05}}, 0.001);
}

// Notes one after the other; what stands last rings as a chord.
Sound phrase(const std::vector<int>& notes, const std::vector<int>& chord, double step, double level) {
    Sound sound(step * double(notes.size()) + 2.2);
    double at = 0;
    for (int note : notes) strikeBar(sound, at, note), at += step;
    std::uint64_t seed = 60;
    for (int note : chord) {
        strikeBar(sound, at, note, 0.45);
        sound.pluck(at, pitchOf(note - 12), 0.5, 2.2, 0.2, ++seed);
        at += 0.025;  // a hand over the strings
    }
    return sound.far(6500).room(1.4, 0.14).loud(level);
}

Sound tick(double pitch, double level, double decay = 0.04) {
    return Sound(0.16).ring(0, {{pitch, 0.6, decay}, {pitch * 1.94, 0.25, decay * 0.6}}, 0.001).loud(level);
}

Sound note(int step) {
    static constexpr int scale[] = {67, 71, 74, 79};
    Sound sound(0.8);
    strikeBar(sound, 0, scale[step]);
    return sound.room(1, 0.1).loud(-26);
}

Sound slide(int from, int to, double level) {
    Sound sound(0.5);
    for (int i = 0; i < 4; ++i) strikeBar(sound, 0.05 * i, from + (to - from) * i / 3, 0.3 + 0.1 * i);
    return sound.loud(level);
}

Sound blast() {  // through sand: more of that than of the club
    Sound sound(0.8);
    sound.ring(0, {{190, 0.5, 0.09}, {420, 0.25, 0.05}}, 0.002);
    sound.hiss(0, 900, 5200, 0.9, 0.004, 0.16).hiss(0.05, 1500, 7000, 0.4, 0.05, 0.35, 2);
    return sound.loud(-19);
}

Sound sparks() {
    Sound sound(2);
    engine::Random random(8);
    for (int i = 0; i < 90; ++i)
        sound.ring(1.9 * random.unit(), {{2600 + 3800.0 * random.unit(), 0.1 + 0.2 * random.unit(), 0.03}}, 0.0005);
    return sound.far(6500).loop(0.2).loud(-34);
}

// People far away, behind glass: no words.
Sound voices(double length, double from, double to, double level) {
    Sound sound(length);
    engine::Random random(21);
    for (int i = 0; i < 16; ++i) {
        const double high = 0.8 + 0.7 * random.unit(), at = 0.2 * length * random.unit();
        sound.glide(at, length * (0.6 + 0.2 * random.unit()), from * high, to * high, 0.25 + 0.3 * random.unit(),
                    5 + 2 * random.unit(), 0.02);
    }
    return sound.hiss(0, 300, 1100, 0.2, 0.3 * length, length, 9).far(1400).room(2.4, 0.35).loud(level);
}

Sound shore() {
    constexpr double length = 12;
    Sound sound(length + 2);
    engine::Random random(31);
    for (double at = 0; at < length; at += 1.1 + 1.2 * random.unit()) {
        sound.hiss(at, 350, 1900, 0.5 + 0.4 * random.unit(), 0.35, 0.9, random.next());
        for (int i = 0; i < 5; ++i) {
            const double pitch = 420 + 700 * random.unit();
            sound.glide(at + 0.3 + random.unit(), 0.05, pitch, pitch * 1.4, 0.05);
        }
    }
    return sound.far(3500).ringOver(2).loud(-27);
}

Sound songbird() {
    constexpr double length = 22;
    Sound sound(length + 1);
    engine::Random random(44);
    for (double at = 0.5; at < length - 3; at += 4 + 3.5 * random.unit()) {
        double time = at;
        for (int i = 0; i < 6; ++i, time += 0.12 + 0.05 * random.unit()) {
            const double pitch = 2700 + 500 * ((i * 2 + int(random.next() % 3)) % 5);
            sound.glide(time, 0.10, pitch, pitch * (i % 2 ? 0.86 : 1.12), 0.5, 40, 0.02);
        }
    }
    return sound.far(6000).room(2, 0.2).ringOver(1).loud(-24);
}

Sound wings() {
    Sound sound(1.8);
    engine::Random random(17);
    for (int bird = 0; bird < 14; ++bird) {
        const double first = 0.25 * random.unit(), beat = 0.07 + 0.02 * random.unit(), near = 0.4 + 0.6 * random.unit();
        for (int i = 0; i < 15; ++i) {
            const double at = first + beat * i;
            sound.hiss(at, 500, 2600, near * (1 - at / 1.8), 0.012, 0.04, random.next());
        }
    }
    return sound.far(4500).room(1.2, 0.1).loud(-24);
}

// For the round: strings that are touched now and then, and long rests between them, so that nobody hears it twice.
Sound fairway() {
    constexpr double beat = 60.0 / 58, tail = 5;
    constexpr int bars = 24;
    static constexpr int chords[8][4] = {{48, 55, 62, 67}, {45, 52, 59, 64}, {41, 53, 60, 67}, {43, 50, 57, 62},
                                         {48, 55, 64, 71}, {40, 52, 59, 66}, {41, 48, 57, 64}, {43, 55, 60, 62}};
    Sound strings(beat * 4 * bars + tail), bells(beat * 4 * bars + tail);
    engine::Random random(73);
    for (int bar = 0; bar < bars; ++bar) {
        const auto& chord = chords[bar % 8];
        for (int i = 0; i < 4; ++i) {
            if (i > 0 && random.unit() < 0.35f) continue;
            const double at = (bar * 4 + i * (bar % 2 ? 0.5 : 1)) * beat + 0.02 * random.unit();
            strings.pluck(at, pitchOf(chord[i]), 0.28 + 0.14 * random.unit(), 4, 0.1, random.next());
        }
        if (bar % 4 == 3) {
            const double high = pitchOf(chord[3] + 12);
            bells.ring((bar * 4 + 2) * beat, {{high, 0.06, 2.4}}, 0.02);
        }
    }
    return strings.far(3200).add(bells, 0, 1).room(2.2, 0.2).ringOver(tail).loud(-24);
}

}

const SoundList& cues() {
    static const SoundList sounds{
        {"ball/blast", blast},
        {"ball/sparks", sparks},
        {"play/pull", [] { return Sound(0.4).hiss(0, 500, 2600, 0.5, 0.06, 0.2).ring(0, {{240, 0.4, 0.06}}).loud(-29); }},
        {"play/needle", [] { return tick(520, -32); }},
        {"play/beyond", [] { return slide(64, 70, -27); }},
        {"play/align", [] { return tick(1180, -34, 0.025); }},
        {"play/club",
         [] {
             return Sound(0.4)
                 .ring(0, {{2150, 0.3, 0.09}, {3370, 0.2, 0.06}})
                 .ring(0.07, {{1830, 0.35, 0.12}, {2960, 0.2, 0.07}, {310, 0.3, 0.05}})
                 .loud(-28);
         }},
        {"play/zoom", [] { return Sound(0.7).hiss(0, 250, 1500, 0.5, 0.25, 0.35).far(2200).loud(-31); }},
        {"play/text", [] { return Sound(0.4).ring(0, {{784, 0.4, 0.14}, {1568, 0.1, 0.06}}, 0.002).loud(-29); }},
        {"play/perfect", [] { return phrase({79, 84}, {88}, 0.07, -23); }},
        {"result/hole-in-one", [] { return phrase({60, 64, 67, 72, 76, 79, 84}, {72, 76, 79, 84, 88}, 0.12, -18); }},
        {"result/albatross", [] { return phrase({60, 67, 72, 76, 79}, {72, 76, 79, 84}, 0.12, -19); }},
        {"result/eagle", [] { return phrase({64, 67, 72, 76}, {72, 76, 79}, 0.12, -20); }},
        {"result/birdie", [] { return phrase({67, 72, 76}, {76, 79}, 0.12, -21); }},
        {"result/par", [] { return phrase({67}, {72, 76}, 0.16, -22); }},
        {"result/bogey", [] { return phrase({67, 65}, {64, 60}, 0.2, -23); }},
        {"result/won", [] { return phrase({67, 71, 74, 79}, {74, 79, 83, 86}, 0.11, -19); }},
        {"result/lost", [] { return phrase({67, 64, 62}, {60, 57}, 0.2, -23); }},
        {"interface/prize", [] { return phrase({67, 74, 79}, {83, 86}, 0.07, -22); }},
        {"interface/treasure", [] { return phrase({60, 67, 72, 76, 79, 84}, {79, 84, 88, 91}, 0.075, -20); }},
        {"interface/level", [] { return phrase({72, 76}, {79, 84}, 0.08, -23); }},
        {"interface/buy",
         [] {
             return Sound(0.5)
                 .ring(0, {{2950, 0.4, 0.14}, {4420, 0.25, 0.1}})
                 .ring(0.06, {{3320, 0.4, 0.2}, {4980, 0.2, 0.12}})
                 .far(6500)
                 .loud(-27);
         }},
        {"interface/card",
         [] {
             return Sound(0.3).hiss(0, 900, 4200, 0.5, 0.03, 0.06).ring(0.05, {{640, 0.4, 0.05}}).loud(-28);
         }},
        {"interface/rise", [] { return slide(67, 76, -28); }},
        {"interface/fall", [] { return slide(74, 65, -29); }},
        {"interface/second", [] { return tick(880, -28, 0.06); }},
        {"interface/over", [] { return phrase({72, 72}, {67}, 0.18, -23); }},
        {"interface/note-1", [] { return note(0); }},
        {"interface/note-2", [] { return note(1); }},
        {"interface/note-3", [] { return note(2); }},
        {"interface/note-4", [] { return note(3); }},
        {"crowd/hush", [] { return voices(2.4, 210, 200, -35); }},
        {"crowd/sigh", [] { return voices(1.6, 290, 190, -31); }},
        {"nature/shore", shore},
        {"nature/songbird", songbird},
        {"nature/wings", wings},
        {"music/fairway", fairway},
    };
    return sounds;
}

}
