/*
 * Answers which tutorial stages a player has reached, reports new ones to the server and supplies
 * the tutorial's hole. Reading goes to the user's document alone, while both ways of updating pass
 * through send, so the analytics event is posted before either of them examines the answer. The
 * hole is looked up in the cached game data once and then kept.
 */
#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/progression/FtueServiceApi.h"
#include "features/progression/service/MissionCommands.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

namespace {

constexpr const char* tutorialCourse = "whisper";
constexpr int tutorialHoleNumber = 3;

// The stages themselves are in the player's document, which the server's answers keep up to date.
class FtueService final : public Object, public FtueServiceApi {
public:
    FtueService() : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {}

    // Without a user the answer is false, the same as for a stage not yet reached.
    bool hasStage(const std::string& stage) const override {
        const auto user = users.getUser();
        return user && user->ftueStages.contains(stage);
    }

    // A missing response gives false here, whereas updateStageAndGetGrant treats it as an error.
    Promise<bool> updateStage(const std::string& stage) override {
        return send(stage).then(this,
                                [](const UpdateStageCommand::Result& result) { return result.response != nullptr; });
    }

    Promise<std::optional<RewardedItem>> updateStageAndGetGrant(const std::string& stage) override {
        return send(stage).then(this, [stage](const UpdateStageCommand::Result& result) {
            // An empty reward means that the stage was recorded but brought nothing, so a stage
            // that was not recorded has to be told apart by an exception.
            if (!result.response) throw std::runtime_error("The server has not recorded the stage " + stage);
            return result.response->rewardedItem;
        });
    }

    CourseHoleInfo getTutorialCourseInfo() override {
        // Only a successful lookup is kept. If the game data, the course or the hole is missing,
        // the call throws and the next one looks again.
        if (!tutorialHole) {
            const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
            const auto* course = gameData ? gameData->courseConfig.get(tutorialCourse) : nullptr;
            const auto* hole = course ? (*course)->getHoleInfo(tutorialHoleNumber) : nullptr;
            if (!hole) throw std::out_of_range("The tutorial's hole is not in the game data");
            tutorialHole = CourseHoleInfo{.courseId = tutorialCourse,
                                          .hole = tutorialHoleNumber,
                                          .tee = TeeType::Front,
                                          .pin = PinType::pin1,
                                          .par = hole->par,
                                          .asset = (*course)->asset};
        }
        return *tutorialHole;
    }

private:
    Promise<UpdateStageCommand::Result> send(const std::string& stage) {
        // The stage is captured by value because the answer comes later, when the caller's string
        // may be gone.
        return connection.runCommand<UpdateStageCommand>({stage}).then(
            this, [stage](const UpdateStageCommand::Result& result) {
                AnalyticsUtils::post("ftue-stage", {{"WHAT", stage}});
                return result;
            });
    }

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    std::optional<CourseHoleInfo> tutorialHole;
};

}

std::shared_ptr<FtueServiceApi> makeFtueService() { return std::make_shared<FtueService>(); }

}
