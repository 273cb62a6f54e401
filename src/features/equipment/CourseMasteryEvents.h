#pragma once
#include "core/events/EventHub.h"
#include "features/equipment/CourseMasteryUserData.h"

namespace Game {

// The player's progress, with each change and for each new subscriber.
struct CourseMasteryUserDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<const CourseMasteryUserData> courseMasteryUserData;  // none until he has played a course
};

struct MasteryPinConsumeNotificationEntry {
    CourseMasteryTier tier{};
    bool boostedClubPoints = false, boostedVC = false;
};
// A mastery pin has paid off: the notifications say so.
struct MasteryPinConsumedDisplayEvent : EventHubEvent {
    MasteryPinConsumeNotificationEntry notificationEntry;
};

struct UseMasteryPinPreferenceUpdatedEvent : EventHubEvent {
    bool useByDefault = false;
};

}
