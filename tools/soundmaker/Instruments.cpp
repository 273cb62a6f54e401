/*
 * Plays notes from recordings. The first call for an instrument decodes its files and keeps them
 * for the rest of the run; playing picks the recording nearest in pitch, reads it faster or
 * slower, and adds it to what the sound already holds.
 */
#include "Instruments.h"

#include "engine/files/Folder.h"
#include "engine/math/Functions.h"
#include "engine/sound/AudioClip.h"

namespace Game::soundmaker {

const Instrument& Instrument::guitar() {
    static const Instrument guitar("guitar-");
    return guitar;
}
const Instrument& Instrument::marimba() {
    static const Instrument marimba("marimba-");
    return marimba;
}

Instrument::Instrument(const std::string& name) {
    const engine::Folder folder("tools/soundmaker/instruments");
    for (const std::string& file : folder.files()) {
        if (!file.starts_with(name)) continue;
        const auto clip = engine::AudioClip::decode(file, *folder.read(file));
        // `stoi` stops at the first character that is no digit, so "guitar-52" with any file
        // ending gives 52.
        Note& note = notes.emplace_back(Note{std::stoi(file.substr(name.size())), {}});
        for (std::int16_t sample : clip->samples) note.samples.push_back(float(sample) / 32768);
    }
    if (notes.empty()) throw std::runtime_error("no notes of " + name + "; the sound maker runs in the source folder");
}

void Instrument::play(Sound& sound, double at, int number, double level) const {
    const Note& note = *std::ranges::min_element(notes, {}, [&](auto& each) { return std::abs(each.number - number); });
    // An octave up, 12 half tones, gives a step of 2: the recording runs twice as fast and lasts
    // half as long.
    const double step = engine::power(2, float(number - note.number) / 12);
    const auto start = std::size_t(at * rate);
    // A curve through four samples: a straight line would take the brightness.
    for (std::size_t i = 0; start + i < sound.samples.size(); ++i) {
        // Begins at 1 because the curve needs one sample before `whole` and two after it; the
        // check below stops before `s[3]` would leave the recording.
        const double place = 1 + double(i) * step;
        const auto whole = std::size_t(place);
        if (whole + 2 >= note.samples.size()) break;
        const float* s = &note.samples[whole - 1];
        const float t = float(place - double(whole));
        const float curve =
            s[1] +
            0.5f * t *
                (s[2] - s[0] + t * (2 * s[0] - 5 * s[1] + 4 * s[2] - s[3] + t * (3 * (s[1] - s[2]) + s[3] - s[0])));
        sound.samples[start + i] += float(level) * curve;
    }
}

}
