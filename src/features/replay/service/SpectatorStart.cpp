/*
 * Provides the spectator service and registers it as a feature, so that the game can reach it
 * through SpectatorServiceApi. The constructor subscribes to the server's topic and republishes
 * what arrives on the event bus. In the other direction, packets pass a streaming switch and then
 * go out on the same topic, while requests for streams run as commands.
 */
#include "app/FeatureStart.h"
#include "core/events/EventBus.h"
#include "core/services/ServiceLocator.h"
#include "features/replay/SpectatorServiceApi.h"
#include "features/replay/service/SpectatorCommands.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class SpectatorService final : public Object, public SpectatorServiceApi {
public:
    // The connection is taken from the service locator and used at once, so its service must be
    // available before this one is made.
    SpectatorService() : connection(getService<ConnectionServiceApi>()) {
        auto& topic = connection.serverProxy()->topic<SpectatorTopic>();
        topic.subscribe<SpectatorStreamMessage>(this, [](const SpectatorStreamMessage& message) {
            SpectatorStreamPacketEvent event;
            // A message without an id is published with an empty one, so subscribers get a plain
            // string in either case.
            event.streamId = message.streamId.value_or("");
            for (auto& packet : message.packets) {
                event.packet = packet;
                eventBus().Publish(event);
            }
        });
        topic.subscribe<SpectatorStreamResetMessage>(this, [](const SpectatorStreamResetMessage& message) {
            SpectatorStreamResetEvent event;
            event.streamId = message.streamId;
            eventBus().Publish(event);
        });
    }

    void startStreamingSpectatorData() override { streamSpectatorData = true; }
    void stopStreamingSpectatorData() override { streamSpectatorData = false; }
    // RoundRecorder asks this before it builds a packet, which saves the work while nobody is to
    // receive it.
    bool getIsStreamingSpectatorData() const override { return streamSpectatorData; }

    void sendSpectatorStreamPacket(std::shared_ptr<SpectatorStreamPacket> packet) override {
        // Checked here too, since callers can hand over a packet without asking first.
        if (!streamSpectatorData) return;
        SpectatorStreamMessage message;
        message.packets.push_back(std::move(packet));
        connection.serverProxy()->topic<SpectatorTopic>().sendMessage(std::move(message));
    }

    Promise<std::string> subscribeBattleStream(const std::string& battleId, const std::string& userId) override {
        return run<SubscribeBattleSpectatorStreamCommand>({battleId, userId});
    }

    Promise<std::string> subscribeTournamentStream(const std::string& tournamentId,
                                                   const std::string& userId) override {
        return run<SubscribeTournamentSpectatorStreamCommand>({tournamentId, userId});
    }

    Promise<std::string> unsubscribeStream() override { return run<UnsubscribeSpectatorStreamCommand>({}); }

private:
    template <class Command>
    Promise<std::string> run(const typename Command::Params& params) {
        // The three requests differ only in command and parameters. Their shared answer is
        // unpacked here: an exception in it is thrown again as ServiceApiException, otherwise the
        // caller gets the stream id.
        return connection.runCommand<Command>(params).then(this, [](const SpectatorStreamResult& result) {
            if (result.exception) throw ServiceApiException(*result.exception);
            return result.streamId;
        });
    }

    ConnectionServiceApi& connection;
    bool streamSpectatorData = false;
};

// The constructor of this global object takes the name and the function that adds the service, so
// no other code here needs to call it.
const Feature spectatorsFeature("spectators",
                                [](FeatureStart& game) { game.addService<SpectatorServiceApi, SpectatorService>(); });

}
