#include "analytics/AnalyticsProvider.h"

#include "analytics/AnalyticsConstants.h"
#include "analytics/AnalyticsUtils.h"
#include "core/events/Hear.h"
#include "net/PeriodicPing.h"

namespace Game {

// The number of events that wait for a provider. If it never gets ready, the oldest events are dropped.
static constexpr std::size_t mostWaiting = 2000;

AnalyticsProvider::AnalyticsProvider() {
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { handlePeriodicPingEvent(); });
}

void AnalyticsProvider::post(const Event& analyticsEvent) {
    if (state == State::Closed) return;
    if (eventBuffer.size() == mostWaiting) eventBuffer.pop_front();
    eventBuffer.push_back(analyticsEvent);
}

void AnalyticsProvider::sendUserProfile(AnalyticsParameters& details) {
    if (state != State::Closed) userProfileDetails = details;
}

void AnalyticsProvider::sendAllEvents() try {
    if (state != State::Ready || eventBuffer.empty()) return;
    const AnalyticsEvent::Player present = AnalyticsUtils::getUser();
    if (!present && !lastUser) return;
    if (present)
        lastUser = present;
    else  // the game ends, and its services with it
        post(std::make_shared<GeneralAnalyticsEvent>(lastUser, AnalyticsConstants::Event::SHUTTING_DOWN));
    if (userProfileDetails && updateUserProfile(*lastUser, *userProfileDetails)) userProfileDetails.reset();
    // One at a time, because sending an event may add another one.
    while (!eventBuffer.empty()) {
        const Event event = std::move(eventBuffer.front());
        eventBuffer.pop_front();
        send(*event);
    }
    if (!present) state = State::Closed;
} catch (...) {
    reportFailure(Failure::current());
}

void AnalyticsProvider::send(AnalyticsEvent& event) try {
    event.user = lastUser;
    event.updateUserInfo();
    if (auto* general = dynamic_cast<GeneralAnalyticsEvent*>(&event))
        postEvent(*general);
    else if (auto* film = dynamic_cast<AdAnalyticsEvent*>(&event))
        postEvent(*film);
    else if (auto* purchase = dynamic_cast<SpendAnalyticsEvent*>(&event))
        postEvent(*purchase);
} catch (...) {
    reportFailure(Failure::current());
}

void AnalyticsProvider::cleanup() {
    sendAllEvents();
    state = State::Closed;
    eventBuffer.clear();
}

}
