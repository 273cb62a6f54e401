#pragma once
#include "core/events/EventHub.h"

namespace Game {

// Tells the token by which push messages reach this device. New subscribers get the current one.
struct NotificationTokenEvent : EventHubEvent {
    std::string token;
};

}
