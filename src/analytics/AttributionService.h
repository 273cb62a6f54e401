#pragma once
#include "analytics/Outbox.h"

namespace Game {

// The game's side of a service that knows which campaign has brought a player. It is told what he reaches, and may have
// a link for him to follow. There are two of them, "installs" and "campaigns".
class AttributionService : public Object {
public:
    AttributionService(std::string name, std::string key);

    // Asks once in the life of the process where the player came from, and goes on until there is an answer.
    void start();
    Event<const Json&> onStarted;
    void setCustomerId(std::string id) { customerId = std::move(id); }  // until then it knows the device alone
    void track(const std::string& event, Json values = Json::object());
    void tick();  // about once a second
    void flush() { outbox.flush(); }

private:
    const std::string name, key;
    Outbox outbox;
    std::string customerId;
    bool isAsking = false;
    Instant nextAsk{};
};

}
