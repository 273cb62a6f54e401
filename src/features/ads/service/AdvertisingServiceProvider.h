#pragma once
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

}
