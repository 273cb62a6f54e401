/*
 * Declares the service that claims rewards for seen films, together with the command it sends. The
 * describe functions pair each field with its name in the message, so a new field needs an entry
 * there as well. Placements become known only through the global game data, which the service
 * hears as an event.
 */
#pragma once
#include "core/events/EventHub.h"
#include "features/ads/AdvertisingServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

struct ClaimWatchAndEarnRewardCommand : ClientCommand {
    struct Params {
        std::string placement;
        Instant userStartedAdTime{};
        static void describe(auto& f) {
            f("placement", &Params::placement), f("userStartedAdTime", &Params::userStartedAdTime);
        }
    };
    struct ClaimWatchAndEarnRewardResponseData {
        RewardedItem rewardedItem;
        std::string placement;
        static void describe(auto& f) {
            f("rewardedItem", &ClaimWatchAndEarnRewardResponseData::rewardedItem);
            f("placement", &ClaimWatchAndEarnRewardResponseData::placement);
        }
    };
    struct Result {
        // None when this player has seen no film that is still to be paid. The game goes on all the same.
        std::optional<ClaimWatchAndEarnRewardResponseData> response;
        static void describe(auto& f) { f("response", &Result::response); }
    };
};

class WatchAndEarnService final : public Object, public WatchAndEarnServiceApi {
public:
    static constexpr std::int64_t usualCooldown = 28800;  // seconds

    WatchAndEarnService();
    Promise<RewardedItem> claimWatchAndEarnReward(const std::string& placement, Instant userStartedAdTime) override;
    // False for every placement until the first global game data has arrived.
    // getTimeoutForPlacement answers even for unsupported ones, so its result does not show that a
    // placement exists.
    bool isPlacementSupported(const std::string& placement) const override {
        return placementCooldowns.contains(placement);
    }
    std::int64_t getTimeoutForPlacement(const std::string& placement) const;  // seconds

private:
    // Cooldown in seconds by placement name.
    std::map<std::string, std::int64_t> placementCooldowns;
    // Not owned: the connection service has to outlive this one.
    ConnectionServiceApi& connection;
    Published<WatchAndEarnDataUpdatedEvent> changed{[](auto& tell) { tell({}); }};
};

}
