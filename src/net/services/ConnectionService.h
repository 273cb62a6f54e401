#pragma once
#include "account/AuthCredentials.h"
#include "core/events/EventBus.h"
#include "core/services/ServiceLocator.h"
#include "net/services/ConnectionServiceApi.h"
#include "net/services/MaintenanceServiceApi.h"

namespace Game {

// The one owner of the connection. It begins with the first credentials, and tells the rest of the game by events.
class ConnectionService final : public Object,
                                public ConnectionServiceApi,
                                public ServiceLocator::IDestroy,
                                public EventHubPublisher<ConnectionStatusEvent>,
                                public EventHubPublisher<SidebandDataUpdatedEvent>,
                                public EventHubPublisher<ServiceExceptionEvent> {
public:
    ConnectionService();

    GameServerProxy* serverProxy() override { return &proxy; }
    void stop() override { proxy.stop(); }
    void pause() override { proxy.pause(); }
    Promise<> resume() override { return proxy.resume(); }
    void setMaintenanceWindowId(std::int64_t id) override { maintenanceWindowId = id; }
    void destroy() override;

    // Fixed by the first configuration for as long as the process lives.
    std::string webSocketUrl() const;

    std::vector<ConnectionStatusEvent> generateInitialStateEvents(const ConnectionStatusEvent*) override {
        return {ConnectionStatusEvent(proxy.connected())};
    }
    std::vector<SidebandDataUpdatedEvent> generateInitialStateEvents(const SidebandDataUpdatedEvent*) override {
        return {};
    }
    std::vector<ServiceExceptionEvent> generateInitialStateEvents(const ServiceExceptionEvent*) override { return {}; }

private:
    void applyAuthCredentials(HttpHeaders& headers) const;  // throws when signed out
    void handleUpdatedAuthCredentials(const std::optional<AuthCredentials>& credentials);
    void handleMaintenanceStatusUpdatedEvent(const MaintenanceStatusUpdatedEvent& event);

    World& world;
    EventHubChannel<ConnectionStatusEvent>& connectionStatusEventChannel;
    EventHubChannel<SidebandDataUpdatedEvent>& sidebandDataUpdateChannel;
    EventHubChannel<ServiceExceptionEvent>& serviceExceptionEventChannel;
    std::optional<std::int64_t> maintenanceWindowId;
    std::string sessionID;  // of this run of the client, on every socket; not the session that the server grants
    std::optional<AuthCredentials> authCredentials;
    SubscriptionToken maintenanceSubscription;
    GameServerProxy proxy;
};
}
