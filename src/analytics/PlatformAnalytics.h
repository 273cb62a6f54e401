#pragma once
#include "analytics/Outbox.h"

namespace Game {

// The client of the analytics that comes with the device. Names may only have letters, digits and "_", and there are
// limits to how much it takes.
class PlatformAnalytics {
public:
    PlatformAnalytics();  // used as a part of the world

    void setCollectionEnabled(bool isOn) { isEnabled = isOn; }
    bool isCollectionEnabled() const { return isEnabled; }
    void setUserId(const std::string& id) { userId = id; }
    void setUserProperty(const std::string& name, const std::string& value);
    void logEvent(const std::string& name, Json::Object parameters = {});
    void tick() { outbox.tick(); }
    void flush() { outbox.flush(); }

private:
    Outbox outbox;
    std::string userId;  // until it is known, the device's id is used
    bool isEnabled = false;
};

}
