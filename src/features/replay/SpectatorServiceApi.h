#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

struct SpectatorStreamPacket;

// The way of a round from who plays it to those who watch. It knows nothing of what it carries: the recorder makes the
// packets, the modes that watch hear SpectatorStreamPacketEvent and SpectatorStreamResetEvent (record/SpectatorPackets.h).
class SpectatorServiceApi {
public:
    virtual ~SpectatorServiceApi() = default;

    // --- who plays. While it is off, packets are dropped.
    virtual void startStreamingSpectatorData() = 0;
    virtual void stopStreamingSpectatorData() = 0;
    virtual bool getIsStreamingSpectatorData() const = 0;
    virtual void sendSpectatorStreamPacket(std::shared_ptr<SpectatorStreamPacket> packet) = 0;  // never changes again

    // --- who watches: one stream at a time. Gives its id; rejected when there is nothing to watch.
    virtual Promise<std::string> subscribeBattleStream(const std::string& battleId, const std::string& userId) = 0;
    virtual Promise<std::string> subscribeTournamentStream(const std::string& tournamentId,
                                                           const std::string& userId) = 0;
    virtual Promise<std::string> unsubscribeStream() = 0;  // also without one
};

}
