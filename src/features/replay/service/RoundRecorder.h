#pragma once
#include "features/replay/SpectatorServiceApi.h"
#include "features/replay/record/SpectatorPackets.h"
#include "features/replay/service/RecordingClock.h"

namespace Game {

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
