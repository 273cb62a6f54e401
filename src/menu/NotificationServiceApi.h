#pragma once
#include <string>

#include "engine/async/Promise.h"
#include "models/SmallRecords.h"

namespace Game {

// What the server knows of this device's notices from outside.
class NotificationServiceApi {
public:
    virtual ~NotificationServiceApi() = default;
    virtual Promise<NotificationType> clickedNotification(NotificationType type) = 0;  // gives the type back
    virtual Promise<bool> registerForNotifications(const std::string& id) = 0;         // the device's push token
};

}
