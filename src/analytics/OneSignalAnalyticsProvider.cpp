#include "analytics/OneSignalAnalyticsProvider.h"

#include "analytics/CollectorKeys.h"
#include "analytics/MixPanelAnalyticsProvider.h"
#include "core/Log.h"
#include "core/events/Hear.h"
#include "models/UserEvents.h"

namespace Game {

OneSignalAnalyticsProvider::OneSignalAnalyticsProvider() : push(World::current().part<CollectorKeys>().push) {}

void OneSignalAnalyticsProvider::initialize(const GameData&) {
    hear<TargetAdsConsentStateUpdatedEvent>(this, [this](const TargetAdsConsentStateUpdatedEvent& event) {
        handleTargetAdsConsentStateUpdatedEvent(event.targetedAdsAllowed);
    });
}

// Drops events at once, so that they do not pile up.
void OneSignalAnalyticsProvider::handleUserLogin(const User& user) {
    userId = user.id;
    readyForEvents();
}

void OneSignalAnalyticsProvider::handleTargetAdsConsentStateUpdatedEvent(bool targetedAdsAllowed) {
    LOG_INFO(std::string("The push service gets its consent; targetedAdsAllowed = ") +
             (targetedAdsAllowed ? "true" : "false"));
    if (userId.empty()) return LOG_ERROR("The push service cannot know the player: nobody has signed in");
    push.giveConsent()
        .then(this, [this] { return push.setExternalUserId(userId); })
        .then(
            this,
            [this](bool hasSucceeded) {
                LOG_INFO(std::string("The push service knows the player: ") + (hasSucceeded ? "SUCCEEDED" : "FAILED"));
                if (hasSucceeded) MixPanelAnalyticsProvider::setPeopleProperty("$onesignal_user_id", userId);
            })
        .catchError(this, [](const Failure& failure) { LOG_ERROR("The push service: " + failure.message()); });
}

}
