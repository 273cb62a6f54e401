#include "features/replay/ReplayShotData.h"

#include "core/time/TimeUtil.h"
#include "engine/describe/Fields.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayServiceApi.h"
#include "models/ReplayAction.h"
#include "play/ui/PreShotMessage.h"

namespace Game {

static const bool isRegistered = [] {
    registerByUse<ReplayGameModeData, H2HReplayGameModeData>();
    registerByUse<ReplayGameModeData, TournamentReplayGameModeData>();
    registerByUse<ReplayGameModeData, BattleReplayGameModeData>();
    return true;
}();

void H2HReplayGameModeData::describe(Fields<H2HReplayGameModeData>& f) {
    ReplayGameModeData::describe(f);
    f("tourName", &H2HReplayGameModeData::tourName);
}
void TournamentReplayGameModeData::describe(Fields<TournamentReplayGameModeData>& f) {
    ReplayGameModeData::describe(f);
    f("tournamentName", &TournamentReplayGameModeData::tournamentName);
    f("logoImageUrl", &TournamentReplayGameModeData::logoImageUrl);
    f("divisionType", &TournamentReplayGameModeData::divisionType);
}
void BattleReplayGameModeData::describe(Fields<BattleReplayGameModeData>& f) {
    ReplayGameModeData::describe(f);
    f("battleId", &BattleReplayGameModeData::battleId);
    f("battleDisplayName", &BattleReplayGameModeData::battleDisplayName);
    f("divisionType", &BattleReplayGameModeData::divisionType);
}

ReplayShotData::ReplayShotData(std::string userId, int shotIndex, int serviceVersion)
    : userId(std::move(userId)), createdTime(TimeUtil::now()), serviceVersion(serviceVersion), shotIndex(shotIndex) {}

void ReplayShotData::describe(Fields<ReplayShotData>& f) {
    using R = ReplayShotData;
    f("replayId", &R::replayId), f("userId", &R::userId), f("createdTime", &R::createdTime);
    f("gameModeData", &R::gameModeData), f("courseConfig", &R::courseConfig), f("deviceData", &R::deviceData);
    f("serviceVersion", &R::serviceVersion), f("shotIndex", &R::shotIndex);
    f("shotSetupData", &R::shotSetupData), f("shotReplayData", &R::shotReplayData), f("inventory", &R::inventory);
    f("maxTrophyCount", &R::maxTrophyCount), f("maxDivisionReached", &R::maxDivisionReached);
    f("shotTakenTime", &R::shotTakenTime), f("startingBallId", &R::startingBallId);
    f("startingPinIds", &R::startingPinIds), f("eventHoleIndex", &R::eventHoleIndex);
    f("holeAttempt", &R::holeAttempt), f("defaultShotName", &R::defaultShotName);
    f("hasBannerAds", &R::hasBannerAds), f("userActions", &R::userActions);
}

ShotOfRound ReplayShotData::place() const { return {eventHoleIndex, holeAttempt, shotIndex}; }

// Whether players can hit a ball so, and others can wait for it. With the strongest club, ball and pins it goes up to 1,610 feet, roll and tailwind
// included, leaves the club with up to 508 feet a second, and makes 158 of them until it rests. Of 3,000 recorded shots
// none goes farther than 947 feet, or faster than 125 until it rests.
static bool isWithinReach(const ShotReplayDataModel& flight) {
    constexpr float farthest = 1700, fastest = 550, fastestToRest = 200;  // feet, and feet a second
    // Feet. What a ball touches is noted with the time at which the simulation's step began: at the fastest it is 11 feet
    // farther by then.
    constexpr float atOnce = 12;
    const Vec3 from = flight.getFirstSnapshot()->position;
    const auto isReached = [&](const SnapshotData& moment, float speed) {
        const float way = glm::distance(Vec2(from.x, from.z), Vec2(moment.position.x, moment.position.z));
        return way <= farthest && way <= speed * moment.time + atOnce;
    };
    const auto isInTime = [](const SnapshotData& moment) { return moment.time <= ReplayShotData::longestFlight; };
    const auto touched = flight.getLastCollision();
    const bool isInWater = touched && touched->material == "Water";  // which stops a ball at once
    return isReached(flight.lastSnapshot(), isInWater ? fastest : fastestToRest) &&
           std::ranges::all_of(flight.getSnapshots(),
                               [&](auto& moment) { return isInTime(*moment) && isReached(*moment, fastest); });
}

bool ReplayShotData::isWhole() const {
    // Feet between the end of the flight and the place where the ball is said to lie. A holed ball lies in the cup, and
    // counts as lying at its middle. A fast ball that water has stopped counts as lying where it was one step of the
    // simulation before.
    constexpr float inCup = 1, inWater = 8;
    if (!shotSetupData || !shotSetupData->shot || !shotReplayData) return false;
    const auto end = shotReplayData->getLastSnapshot();
    const Vec3& place = shotReplayData->results.stopPosition;
    const float reach = shotReplayData->results.isNonPlayable() ? inWater : inCup;
    return end && end->type == SnapshotType::End &&
           glm::distance(Vec2(end->position.x, end->position.z), Vec2(place.x, place.z)) <= reach &&
           isWithinReach(*shotReplayData);
}

bool ReplayShotData::isDataValid() const {
    return !userId.empty() && shotIndex >= 0 && shotReplayData && shotSetupData && !startingBallId.empty() &&
           shotTakenTime >= 0 && holds<ShotStartedEvent>(userActions) && holds<ShotCompleteEvent>(userActions) &&
           holds<TookShotEvent>(userActions) && holds<PreShotMessageEvent>(userActions);
}

}
