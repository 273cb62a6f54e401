#pragma once
#include "core/events/EventHub.h"
#include "features/progression/AchievementUserData.h"

namespace Game {

// The player's missions have changed. Each group is linked to its configuration, which says what there is to do. A new
// subscriber gets the latest ones.
struct UserAchievementDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<const AchievementUserData> achievement;
    std::shared_ptr<const AchievementData> achievementData;  // none before the server's first push
};

// The commands for missions. When a promise resolves, the event with the new state has already been queued.
class AchievementServiceApi {
public:
    virtual ~AchievementServiceApi() = default;
    // Only call it for a task with `hasRewardsToClaim`: otherwise the answer is empty.
    virtual Promise<AchievementReward> claimAchievementItemReward(const std::string& achievementId, int itemIndex) = 0;
    // At another price than the expected one, nothing is skipped and nothing paid.
    virtual Promise<> skipAchievementItemReward(const std::string& achievementId, int itemIndex,
                                                const CurrencyPrice& expectedPrice) = 0;
};
std::shared_ptr<AchievementServiceApi> makeAchievementService();

}
