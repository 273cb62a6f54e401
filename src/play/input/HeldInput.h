#pragma once
#include <optional>

#include "core/collections/CircularBuffer.h"

namespace Game {

// What a finger held a moment ago. One that lifts jerks a little, so a shot is not played with the very last it did.
template <class T>
class HeldInput {
public:
    void push(const T& value, double time) { samples.PushFront({value, time}); }  // what holds from now on
    void clear() { samples.Clear(); }
    std::optional<T> at(double time) const {  // none before the first one
        for (int i = 0; i < samples.Size(); ++i)
            if (samples[i].time <= time) return samples[i].value;
        return {};
    }

private:
    struct Sample {
        T value{};
        double time = 0;
    };
    CircularBuffer<Sample> samples{100};  // the newest first; a finger that is still adds none
};

}
