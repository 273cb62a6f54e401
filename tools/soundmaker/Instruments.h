#pragma once
#include "Synth.h"

namespace Game::soundmaker {

// A recorded instrument: some of its notes lie in `instruments/`, all others are made from the nearest one.
class Instrument {
public:
    static const Instrument& guitar();
    static const Instrument& marimba();

    // Notes are numbered by half tones, 69 is the tone of 440 Hz. It rings out by itself.
    void play(Sound& sound, double at, int note, double level) const;

private:
    explicit Instrument(const std::string& name);
    struct Note {
        int number;
        std::vector<float> samples;
    };
    std::vector<Note> notes;
};

}
