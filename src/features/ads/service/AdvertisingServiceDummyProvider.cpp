#include "features/ads/service/AdvertisingServiceDummyProvider.h"

namespace Game {

static constexpr Seconds pretendedFilm{3}, eachState{20};

Promise<AdResult> AdvertisingServiceDummyProvider::showRewardAd(const std::string& placementName) {
    auto refused = [](const char* why) {
        return Promise<AdResult>::rejected(std::runtime_error(std::string("AdvertisingServiceDummyProvider: ") + why));
    };
    if (!adsAvailable) return refused("showRewardAd - Ads arent available yet, you cant call this!");
    if (!running.empty()) return refused("Trying to start a new video before previous one is done");
    running = placementName;
    Promise<AdResult> result("a film that nobody sees");
    callLater(this, pretendedFilm, [this, result] {
        result.resolve(AdResult{std::exchange(running, {}), resultCode});
    }).onRealTime();
    return result;
}

bool AdvertisingServiceDummyProvider::setAdsAvailable(bool isAvailable) {
    const bool before = std::exchange(adsAvailable, isAvailable);
    statusChanged();
    return before;
}

void AdvertisingServiceDummyProvider::makeCallbacks() {
    if (toggling.isActive()) return;
    toggling = callLater(this, eachState, [this] {
        setAdsAvailable(!adsAvailable);
        toggling = {};
        makeCallbacks();
    });
    toggling.onRealTime();
}

}
