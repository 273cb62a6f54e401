/*
 * Declares the service for tutorial stages together with the command that reports a stage and the
 * data that answers it. Both update methods share send and differ in what they make of the
 * response.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "features/progression/FtueServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

struct UpdateStageResponseData {
    // Empty if the stage brings no reward.
    std::optional<RewardedItem> rewardedItem;
    std::string stage;
    static void describe(auto& f) {
        f("rewardedItem", &UpdateStageResponseData::rewardedItem);
        f("stage", &UpdateStageResponseData::stage);
    }
};
struct UpdateStageCommand : ClientCommand {
    struct Params {
        std::string stage;
        static void describe(auto& f) { f("stage", &Params::stage); }
    };
    struct Result {
        // Null if the server has not recorded the stage, so it must be tested before the reward is
        // read.
        std::shared_ptr<UpdateStageResponseData> response;
        static void describe(auto& f) { f("response", &Result::response); }
    };
};

// The stages themselves are in the player's document, which the server's answers keep up to date.
class FtueService final : public Object, public FtueServiceApi {
public:
    FtueService();
    bool hasStage(const std::string& stage) const override;
    Promise<bool> updateStage(const std::string& stage) override;
    Promise<std::optional<RewardedItem>> updateStageAndGetGrant(const std::string& stage) override;
    CourseHoleInfo getTutorialCourseInfo() override;

private:
    Promise<UpdateStageCommand::Result> send(const std::string& stage);
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    // Empty until the hole has first been found, then reused for later requests.
    std::optional<CourseHoleInfo> tutorialHole;
};

}
