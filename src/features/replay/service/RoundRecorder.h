#pragma once
#include <optional>

#include "features/replay/SpectatorServiceApi.h"
#include "features/replay/record/ReplayGameData.h"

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

// Shows a round to those who watch, from its start to its end: whatever the mode tells between the shots, and what the
// recorder of the shots gives it to send.
class RoundRecorder final : public Object {
public:
    explicit RoundRecorder(SpectatorServiceApi& spectators) : spectators(spectators) {}

    void start(const std::string& userId, RoundStart start);
    void end();  // also when there is none

    // Makes a packet and sends it; does nothing while no round is shown.
    template <class Packet, class... About>
    void send(const About&... about) {
        if (spectators.getIsStreamingSpectatorData())
            spectators.sendSpectatorStreamPacket(std::make_shared<Packet>(about...));
    }

private:
    SpectatorServiceApi& spectators;
    RecordingClock clock;  // from GameModeStartedEvent on
};

}
