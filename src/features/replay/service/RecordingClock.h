#pragma once
#include <optional>

namespace Game {

// Seconds since a recording began, without the time for which the game was put aside. Takes the world's real time.
class RecordingClock {
public:
    void start(double now) { began = now, pausedAt.reset(); }
    // Stops the clock until the next reading. When it is called twice before that, the later call counts.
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
