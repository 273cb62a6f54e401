#pragma once
#include "net/commands/GameServerProxy.h"
#include "net/services/MaintenanceServiceApi.h"

namespace Game {

struct MaintenanceTopic {
    static constexpr std::string_view id = "maintenance";
};
struct MaintenanceStatusUpdatedMessage : ApplicationMessage {
    std::optional<MaintenanceStatus> maintenanceStatus;
    bool windowMismatch = false;   // the player logged in during another maintenance window; this counts as maintenance
    bool passthroughUser = false;  // the player may stay all the same
    static void describe(Fields<MaintenanceStatusUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("maintenanceStatus", &MaintenanceStatusUpdatedMessage::maintenanceStatus);
        f("windowMismatch", &MaintenanceStatusUpdatedMessage::windowMismatch);
        f("passthroughUser", &MaintenanceStatusUpdatedMessage::passthroughUser);
    }
};

// Decides what maintenance means for this player. A match that is being played may be finished, unless the maintenance
// is strict.
class MaintenanceService final : public Object, public MaintenanceServiceApi {
public:
    MaintenanceService() : world(World::current()) {}

    // Pushes only count once the player has logged in.
    void listenTo(GameServerProxy& proxy);
    void updateMaintenanceStatus(std::optional<MaintenanceStatus> status, bool windowMismatch,
                                 bool passthroughUser) override;

private:
    bool isTemporaryExemptionActive() const;
    void publishUpdate();

    World& world;
    std::optional<MaintenanceStatus> maintenanceStatus;
    bool passthroughUser = false, windowMismatch = false;
    bool temporaryExemption = false;  // a match was being played when the last status came
    bool isWaitingForMatch = false;
};

}
