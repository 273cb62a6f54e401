#pragma once
#include "analytics/Outbox.h"

namespace Game {

// The client of the product analytics, which records what a person does and keeps a profile of them. Until it knows the
// player it uses a made-up id. Events from that time are later added to the player.
class ProductAnalytics {
public:
    ProductAnalytics();  // used as a part of the world
    bool isEnabled = false;

    void reset();  // from now on it is a new person
    void identify(const std::string& userId);
    const std::string& distinctId() const { return id; }  // empty before `reset` or `identify` was called

    void track(const std::string& eventName, const Json::Object& properties);
    void set(const std::string& property, Json value);
    void setOnce(const std::string& property, Json value);  // a value that is already there stays
    void increment(const std::string& property, double by);
    void trackCharge(double amount);  // dollars

    void keep() { outbox.keep(); }
    void flush() { outbox.flush(); }

private:
    void tell(const char* what, const std::string& name, Json value);

    Outbox outbox;
    std::string id;
};

}
