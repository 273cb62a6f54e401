#pragma once
#include <optional>

#include "core/collections/CircularBuffer.h"

namespace Game {

// Remembers what a finger held a moment ago. A finger jerks a little when it lifts, so a shot is not played with its
// very last position.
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

    // Since when `isSo` has held without a break; none if it does not hold now.
    template <class Test>
    std::optional<double> since(Test isSo) const {
        std::optional<double> began;
        for (int i = 0; i < samples.Size() && isSo(samples[i].value); ++i) began = samples[i].time;
        return began;
    }

private:
    struct Sample {
        T value{};
        double time = 0;
    };
    CircularBuffer<Sample> samples{256};  // the newest first; a fast mouse sends 1000 a second
};

}
