/*
 * Gathers values for analytics from the hole's settings, the match's event log and the ball. The
 * Json objects are built up by joining: startOfHole extends what hole gives, and postWithDivision
 * adds one more value before it posts.
 */
#include "features/matches/MatchAnalytics.h"

#include "account/UserServiceApi.h"
#include "analytics/FPSManager.h"
#include "core/AnalyticsServiceApi.h"
#include "physics/ball/Ball.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/ui/GolfTextUtil.h"

namespace Game::MatchAnalytics {

Json::Object joined(Json::Object one, const Json::Object& other) {
    for (auto& [key, value] : other) one[key] = value;
    return one;
}

std::string withCapital(std::string name) {
    // toupper is undefined for negative values, which a plain char can have, hence the cast.
    if (!name.empty()) name[0] = char(std::toupper(static_cast<unsigned char>(name[0])));
    return name;
}

Json::Object hole() {
    // The settings have to exist by now, as there is no check for null.
    const auto& settings = *GolfGameSettings::instance();
    return {{"COURSE", settings.currentCourseAssetName},
            {"HOLE", settings.currentHoleNumber},
            {"PAR", settings.currentHolePar},
            {"TEE", settings.startingTee},
            {"PIN", settings.startingPin}};
}

Json::Object startOfHole(const MatchSession& match, const std::string& mode, const Wind& wind) {
    // From here on, the peak of memory use is measured anew for this hole.
    if (auto* memory = SystemMetricsManager::instance()) memory->resetHighWaterMemoryMetrics();
    return joined(hole(), {{"MODE", mode}, {"MATCH_ID", match.matchInfo->id}, {"WIND_SPEED", wind.speed}});
}

double durationOf(const MatchSession& match, int holeIndex) {
    std::optional<Instant> started, complete;
    // Later events replace earlier ones, so the last start and the last completion of this hole
    // count. With a start at second 10 and a completion at second 130, the result is 120.
    for (auto& event : match.log.events()) {
        const auto* hole = dynamic_cast<const HoleEvent*>(event.get());
        if (!hole || hole->holeIndex != holeIndex) continue;
        if (dynamic_cast<const HoleStartedEvent*>(hole)) started = hole->timestamp;
        if (dynamic_cast<const HoleCompleteEvent*>(hole)) complete = hole->timestamp;
    }
    return started && complete ? toSeconds(*complete - *started) : -1;
}

void postWithDivision(const std::string& name, Json::Object told, const std::string& opponentId) {
    // The lambda owns the values, because the answer with the division may come after this
    // function has returned. It is mutable as it writes the division into them.
    auto post = [name, told = std::move(told)](int division) mutable {
        told["OPPONENT_DIVISION"] = division;
        AnalyticsUtils::post(name, told);
    };
    if (opponentId.empty()) return post(-1);
    getService<UserServiceApi>()
        .getUserSummary(opponentId)
        .then(detached([post](const UserSummary& summary) mutable { post(summary.division); }))
        .ifPossible();
}

std::string lieOf(const Ball& ball, int strokes, bool isTieBreaker) {
    const HoleResult result = GolfGameModeBaseDriver::determineHoleResult(strokes);
    // A ball in the cup is named by its result, any other by where it lies. The index of the shot
    // counts from 0, so the third stroke is passed as 2.
    std::string lie = ball.shotResultsData->isBallInCup
                          ? GolfTextUtil::getHoleResultLocalizationString(result)
                          : GolfTextUtil::getLieLocalizationString(ball, result, strokes - 1, isTieBreaker);
    // Leaves the bare end of a localization key: "message.hole.result.par" would become "par".
    for (std::string_view part : {"message.", "hole.result."})
        while (lie.find(part) != std::string::npos) lie.erase(lie.find(part), part.size());
    return lie;
}

}
