#pragma once
#include <deque>

#include "analytics/AnalyticsEvent.h"
#include "engine/object/Object.h"
#include "models/GameDataServiceApi.h"

namespace Game {

// Sends analytics events to one service. It keeps all events until the service is ready and a player is there, and then
// sends them once a second. A derived class says when it is ready, and overrides what its service wants to know. If it
// throws, only that one event is lost.
class AnalyticsProvider : public Object {
public:
    using Event = std::shared_ptr<AnalyticsEvent>;

    AnalyticsProvider();

    virtual void initialize(const GameData&) {}  // called when the player has signed in
    virtual void handleUserLogin(const User&) {}
    virtual void postEvent(GeneralAnalyticsEvent&) {}
    virtual void postEvent(AdAnalyticsEvent&) {}
    virtual void postEvent(SpendAnalyticsEvent&) {}
    // False if it must be tried again.
    virtual bool updateUserProfile(const User&, const AnalyticsParameters&) { return true; }
    virtual void flush() {}  // sends what the service's own queue holds

    void post(const Event& analyticsEvent);
    // Sends the profile before the next event. A newer profile replaces one that waits. Details that are added here
    // also reach the next providers.
    virtual void sendUserProfile(AnalyticsParameters& details);
    virtual void cleanup();  // sends what is left, and then nothing more
    virtual void handlePeriodicPingEvent() { sendAllEvents(); }
    void sendAllEvents();
    bool isReadyForEvents() const { return state == State::Ready; }

protected:
    void readyForEvents() { state = State::Ready; }

private:
    enum class State { Waiting, Ready, Closed };
    void send(AnalyticsEvent& event);

    State state = State::Waiting;
    std::deque<Event> eventBuffer;
    AnalyticsEvent::Player lastUser;
    std::optional<AnalyticsParameters> userProfileDetails;
};

// Reads the facts about a purchase for real money. None if they cannot be passed on; this is posted as a step of
// "purchase-flow".
struct Revenue {
    std::string transactionId, currency;
};
std::optional<Revenue> readRevenue(const SpendAnalyticsEvent& purchase, bool isEnabled, const char* failureStep);

// Rounds to cents. Half a cent goes to the even neighbour: 0.125 becomes 0.12.
double roundedRevenue(float value);

// Reports the purchase in the player's log on the server, as the event `record`, and as a step of "purchase-flow".
void tellRevenue(const SpendAnalyticsEvent& purchase, const Revenue& revenue, double amount, const char* record,
                 const char* step);

}
