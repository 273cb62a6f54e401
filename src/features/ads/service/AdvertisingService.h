#pragma once
#include "core/services/ServiceLocator.h"
#include "features/ads/AdvertisingServiceApi.h"
#include "models/UserEvents.h"

namespace Game {

// A source of films that can be shown.
class AdvertisingServiceProviderApi : public Object {
public:
    virtual Promise<bool> isRewardAdAvailable(const std::string& placementName) = 0;
    virtual Promise<AdResult> showRewardAd(const std::string& placementName) = 0;
    virtual Promise<bool> isViewAdAvailable(const std::string&) { return Promise<bool>::resolved(false); }
    virtual bool validate() { return true; }
    virtual std::string getName() const = 0;
    virtual bool supportsRewardAds() const { return true; }
    virtual bool supportsViewAds() const { return false; }
    virtual void setThirdPartyAdvertisingPolicy(bool consent) = 0;
    virtual void onHandleUserLoginEvent(const UserLoginEvent&) {}
    virtual void release() {}  // the game restarts: nothing waits for a film any more

    Event<> statusChanged;  // there may be films now, or none any more
};

// Asks the first provider that can show films, and tells all of them whether the player lets their data be used.
class AdvertisingService final : public Object, public AdvertisingServiceApi, public ServiceLocator::IDestroy {
public:
    AdvertisingService();
    Promise<AdResult> showRewardAd(const std::string& placement) override;
    Promise<bool> isRewardAdReady(const std::string& placement) override;
    Promise<bool> isViewAdReady(const std::string& placement);
    bool validate() override;
    void registerCallback(Object* owner, std::function<void()> callback) override;

    // Throws std::logic_error when there is already a provider with this name.
    void registerProvider(AdvertisingServiceProviderApi& provider);
    void setAdvertisingGDPRPermission(bool allowed);
    void destroy() override;

private:
    std::vector<AdvertisingServiceProviderApi*> providers;  // parts of the world
};

}
