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

    // Since when it has been so without a break; none while it is not.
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
    CircularBuffer<Sample> samples{256};  // the newest first; a fast mouse tells 1000 a second
};

}
