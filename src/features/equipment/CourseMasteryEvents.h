#pragma once
#include "core/events/EventHub.h"
#include "features/equipment/CourseMasteryUserData.h"

namespace Game {

// Sent with each change of the player's progress, and to each new subscriber.
struct CourseMasteryUserDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<const CourseMasteryUserData> courseMasteryUserData;  // none before the player has played a course
};

struct MasteryPinConsumeNotificationEntry {
    CourseMasteryTier tier{};
    bool boostedClubPoints = false, boostedVC = false;  // what it has really raised by now
};
// A mastery pin was used up, or has paid off. The notifications tell the player.
struct MasteryPinConsumedDisplayEvent : EventHubEvent {
    MasteryPinConsumeNotificationEntry notificationEntry;
};

struct UseMasteryPinPreferenceUpdatedEvent : EventHubEvent {
    bool useByDefault = false;
};

}
