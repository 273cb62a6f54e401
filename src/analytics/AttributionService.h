#pragma once
#include "analytics/Outbox.h"

namespace Game {

// The client of a service that knows which campaign has brought a player. The game tells it what the player reaches,
// and it may send a link for the player to follow. There are two such services, "installs" and "campaigns".
class AttributionService : public Object {
public:
    AttributionService(std::string name, std::string key);

    // Asks where the player came from, until there is an answer. This happens once in the life of the process.
    void start();
    Event<const Json&> onStarted;
    void setCustomerId(std::string id) { customerId = std::move(id); }  // before that the service only knows the device
    void track(const std::string& event, Json values = Json::object());
    void tick();  // call it about once a second
    void flush() { outbox.flush(); }

private:
    const std::string name, key;
    Outbox outbox;
    std::string customerId;
    bool isAsking = false;
    Instant nextAsk{};
};

}
