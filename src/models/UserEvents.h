#pragma once
#include "core/events/EventHub.h"
#include "models/User.h"

// The events of the user service. A new subscriber gets the current state.
namespace Game {

// Fired when the player is signed in and the game data is there.
struct UserLoginEvent : EventHubEvent {
    std::shared_ptr<User> user;
};

struct GlobalProgressUpdatedEvent : EventHubEvent {
    std::shared_ptr<const GlobalProgress> globalProgress;  // the player's own object, which changes in place
};
struct PinsEarnedUpdatedEvent : EventHubEvent {
    int pinsEarned = 0;
};
struct GlobalSettingsUpdatedEvent : EventHubEvent {
    std::shared_ptr<GlobalSettings> globalSettings;
};
struct TargetAdsConsentStateUpdatedEvent : EventHubEvent {
    bool targetedAdsAllowed = false;
};
}
