#pragma once
#include "core/events/EventBus.h"
#include "net/commands/GameServerProxy.h"

namespace Game {

enum class MaintenanceState { SCHEDULED, LIMITED, STRICT };
struct MaintenanceStatus {
    MaintenanceState state{};
    static void describe(auto& f) { f("state", &MaintenanceStatus::state); }
};

struct MaintenanceStatusUpdatedEvent : EventBase {
    std::optional<MaintenanceStatus> maintenanceStatus;
    bool windowMismatch = false, userExempt = false;
};

// The game modes set here whether a live match against another player is being played.
struct LiveMatch {
    std::function<bool()> isPlayed;
};

class MaintenanceServiceApi {
public:
    virtual ~MaintenanceServiceApi() = default;
    virtual void updateMaintenanceStatus(std::optional<MaintenanceStatus> status, bool windowMismatch,
                                         bool passthroughUser) = 0;
};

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
