#pragma once
#include "net/commands/CommandQueue.h"
#include "net/proxy/ServerProxy.h"

namespace Game {

// The client's connection to the game server. It runs commands, and has a topic for each one that a feature has named.
class GameServerProxy final : public ServerProxy {
public:
    struct Callbacks {
        std::function<std::string()> urlSupplier;
        std::function<void(HttpHeaders&)> requestDecorator;
        std::function<void(SidebandDataUpdatedEvent)> publishSideband;
        std::function<void(RequestExceptionPointer)> publishException;
    };
    explicit GameServerProxy(Callbacks callbacks);

    // Resolves with the result, once every service has applied the changes that came with it. If a deed fails on the
    // server, a fatal message is shown and the promise never settles; other kinds of commands are rejected, and the game
    // goes on. If the result cannot be read, the promise is rejected, too.
    template <class C>
    Promise<typename C::Result> runCommand(const typename C::Params& parameters = {}) {
        return run(makeCommand<C>(parameters)).then(detached([](const JsonText& result) {
            return parseResult<typename C::Result>(result, typeName<C>());
        }));
    }

    // For pushes that contain changes of the player's document. Does nothing if there are none.
    void publishSidebandData(std::shared_ptr<const SidebandData> sideband) {
        if (sideband) callbacks.publishSideband({.sidebandData = std::move(sideband)});
    }

private:
    template <class R>
    static R parseResult(const JsonText& result, std::string_view command) {
        try {
            return readJson<R>(result.text);
        } catch (const JsonError& error) {
            traceParseError(command, error);
            throw;
        }
    }
    static void traceParseError(std::string_view command, const JsonError& error);

    Promise<JsonText> run(CommandPointer command);
    bool handleApplicationMessage(const ApplicationMessage& message) override {
        return commandQueue.handleApplicationMessage(message);
    }
    void handleServiceException(const std::optional<ServiceException>& exception) override {
        handleRequestException(createRequestException(exception));
    }
    void handleRequestException(RequestExceptionPointer exception) override {
        callbacks.publishException(std::move(exception));
    }

    Callbacks callbacks;
    CommandQueue commandQueue;
};
}
