/*
 * Declares the service that holds the latest mission configurations and links the player's state
 * to them. take receives the configurations, show publishes a state once applyReferences has
 * linked it, and a state that comes too early is kept aside.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/progression/AchievementServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class AchievementService final : public Object, public AchievementServiceApi {
public:
    AchievementService();
    Promise<AchievementReward> claimAchievementItemReward(const std::string& achievementId, int itemIndex) override;
    Promise<> skipAchievementItemReward(const std::string& achievementId, int itemIndex) override;

private:
    using State = std::shared_ptr<AchievementUserData>;
    // Changes the state it is given by setting its links, hence the reference that is not const.
    bool applyReferences(AchievementUserData& state) const;
    bool show(const State& state);
    void take(const AchievementData& pushed);

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    // None before the first push.
    std::shared_ptr<const AchievementData> lastAchievementData;
    State queuedAchievements;  // waits until its groups have been pushed
    UserAchievementDataUpdatedEvent lastEvent;
    // Without a user or a state there is nothing to tell.
    Published<UserAchievementDataUpdatedEvent> updated{[this](auto& tell) {
        if (users.getUser() && lastEvent.achievement) tell(lastEvent);
    }};
};

}
