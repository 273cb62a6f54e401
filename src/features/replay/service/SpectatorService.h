/*
 * Declares the service that sends a player's round to the server and asks for the streams of
 * others. One switch decides whether packets are sent; the subscriptions do not depend on it.
 */
#pragma once
#include "features/replay/SpectatorServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class SpectatorService final : public Object, public SpectatorServiceApi {
public:
    SpectatorService();

    void startStreamingSpectatorData() override { streamSpectatorData = true; }
    void stopStreamingSpectatorData() override { streamSpectatorData = false; }
    bool getIsStreamingSpectatorData() const override { return streamSpectatorData; }
    void sendSpectatorStreamPacket(std::shared_ptr<SpectatorStreamPacket> packet) override;

    Promise<std::string> subscribeBattleStream(const std::string& battleId, const std::string& userId) override;
    Promise<std::string> subscribeTournamentStream(const std::string& tournamentId, const std::string& userId) override;
    Promise<std::string> unsubscribeStream() override;

private:
    /* Its body is in the .cpp file, so only code there can instantiate it. */
    template <class Command>
    Promise<std::string> run(const typename Command::Params& params);

    ConnectionServiceApi& connection;
    /* A switch, not a counter: one stop ends streaming, however many starts came before. */
    bool streamSpectatorData = false;
};

}
