#include "net/commands/GameServerProxy.h"

#include "core/Log.h"

namespace Game {

GameServerProxy::GameServerProxy(Callbacks wanted)
    : ServerProxy(wanted.urlSupplier, wanted.requestDecorator), callbacks(std::move(wanted)), commandQueue(*this) {
    registerByUse<ApplicationMessage, ClientCommandResponse>();
    for (std::string_view id : topicNames()) addTopic(id);
}

Promise<JsonText> GameServerProxy::run(CommandPointer command) {
    World::Scope scope(world);
    Promise<JsonText> result;
    const bool isQuestion = command->name().starts_with("Get");
    commandQueue.queueCommand(std::move(command)).done(this, [=, this](const ClientCommandResponse& response) {
        if (response.exception || response.result.text.empty()) {
            const auto failure = createRequestException(response.exception);
            // Nothing has changed, so the game goes on without an answer; who asked for the player tells them.
            if (isQuestion && failure->errorCode == RequestErrorCode::SERVICE_ERROR) return result.reject(*failure);
            return handleRequestException(failure);
        }
        if (!response.sideband) return result.resolve(response.result);
        SidebandDataUpdatedEvent event{.sidebandData = response.sideband};
        event.dispatchCompleted().done(this, [result, text = response.result] { result.resolve(text); });
        callbacks.publishSideband(std::move(event));
    });
    return result;
}

void GameServerProxy::traceParseError([[maybe_unused]] std::string_view command,
                                      [[maybe_unused]] const JsonError& error) {
    LOG_ERROR("unreadable result of " + std::string(command) + ": " + error.what());
}

}
