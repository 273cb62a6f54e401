/*
 * Queues events for one service and sends them when a ping comes, then offers helpers for
 * reporting purchases. post and sendUserProfile just store; sendAllEvents does the work once the
 * state is Ready and a player is known, with the profile going out ahead of the events. The state
 * ends at Closed, after which nothing more is accepted.
 */
#include "analytics/AnalyticsProvider.h"

#include <cmath>

#include "analytics/AnalyticsConstants.h"
#include "analytics/AnalyticsUtils.h"
#include "core/events/Hear.h"
#include "core/text/NumberExtensions.h"
#include "net/PeriodicPing.h"

namespace Game {

// The number of events that wait for a provider. If it never gets ready, the oldest events are dropped.
static constexpr std::size_t mostWaiting = 2000;

AnalyticsProvider::AnalyticsProvider() {
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { handlePeriodicPingEvent(); });
}

// Events are taken while the provider is still waiting. With 2000 in the queue, the next one
// pushes out the oldest.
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
    // Nobody has signed in yet, so the events stay queued for a later ping.
    if (!present && !lastUser) return;
    if (present)
        lastUser = present;
    else  // the game ends, and its services with it
        post(std::make_shared<GeneralAnalyticsEvent>(lastUser, AnalyticsConstants::Event::SHUTTING_DOWN));
    // If the update returns false, the details are kept and tried again on a later call that has
    // events to send.
    if (userProfileDetails && updateUserProfile(*lastUser, *userProfileDetails)) userProfileDetails.reset();
    // One at a time, because sending an event may add another one.
    while (!eventBuffer.empty()) {
        // Taken out of the queue before it is sent, so an event that fails is not sent twice.
        const Event event = std::move(eventBuffer.front());
        eventBuffer.pop_front();
        send(*event);
    }
    // Must come last, because post ignores events once the state is Closed and the farewell event
    // would be lost.
    if (!present) state = State::Closed;
} catch (...) {
    reportFailure(Failure::current());
}

// The event may have been created before the player was known, so the player is set here, and the
// facts are added after that. A type that matches none of the casts is not passed on.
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

// Sending has to come before closing. If the provider never got ready, sendAllEvents does nothing
// and the queue is discarded.
void AnalyticsProvider::cleanup() {
    sendAllEvents();
    state = State::Closed;
    eventBuffer.clear();
}

// --- purchases

namespace Told = AnalyticsConstants::Parameter;

std::optional<Revenue> readRevenue(const SpendAnalyticsEvent& purchase, bool isEnabled, const char* failureStep) {
    if (!isEnabled) {
        AnalyticsUtils::sendPurchaseFlowError(failureStep, "System disabled");
        return std::nullopt;
    }
    // A value of a type other than string counts as missing.
    const auto transactionId = purchase.getValue<std::string>(Told::TRANSACTION_ID),
               currency = purchase.getValue<std::string>(Told::CURRENCY);
    if (transactionId && currency) return Revenue{*transactionId, *currency};
    AnalyticsUtils::sendPurchaseFlowError(failureStep,
                                          "Could not get all properties from event " + purchase.getSimpleString());
    return std::nullopt;
}

// 4.99 becomes about 499, is rounded to 499 and comes back as 4.99.
double roundedRevenue(float value) { return std::nearbyint(toCulturalInvariantDouble(value) * 100) / 100; }

// The record itself goes to the log and is not posted as an event; its parameters travel on in the
// purchase-flow step. Values that the purchase already carries are kept.
void tellRevenue(const SpendAnalyticsEvent& purchase, const Revenue& revenue, double amount, const char* record,
                 const char* step) {
    GeneralAnalyticsEvent told(purchase.user, record, purchase.parameters);
    told.addIfMissing(Told::CURRENCY, revenue.currency);
    told.addIfMissing(Told::TRANSACTION_ID, revenue.transactionId);
    told.addIfMissing(Told::REVENUE, toCulturalInvariantString(amount));
    AnalyticsUtils::logToServer(told.getSimpleString());
    AnalyticsUtils::sendPurchaseFlowEvent(step, told.parameters);
}

}
