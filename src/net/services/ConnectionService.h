#pragma once
#include "account/AuthCredentials.h"
#include "core/events/EventBus.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "net/services/ConnectionServiceApi.h"
#include "net/services/MaintenanceService.h"

namespace Game {

// Owns the only connection to the server. It connects with the first credentials, and reports to the rest of the game
// by events.
class ConnectionService final : public Object, public ConnectionServiceApi, public ServiceLocator::IDestroy {
public:
    ConnectionService();

    GameServerProxy* serverProxy() override { return &proxy; }
    void stop() override { proxy.stop(); }
    void pause() override { proxy.pause(); }
    Promise<> resume() override { return proxy.resume(); }
    void setMaintenanceWindowId(std::int64_t id) override { maintenanceWindowId = id; }
    void destroy() override { proxy.stop(); }

    // The first configuration decides it for as long as the process lives.
    std::string webSocketUrl() const;

private:
    void applyAuthCredentials(HttpHeaders& headers) const;  // throws if nobody is signed in
    void handleUpdatedAuthCredentials(const std::optional<AuthCredentials>& credentials);
    void handleMaintenanceStatusUpdatedEvent(const MaintenanceStatusUpdatedEvent& event);

    World& world;
    Published<ConnectionStatusEvent> status{[this](auto& tell) { tell({.connected = proxy.connected()}); }};
    Published<SidebandDataUpdatedEvent> sidebands;
    Published<ServiceExceptionEvent> exceptions;
    std::optional<std::int64_t> maintenanceWindowId;
    std::string sessionID;  // the client's own id since its start, sent with every socket; not the server's session id
    GameServerProxy proxy;
};
}
