#include "features/progression/service/FtueService.h"

#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "models/GameDataServiceApi.h"

namespace Game {

static constexpr const char* tutorialCourse = "whisper";
static constexpr int tutorialHoleNumber = 3;

FtueService::FtueService() : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {}

bool FtueService::hasStage(const std::string& stage) const {
    const auto user = users.getUser();
    return user && user->ftueStages.contains(stage);
}

Promise<UpdateStageCommand::Result> FtueService::send(const std::string& stage) {
    return connection.runCommand<UpdateStageCommand>({stage}).then(
        this, [stage](const UpdateStageCommand::Result& result) {
            AnalyticsUtils::post("ftue-stage", {{"WHAT", stage}});
            return result;
        });
}

Promise<bool> FtueService::updateStage(const std::string& stage) {
    return send(stage).then(this, [](const UpdateStageCommand::Result& result) { return result.response != nullptr; });
}

Promise<std::optional<RewardedItem>> FtueService::updateStageAndGetGrant(const std::string& stage) {
    return send(stage).then(this, [stage](const UpdateStageCommand::Result& result) {
        if (!result.response) throw std::runtime_error("The server has not recorded the stage " + stage);
        return result.response->rewardedItem;
    });
}

CourseHoleInfo FtueService::getTutorialCourseInfo() {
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

}
