#pragma once
#include "analytics/Outbox.h"

namespace Game {

// The game's side of the analytics that comes with the device. It takes names of letters, digits and "_" only, and not
// much of anything.
class PlatformAnalytics {
public:
    PlatformAnalytics();  // a part of the world

    void setCollectionEnabled(bool isOn) { isEnabled = isOn; }
    bool isCollectionEnabled() const { return isEnabled; }
    void setUserId(const std::string& id) { userId = id; }
    void setUserProperty(const std::string& name, const std::string& value);
    void logEvent(const std::string& name, Json::Object parameters = {});
    void tick() { outbox.tick(); }
    void flush() { outbox.flush(); }

private:
    Outbox outbox;
    std::string userId;  // until it is known the device stands for him
    bool isEnabled = false;
};

}
