#pragma once
#include "net/commands/GameServerProxy.h"

namespace Game {

struct ConnectionStatusEvent : EventHubEvent {
    bool connected;
};

// Fired for failures that end in a fatal message: a command or the connection has failed, the server said so, or
// maintenance has begun.
struct ServiceExceptionEvent : EventHubEvent {
    RequestExceptionPointer exception;
};

class ConnectionServiceApi {
public:
    virtual ~ConnectionServiceApi() = default;
    virtual GameServerProxy* serverProxy() = 0;  // gives access to the topics
    virtual void stop() = 0;
    virtual void pause() = 0;
    virtual Promise<> resume() = 0;  // settles when the session is back, or has been given up
    virtual void setMaintenanceWindowId(std::int64_t id) = 0;

    // See GameServerProxy::runCommand.
    template <class C>
    Promise<typename C::Result> runCommand(const typename C::Params& parameters = {}) {
        if (GameServerProxy* proxy = serverProxy()) return proxy->runCommand<C>(parameters);
        return Promise<typename C::Result>::rejected(std::runtime_error("Connection not established"));
    }
};

}
