#pragma once
#include "engine/async/Promise.h"
#include "models/CourseConfig.h"
#include "models/Rewards.h"

namespace Game {

// The milestones of a new player's first games ("first-time user experience"). The server keeps them.
class FtueServiceApi {
public:
    static constexpr const char* TUTORIAL_STAGE_COMPLETE = "tutorialComplete";
    static constexpr const char* H2H_STAGE_COMPLETE = "h2hComplete";  // set by the server, and by testers
    static constexpr const char* FB_INCENTIVE_GRANT = "fbIncentiveGrant";
    static constexpr const char* fbIncentiveRewardId = "fbConnectIncentive";
    static constexpr const char* h2hFtueRewardId = "reward.mysterybox.tier-1.bronze";

    virtual ~FtueServiceApi() = default;
    virtual bool hasStage(const std::string& stage) const = 0;
    // Both resolve once the player's document has the stage, or with false or nothing if the server did not accept it.
    virtual Promise<bool> updateStage(const std::string& stage) = 0;
    virtual Promise<std::optional<RewardedItem>> updateStageAndGetGrant(const std::string& stage) = 0;
    // The hole of the tutorial. Throws std::out_of_range if the game data does not have its course.
    virtual CourseHoleInfo getTutorialCourseInfo() = 0;
};
std::shared_ptr<FtueServiceApi> makeFtueService();

}
