#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

struct SpectatorStreamPacket;

// Brings a round from its player to those who watch it. This service knows nothing of what it carries: the recorder
// makes the packets, and the modes that watch hear SpectatorStreamPacketEvent and SpectatorStreamResetEvent
// (record/ReplayGameData.h).
class SpectatorServiceApi {
public:
    virtual ~SpectatorServiceApi() = default;

    // --- for the player. While it is off, packets are dropped.
    virtual void startStreamingSpectatorData() = 0;
    virtual void stopStreamingSpectatorData() = 0;
    virtual bool getIsStreamingSpectatorData() const = 0;
    virtual void sendSpectatorStreamPacket(std::shared_ptr<SpectatorStreamPacket> packet) = 0;  // must not change later

    // --- for a watcher: one stream at a time. Subscribing gives the stream's id; it is rejected when there is nothing
    // to watch.
    virtual Promise<std::string> subscribeBattleStream(const std::string& battleId, const std::string& userId) = 0;
    virtual Promise<std::string> subscribeTournamentStream(const std::string& tournamentId,
                                                           const std::string& userId) = 0;
    virtual Promise<std::string> unsubscribeStream() = 0;  // also without one
};

}
