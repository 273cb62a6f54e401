#pragma once
#include "core/events/EventHub.h"
#include "features/progression/AchievementUserData.h"

namespace Game {

// The player's missions have changed, and each group is linked to what there is to do. A new subscriber hears the latest
// ones.
struct UserAchievementDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<const AchievementUserData> achievement;
    std::shared_ptr<const AchievementData> achievementData;  // none before the server's first push
};

// The commands of missions. When a promise resolves, the event that follows from it is on its way already.
class AchievementServiceApi {
public:
    virtual ~AchievementServiceApi() = default;
    // Only for a task with `hasRewardsToClaim`: else nothing is in the answer.
    virtual Promise<AchievementReward> claimAchievementItemReward(const std::string& achievementId, int itemIndex) = 0;
    virtual Promise<> skipAchievementItemReward(const std::string& achievementId, int itemIndex) = 0;
};

}
