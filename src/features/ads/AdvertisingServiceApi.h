#pragma once
#include <functional>

#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

// How a film has ended that the player was shown for a reward.
struct AdResult {
    enum class ResultCode { USER_SEEN, USER_CANCELLED, USER_CLICKED_THROUGH, AD_ERROR };  // the first one earns it
    std::string placementName;
    ResultCode resultCode{};
};

// Films that players may watch for a reward. A placement is the name of the place where they are offered.
class AdvertisingServiceApi {
public:
    virtual ~AdvertisingServiceApi() = default;
    virtual Promise<AdResult> showRewardAd(const std::string& placement) = 0;
    virtual Promise<bool> isRewardAdReady(const std::string& placement) = 0;
    virtual bool validate() = 0;  // films can be shown at all
    // Whenever that may have changed; ends with the owner.
    virtual void registerCallback(Object* owner, std::function<void()> callback) = 0;
};

}
