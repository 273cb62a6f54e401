#pragma once
#include <string>

#include "engine/async/Promise.h"
#include "models/GameNotification.h"

namespace Game {

// The server's side of push messages for this device.
class NotificationServiceApi {
public:
    virtual ~NotificationServiceApi() = default;
    virtual Promise<NotificationType> clickedNotification(NotificationType type) = 0;  // resolves with the same type
    virtual Promise<bool> registerForNotifications(const std::string& id) = 0;         // the device's push token
};

}
