/*
 * Puts into words where a shot ended, and sends a "shot" report to the analytics service.
 * `sendAnalyticsEndOfShotData` takes the general entries from `shotParameters`, lets
 * `addLaunchedShot` add the flight if the ball was launched, and lays the caller's own entries
 * over both. Two memories link a shot with the next: `lieStart` holds where the coming shot
 * begins, `lastBallId` the ball of the last report.
 */
#include "play/modes/ShotAnalytics.h"

#include "analytics/FPSManager.h"
#include "core/AnalyticsServiceApi.h"
#include "core/CrashManager.h"
#include "engine/describe/Enumeration.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "models/User.h"
#include "physics/ground/TerrainUtils.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/states/BallFlightState.h"

namespace Game {

// The first match wins, so a result outranks the ground: a ball out of bounds that lies in the
// rough is "out-of-bounds". "on-tee" needs a tee shot that has no results yet, on ground that none
// of the lines before it names.
std::string ShotLies::getSimpleLieText(const Ball& ball) {
    const ShotResultsDataModel* results = ball.shotResultsData.get();
    if (results && results->isBallInCup) return "sunk";
    if (results && results->isOutOfBound) return "out-of-bounds";
    if (results && results->isInHazard()) return "hazard";
    const TerrainType terrain = ball.currentTerrainUnderBall();
    if (TerrainUtils::isRough(terrain)) return "rough";
    if (TerrainUtils::isSand(terrain)) return "sand";
    if (TerrainUtils::isGreen(terrain)) return "green";
    if (terrain == TerrainType::Fairway) return "fairway";
    if (terrain == TerrainType::Fringe) return "fringe";
    if (!results && ball.shotSetupData && ball.shotSetupData->IsTeeShot) return "on-tee";
    return "unknown";
}

// Reports have always left out these letters, even inside words: "fringe" is reported as "frge".
std::string ShotLies::asStart(std::string lie) {
    // Each search starts again at the front, so letters that close up after an erasure are found
    // too. "on-tee" loses "on", then "-", and becomes "tee"; "out-of-bounds" becomes
    // "outofbounds".
    for (std::string_view left : {"on", "in", "reg", "-"})
        for (auto at = lie.find(left); at != lie.npos; at = lie.find(left)) lie.erase(at, left.size());
    return lie;
}

// The ball must have its results by now. The old start is handed out while the next is stored: a
// drive to the fairway gives "tee" and "fairway", the shot from there into the cup "fairway" and
// "in-cup", and then `lieStart` is "tee" again for another hole.
Json::Object ShotLies::endShot(const Ball& ball) {
    const bool isHoled = ball.shotResultsData->isBallInCup;
    const std::string lie = isHoled ? "in-cup" : getSimpleLieText(ball);
    Json::Object lies{{"LIE_START", std::exchange(lieStart, isHoled ? "tee" : asStart(lie))}, {"LIE_END", lie}};
    if (isHoled) lies["HOLE_SCORE"] = lie;
    return lies;
}

static Json placeAsJson(const Vec3& place) { return Json::list({place.x, place.y, place.z}); }

void GolfGameModeBaseDriver::sendAnalyticsEndOfShotData(const std::string& matchId,
                                                        const Json::Object& additionalParams, bool isLuckyShot) {
    // Whatever is thrown in here is logged and goes no further, so play continues without this
    // report.
    try {
        auto* analytics = AnalyticsUtils::getAnalyticsService();
        if (!analytics || !golfer || !golfer->ball) return;
        Json::Object parameters = shotParameters(matchId, isLuckyShot);
        if (golfer->ball->wasBallLaunched()) addLaunchedShot(parameters);
        // These come last, so that an entry of the caller replaces one of the same name.
        for (auto& [key, value] : additionalParams) parameters[key] = value;
        analytics->postGeneralEventWithDefaultUser("shot", parameters);
        // Set after the post, because `shotParameters` reads it as the ball of the report before.
        lastBallId = golfer->ball->ballId;
    } catch (...) {
        CrashManager::logNonFatalHandledException(Failure::current());
    }
}

Json::Object GolfGameModeBaseDriver::shotParameters(const std::string& matchId, bool isLuckyShot) {
    const auto& settings = *GolfGameSettings::instance();
    const Ball& ball = *golfer->ball;
    const InventoryClub* club = golfer->selectedClub ? golfer->selectedClub->inventoryClub.get() : nullptr;
    // Without a selected club the shot counts as a putt, here and in `addLaunchedShot`.
    const ClubType clubType = golfer->selectedClub ? golfer->selectedClub->clubType : ClubType::Putter;
    const auto* memory = SystemMetricsManager::instance();
    auto* frameCounter = FPSManager::instance();
    // Reading also asks the counter to reset, so build the parameters once for a report.
    const auto frames = frameCounter ? frameCounter->getFPSData(FPSManager::WhenDone::resets) : FPSManager::FPSData();
    const auto owned = gear().ownedBall(ball.ballId);

    Json::Object p;
    p["MATCH_ID"] = matchId;
    p["BALL_PLAYED"] = ball.ballId;
    p["CLUB_TYPE"] = std::string(enumText(clubType));
    p["CLUB_ID"] = club ? club->clubId : "";
    p["CLUB_LEVEL"] = club ? club->level : 0;
    p["CLUB_UPGRADE_POINTS"] = club ? club->upgradePoints : 0;
    p["CURRENT_MEM"] = memory ? memory->currentMemoryUsed : 0;
    p["HIGH_MEM"] = memory ? memory->memoryHighWaterMark : 0;
    p["TOOK_SHOT"] = ball.wasBallLaunched();
    p["COURSE"] = settings.currentCourseAssetName;
    p["TEE"] = settings.startingTee;
    p["PIN"] = settings.startingPin;
    p["BALL_DISPLAY_NAME"] = owned && owned->config ? owned->config->getName() : "";
    p["BALL_COUNT"] = owned ? owned->quantity : 0;
    p["PRESHOT_FPS_AVG"] = frames.averageFPS;
    p["PRESHOT_AVG_FRAMETIME_MS"] = frames.averageFrameTimeMilliseconds;
    p["PRESHOT_MAX_FRAMETIME_MS"] = frames.longestFrameMilliseconds;
    p["PRESHOT_NUM_HITCHES"] = frames.numHitches;
    p["HITCH_THRESHOLD"] = FPSManager::FPSData::hitchThresholdMilliseconds;
    if (!isLuckyShot) p["MODE"] = getFriendlyName();
    // The first report has no ball before it and lacks both entries. After a report with ball A,
    // one with ball B has START_BALL A and WAS_BALL_CHANGED true.
    if (!lastBallId.empty()) {
        p["START_BALL"] = lastBallId;
        p["WAS_BALL_CHANGED"] = lastBallId != ball.ballId;
    }
    return p;
}

// Needs the shot setup of both golfer and ball, and `ballFlightState` unless the shot is a putt.
void GolfGameModeBaseDriver::addLaunchedShot(Json::Object& p) {
    const Ball& ball = *golfer->ball;
    const auto& player = golfer->shotSetupData->playerParameters;
    const auto& spin = golfer->shotSetupData->spinnaBounceParameters;
    p["ACCURACY"] = player.pushPull;
    p["POWER"] = player.power;
    const bool isPutt = !golfer->selectedClub || golfer->selectedClub->clubType == ClubType::Putter;
    p["SHOT_QUALITY"] = isPutt ? "PUTTING" : std::string(enumText(ballFlightState->shotQuality()));
    // The recorded flight comes first. Without one the ball itself must have results, and
    // FIRST_BOUNCE is left out.
    const ShotReplayDataModel* flight = ball.shotRecorder ? ball.shotRecorder->replay.get() : nullptr;
    const ShotResultsDataModel& results = flight ? flight->results : *ball.shotResultsData;
    p["START_POSITION"] = placeAsJson(results.startPosition);
    p["AIM_POSITION"] = placeAsJson(ball.shotSetupData->aimPosition);
    Json::List pins;
    // Empty places are reported one by one but stay out of the list: with pins "a", "" and "c",
    // PIN_2 is "" and SPECIAL_PINS holds "a" and "c".
    for (int i = 0; i < 3; ++i) {
        p["PIN_" + std::to_string(i + 1)] = getPin(i);
        if (!getPin(i).empty()) pins.emplace_back(getPin(i));
    }
    if (user) p["MASTERY_PIN"] = enumText(user->courseMastery->masteryPinTier);
    p["STOP_POSITION"] = placeAsJson(results.stopPosition);
    p["SHOT_DISTANCE"] = results.totalDistance;
    p["SHOT_DURATION"] = results.totalTime;
    p["SIDE_SPIN"] = spin.sideAngle;
    p["FORWARD_SPIN"] = spin.forwardAngle;
    if (!pins.empty()) p["SPECIAL_PINS"] = std::move(pins);
    if (auto first = flight ? flight->getFirstCollision() : nullptr) p["FIRST_BOUNCE"] = placeAsJson(first->position);
}

}
