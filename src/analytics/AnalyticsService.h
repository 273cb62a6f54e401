#pragma once
#include "account/UserServiceApi.h"
#include "analytics/AnalyticsProvider.h"
#include "core/AnalyticsServiceApi.h"

namespace Game {

// Takes all analytics events and passes them to each provider. From the first login on it also reports logins, and when
// the game goes to the background. It never throws an exception into the calling code.
class AnalyticsService final : public Object, public AnalyticsServiceApi, public ServiceLocator::IDestroy {
public:
    using Providers = std::vector<std::shared_ptr<AnalyticsProvider>>;
    AnalyticsService() : AnalyticsService(startupProviders()) {}
    explicit AnalyticsService(Providers providers);  // events go to them in this order

    engine::Event<const AnalyticsEvent&> posted;  // fired at once; for listeners such as tests

    void postGeneralEventWithDefaultUser(const std::string& eventName, const AnalyticsParameters& parameters) override;
    void postSpendEventWithDefaultUser(float value, const AnalyticsParameters& parameters) override;
    void postAdEventWithDefaultUser(const std::string& eventName, double amount, const std::string& currency) override;
    void postAnalyticsEvent(const AnalyticsProvider::Event& analyticsEvent) override;
    void postUserProfileUpdate(const AnalyticsEvent::Player& user) override;
    void postUserSummaryUpdate(const AnalyticsEvent::Player& user, const UserSummary& userSummary) override;
    void flush() override;
    void destroy() override;

private:
    static Providers startupProviders();
    void startProviders();
    void start(AnalyticsProvider& provider, const User& user);
    void greet(User& user);
    void sendUserProfileUpdate(UserUpdateEvent& update);

    Providers providers;
    UserServiceApi& users;
    GameData globalGameData;
    bool hasUserLoggedIn = false, hasSentUserProfile = false, readyForProcessing = false;
};

}
