#pragma once
#include "core/events/EventHub.h"

namespace Game {

// By which lines from outside reach this device. A new subscriber hears the present one.
struct NotificationTokenEvent : EventHubEvent {
    std::string token;
};

}
