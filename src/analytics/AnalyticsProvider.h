#pragma once
#include <deque>

#include "analytics/AnalyticsEvent.h"
#include "engine/object/Object.h"
#include "models/GameDataServiceApi.h"

namespace Game {

// Brings what players do to one place. It keeps all events until that place is ready and somebody plays, and then sends
// them once a second. Who derives from it says when it is ready, and what becomes of each kind of event. What throws
// there costs that one event.
class AnalyticsProvider : public Object {
public:
    using Event = std::shared_ptr<AnalyticsEvent>;

    AnalyticsProvider();

    virtual void initialize(const GameData& globalGameData) = 0;  // the player has signed in
    virtual void handleUserLogin(const User& user) = 0;
    virtual void postEvent(GeneralAnalyticsEvent& thisEvent) = 0;
    virtual void postEvent(AdAnalyticsEvent& thisEvent) = 0;
    virtual void postEvent(SpendAnalyticsEvent& thisEvent) = 0;
    // False when it shall be tried again.
    virtual bool updateUserProfile(const User& user, const AnalyticsParameters& details) = 0;
    virtual void flush() {}  // what the place itself still holds

    void post(const Event& analyticsEvent);
    // Before the next event; a newer one takes its place. What is added to the details, the next places get too.
    virtual void sendUserProfile(AnalyticsParameters& details);
    virtual void cleanup();  // sends the rest, and nothing from then on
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

}
