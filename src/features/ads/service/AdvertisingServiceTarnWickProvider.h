#pragma once
#include "features/ads/film/Placement.h"
#include "features/ads/service/AdvertisingService.h"

namespace Game {

// Shows films through the publisher's library. A part of the world, which outlives a soft restart.
class AdvertisingServiceTarnWickProvider final : public AdvertisingServiceProviderApi,
                                                 private Kx::Ads::IRewardedVideosListener {
public:
    static AdvertisingServiceTarnWickProvider& instance();
    AdvertisingServiceTarnWickProvider();
    ~AdvertisingServiceTarnWickProvider() override;
    AdvertisingServiceTarnWickProvider& postCreationInitialize();  // at each start of the game

    Promise<bool> isRewardAdAvailable(const std::string& placementName) override;
    Promise<AdResult> showRewardAd(const std::string& placementName) override;
    std::string getName() const override { return "AdvertisingServiceTarnWickProvider"; }
    void setThirdPartyAdvertisingPolicy(bool consent) override;
    void onHandleUserLoginEvent(const UserLoginEvent& event) override;
    void release() override;

private:
    struct VideoRewardedItem {
        std::string currency;
        int amount = 0;
    };
    using Placement = Kx::Ads::Placement;

    void OnRewardedVideoLoaded(Placement&, const std::string&, bool success) override;
    void OnRewardedVideoShown(Placement&, const std::string&, bool success) override;
    void OnRewardedVideoDismissed(Placement&, const std::string&) override;
    void OnRewardedVideoRewarded(Placement&, const std::string&, const std::string& currency, int amount) override;
    void OnRewardedVideoImpressionRegistered(Placement&, const std::string& network,
                                             const Kx::Ads::ImpressionData& data) override;

    void showLoaded(bool isLoaded);
    void fail(const std::string& why);  // everything is as before
    void handleClosed();
    void resolveRewardedAd();
    void muteSounds(bool isMuted);

    std::shared_ptr<User> user;
    std::unique_ptr<Placement> placement;  // of the last film, until the next one begins: its reward may come late
    std::string placementName;             // of the running one
    std::optional<Promise<AdResult>> showAdPromise;
    std::optional<Promise<bool>> placementLoadPromise;
    std::optional<VideoRewardedItem> adRewarded;
    bool isSoundMuted = false;
};

}
