/*
 * Carries news of a maintenance to the parts of the game that react to it, as a status, an event
 * and the interface that takes a new status.
 */
#pragma once
#include <functional>
#include <optional>

#include "core/events/EventBus.h"
#include "engine/describe/Fields.h"

namespace Game {

enum class MaintenanceState { SCHEDULED, LIMITED, STRICT };
struct MaintenanceStatus {
    MaintenanceState state{};
    static void describe(auto& f) { f("state", &MaintenanceStatus::state); }
};

struct MaintenanceStatusUpdatedEvent : EventBase {
    // May be empty: MaintenancePage leaves the field of this name in its message empty when the
    // game is open.
    std::optional<MaintenanceStatus> maintenanceStatus;
    bool windowMismatch = false, userExempt = false;
};

// The game modes set here whether a live match against another player is being played.
struct LiveMatch {
    // Empty until a mode sets it. Calling an empty std::function throws, so test it first.
    std::function<bool()> isPlayed;
};

class MaintenanceServiceApi {
public:
    virtual ~MaintenanceServiceApi() = default;
    virtual void updateMaintenanceStatus(std::optional<MaintenanceStatus> status, bool windowMismatch,
                                         bool passthroughUser) = 0;
};

}
