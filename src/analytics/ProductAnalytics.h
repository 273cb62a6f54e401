#pragma once
#include "analytics/Outbox.h"

namespace Game {

// The product analytics' side in the game: what somebody does, and a profile of him. Before it knows who he is it makes
// up an id, and what was told by then becomes his.
class ProductAnalytics {
public:
    ProductAnalytics();  // a part of the world
    bool isEnabled = false;

    void reset();  // somebody new
    void identify(const std::string& userId);
    const std::string& distinctId() const { return id; }  // empty before either

    void track(const std::string& eventName, const Json::Object& properties);
    void set(const std::string& property, Json value);
    void setOnce(const std::string& property, Json value);  // the first one stays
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
