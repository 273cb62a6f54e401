#pragma once
#include "engine/tween/Tween.h"
#include "features/ads/service/AdvertisingServiceProvider.h"

namespace Game {

class WebServer;

// For testers: no film at all, and the end that they want. A part of the world. It stands before the real films, and
// lets them play until somebody wants it in their place.
class AdvertisingServiceDummyProvider final : public AdvertisingServiceProviderApi {
public:
    static constexpr const char* localUrl = "http://127.0.0.1:5668/";  // of its page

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
    bool setAdsAvailable(bool isAvailable);  // gives what it was
    void makeCallbacks();                    // from now on they come and go, every 20 s
    void stopCallbacks() { toggling.kill(); }
    bool isToggling() const { return toggling.isActive(); }

    // Four buttons in a browser, each of which ends the film that runs, or the next one. Throws std::runtime_error when
    // the address is taken.
    void openPage(const std::string& address = localUrl);
    int pagePort() const;  // 0: it is not open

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
