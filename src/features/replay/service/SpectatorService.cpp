/*
 * Carries spectator data between the server's topic and the program's event bus. Incoming messages
 * become events, one for each packet, while outgoing packets leave only when streaming is switched
 * on. The requests to watch or to stop watching share `run`, which turns a command's answer into a
 * stream id or an exception.
 */
#include "features/replay/service/SpectatorService.h"

#include "core/events/EventBus.h"
#include "core/services/ServiceLocator.h"
#include "features/replay/service/SpectatorCommands.h"

namespace Game {

SpectatorService::SpectatorService() : connection(getService<ConnectionServiceApi>()) {
    auto& topic = connection.serverProxy()->topic<SpectatorTopic>();
    topic.subscribe<SpectatorStreamMessage>(this, [](const SpectatorStreamMessage& message) {
        // One event object serves the whole message: the id is set once, then the packets are
        // published in their order. Two packets give two events, an empty list gives none.
        SpectatorStreamPacketEvent event;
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

void SpectatorService::sendSpectatorStreamPacket(std::shared_ptr<SpectatorStreamPacket> packet) {
    // A packet that comes while streaming is off is dropped, not kept for later.
    if (!streamSpectatorData) return;
    SpectatorStreamMessage message;
    message.packets.push_back(std::move(packet));
    connection.serverProxy()->topic<SpectatorTopic>().sendMessage(std::move(message));
}

template <class Command>
Promise<std::string> SpectatorService::run(const typename Command::Params& params) {
    return connection.runCommand<Command>(params).then(this, [](const SpectatorStreamResult& result) {
        // An answer with an exception must not pass for a stream id, so the exception is checked
        // before the id is returned.
        if (result.exception) throw ServiceApiException(*result.exception);
        return result.streamId;
    });
}

Promise<std::string> SpectatorService::subscribeBattleStream(const std::string& battleId, const std::string& userId) {
    return run<SubscribeBattleSpectatorStreamCommand>({battleId, userId});
}
Promise<std::string> SpectatorService::subscribeTournamentStream(const std::string& tournamentId,
                                                                 const std::string& userId) {
    return run<SubscribeTournamentSpectatorStreamCommand>({tournamentId, userId});
}
Promise<std::string> SpectatorService::unsubscribeStream() { return run<UnsubscribeSpectatorStreamCommand>({}); }

}
