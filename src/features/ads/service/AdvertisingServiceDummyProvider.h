#pragma once
#include "engine/tween/Tween.h"
#include "features/ads/service/AdvertisingServiceProvider.h"

namespace Game {

// For testers: no film at all, and the end that they want.
class AdvertisingServiceDummyProvider final : public AdvertisingServiceProviderApi {
public:
    Promise<bool> isRewardAdAvailable(const std::string&) override { return Promise<bool>::resolved(adsAvailable); }
    Promise<bool> isViewAdAvailable(const std::string&) override { return Promise<bool>::resolved(adsAvailable); }
    Promise<AdResult> showRewardAd(const std::string& placementName) override;
    std::string getName() const override { return "AdvertisingServiceDummyProvider"; }
    void setThirdPartyAdvertisingPolicy(bool) override {}

    void setReturn(AdResult::ResultCode code) { resultCode = code; }
    bool setAdsAvailable(bool isAvailable);  // gives what it was
    void makeCallbacks();                    // from now on they come and go, every 20 s
    void stopCallbacks() { toggling.kill(); }

private:
    bool adsAvailable = true;
    AdResult::ResultCode resultCode = AdResult::ResultCode::USER_SEEN;
    std::string running;  // placement
    Tween toggling;
};

}
