#pragma once
#include "features/ads/AdvertisingServiceApi.h"
#include "models/UserEvents.h"

namespace Game {

// Somebody who has films to show.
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
    virtual void release() {}  // the game begins anew: what waits for a film is gone

    Event<> statusChanged;  // whether there are any
};

}
