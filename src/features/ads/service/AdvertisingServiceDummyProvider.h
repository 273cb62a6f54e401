#pragma once
#include "engine/tween/Tween.h"
#include "features/ads/service/AdvertisingService.h"

namespace Game {

class WebServer;

// For testers: pretends to show films, which end as the testers want. A part of the world. It is asked before the real
// films, and lets them play until a tester wants it in their place.
class AdvertisingServiceDummyProvider final : public AdvertisingServiceProviderApi {
public:
    static constexpr const char* localUrl = "http://127.0.0.1:5668/";  // of its page, if no other game has it

    AdvertisingServiceDummyProvider();
    ~AdvertisingServiceDummyProvider() override;

    Promise<bool> isRewardAdAvailable(const std::string&) override { return Promise<bool>::resolved(adsAvailable); }
    Promise<bool> isViewAdAvailable(const std::string&) override { return Promise<bool>::resolved(adsAvailable); }
    Promise<AdResult> showRewardAd(const std::string& placementName) override;
    std::string getName() const override { return "AdvertisingServiceDummyProvider"; }
    bool supportsRewardAds() const override { return isUsed; }
    void setThirdPartyAdvertisingPolicy(bool) override {}
    void release() override;

    void setUsed(bool isInPlaceOfFilms);
    void setReturn(AdResult::ResultCode code) { resultCode = code; }
    bool setAdsAvailable(bool isAvailable);  // returns the former value
    void makeCallbacks();                    // from now on films come and go, every 20 s
    void stopCallbacks() { toggling.kill(); }
    bool isToggling() const { return toggling.isActive(); }

    // Serves a page with four buttons to a browser, and returns its address. Each button ends the film that runs, or the
    // next one.
    std::string openPage();

private:
    struct Choice;  // made on the page, which has a thread of its own
    void end(AdResult::ResultCode code);
    void followPage();

    bool isUsed = false, adsAvailable = true;
    AdResult::ResultCode resultCode = AdResult::ResultCode::USER_SEEN;
    std::string placementName;  // of the film that runs
    std::optional<Promise<AdResult>> currentResult;
    std::shared_ptr<Choice> choice;
    std::unique_ptr<WebServer> webServer;
    Tween toggling, film, looking;
};

}
