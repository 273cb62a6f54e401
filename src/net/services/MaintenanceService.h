#pragma once
#include "net/commands/GameServerProxy.h"
#include "net/services/MaintenanceServiceApi.h"

namespace Game {

struct MaintenanceTopic {
    static constexpr std::string_view id = "maintenance";
};
struct MaintenanceStatusUpdatedMessage : ApplicationMessage {
    std::optional<MaintenanceStatus> maintenanceStatus;
    bool windowMismatch = false;   // the login was in another maintenance window: as if maintenance were in force
    bool passthroughUser = false;  // may stay all the same
    static void describe(Fields<MaintenanceStatusUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("maintenanceStatus", &MaintenanceStatusUpdatedMessage::maintenanceStatus);
        f("windowMismatch", &MaintenanceStatusUpdatedMessage::windowMismatch);
        f("passthroughUser", &MaintenanceStatusUpdatedMessage::passthroughUser);
    }
};

// Knows what maintenance means for this player: a match that is being played may be finished, unless the state is
// strict.
class MaintenanceService final : public Object, public MaintenanceServiceApi {
public:
    MaintenanceService() : world(World::current()) {}

    // Pushes wait until the player has logged in.
    void listenTo(GameServerProxy& proxy);
    void updateMaintenanceStatus(std::optional<MaintenanceStatus> status, bool windowMismatch,
                                 bool passthroughUser) override;

private:
    bool isTemporaryExemptionActive() const;
    void publishUpdate();

    World& world;
    std::optional<MaintenanceStatus> maintenanceStatus;
    bool passthroughUser = false, windowMismatch = false;
    bool temporaryExemption = false;  // when the last status came, a match was being played
    bool isWaitingForMatch = false;
};

}
