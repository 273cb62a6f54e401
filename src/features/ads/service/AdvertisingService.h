#pragma once
#include "core/services/ServiceLocator.h"
#include "features/ads/service/AdvertisingServiceProvider.h"

namespace Game {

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
