#include "features/matches/MatchAnalytics.h"

#include "physics/ball/Ball.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/ui/GolfTextUtil.h"

namespace Game::MatchAnalytics {

Json::Object joined(Json::Object one, const Json::Object& other) {
    for (auto& [key, value] : other) one[key] = value;
    return one;
}

Json::Object hole() {
    const auto& settings = *GolfGameSettings::instance();
    return {{"COURSE", settings.currentCourseAssetName}, {"HOLE", settings.currentHoleNumber},
            {"PAR", settings.currentHolePar},            {"TEE", settings.startingTee},
            {"PIN", settings.startingPin}};
}

Json::Object startOfHole(const MatchSession& match, const std::string& mode, const Wind& wind) {
    return joined(hole(), {{"MODE", mode}, {"MATCH_ID", match.matchInfo->id}, {"WIND_SPEED", wind.speed}});
}

std::string lieOf(const Ball& ball, int strokes, bool isTieBreaker) {
    const HoleResult result = GolfGameModeBaseDriver::determineHoleResult(strokes);
    std::string lie = ball.shotResultsData->isBallInCup
                          ? GolfTextUtil::getHoleResultLocalizationString(result)
                          : GolfTextUtil::getLieLocalizationString(ball, result, strokes - 1, isTieBreaker);
    for (std::string_view part : {"message.", "hole.result."})
        for (std::size_t at; (at = lie.find(part)) != std::string::npos;) lie.erase(at, part.size());
    return lie;
}

}
