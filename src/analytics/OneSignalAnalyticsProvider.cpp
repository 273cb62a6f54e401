/*
 * Signs the player in to the push service after the login: first the consent, then the player's
 * id, and at last a note of that id in the product analytics. Any failure on the way starts the
 * whole chain again a minute later, until it succeeds.
 */
#include "analytics/OneSignalAnalyticsProvider.h"

#include "analytics/CollectorKeys.h"
#include "analytics/MixPanelAnalyticsProvider.h"
#include "core/Log.h"
#include "engine/tween/Tween.h"
#include "models/User.h"

namespace Game {

static constexpr Seconds triesAgainAfter = 60s;

OneSignalAnalyticsProvider::OneSignalAnalyticsProvider() : push(World::current().part<CollectorKeys>().push) {}

void OneSignalAnalyticsProvider::handleUserLogin(const User& user) {
    userId = user.id;
    readyForEvents();  // drops events at once, so that they do not pile up
    join();
}

void OneSignalAnalyticsProvider::join() {
    push.giveConsent()
        .then(this, [this] { return push.setExternalUserId(userId); })
        .then(this,
              [this](bool hasSucceeded) {
                  // A refusal becomes a failure, so it takes the same way to the next try as a
                  // broken connection.
                  if (!hasSucceeded) throw std::runtime_error("it does not take the player");
                  MixPanelAnalyticsProvider::setPeopleProperty("$onesignal_user_id", userId);
              })
        .catchError(this, [this](const Failure& failure) {
            LOG_ERROR("The push service: " + failure.message());
            callLater(this, triesAgainAfter, [this] { join(); }).onRealTime();
        });
}

}
