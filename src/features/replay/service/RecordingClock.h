#pragma once
#include <optional>

namespace Game {

// Seconds since a recording began, without those for which the game was put aside. Takes the world's real time.
class RecordingClock {
public:
    void start(double now) { began = now, pausedAt.reset(); }
    // Until the next reading; of two without one between them the later counts.
    void pause(double now) { pausedAt = now; }
    std::optional<float> read(double now) {  // none before it has started
        if (began && pausedAt) *began += now - *pausedAt;
        pausedAt.reset();
        return began ? std::optional(float(now - *began)) : std::nullopt;
    }

private:
    std::optional<double> began, pausedAt;
};

}
