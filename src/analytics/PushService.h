#pragma once
#include "analytics/AnalyticsProvider.h"
#include "core/events/EventHub.h"

namespace Game {

// Tells the token by which push messages reach this device. New subscribers get the current one.
struct NotificationTokenEvent : EventHubEvent {
    std::string token;
};

// The client of the push service. It works once the player has agreed: the device then has a token, and while the game
// is in the background it receives messages from others.
class PushService : public Object {
public:
    explicit PushService(std::string appId);
    ~PushService() override;

    Promise<> giveConsent();
    Promise<bool> setExternalUserId(const std::string& userId);  // false if the service has no consent

private:
    void startAsking();
    std::vector<std::string> takeLines();
    void read(const std::string& answer);

    const std::string appId;
    std::string token;
    Published<NotificationTokenEvent> tokenChanged;
    std::vector<std::string> lines;  // messages that have not been shown yet
    Instant nextAsk{};
    bool isFirstAsk = true, isAsking = false;
};

// Joins the push service as soon as the player has signed in. It waits for no consent to advertising, because messages
// from friends are none; the settings switch them off. It takes no events.
class OneSignalAnalyticsProvider final : public AnalyticsProvider {
public:
    OneSignalAnalyticsProvider();
    void handleUserLogin(const User& user) override;

private:
    void join();

    PushService push;
    std::string userId;
};

}
