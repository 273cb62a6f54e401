/*
 * Fills a golfer's set-up for the next shot: the ball's place, then the aim, then club and swing.
 * The aim has to come first, because the club recommendation is measured from the ball to
 * `aimPosition`. Results go to the golfer's `shotSetupData` and `selectedClub`, where later steps
 * read them again. The power is worked out separately from a finished set-up, either at once or
 * through a callback. Positions are in feet, while the aiming helpers compare distances and club
 * stats in yards.
 */
#include "play/input/ShotSetupManager.h"

#include "core/Log.h"
#include "core/events/EventBus.h"
#include "physics/course/CourseManager.h"
#include "physics/finders/ShotFinder.h"
#include "physics/finders/ShotTargetFinder.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"
#include "physics/shots/FlightComputer.h"
#include "physics/shots/ShotDefault.h"
#include "physics/simulation/BallSimData.h"
#include "play/input/SwingEvents.h"

namespace Game {

static const ComponentClass<ShotSetupManager> shotSetupManagerClass("ShotSetupManager");

namespace {

constexpr float inYards = GolfPhysicsUtils::FEET_TO_YARDS, feet = GolfPhysicsUtils::YARDS_TO_FEET;

float statOf(const Golfer& golfer, ClubStatType stat, const Club& club) {
    return golfer.getClubStat(stat, club.config());
}

bool isGreenAt(const Vec3& ground) {
    // The look downwards starts a tenth of a foot up, so that it begins above the ground and not
    // on it.
    constexpr float above = GolfPhysicsUtils::ONE_TENTH_OF_A_FOOT;
    return TerrainUtils::isGreen(GolfPhysicsUtils::GetTerrainBelowPosition(ground + engine::up * above));
}

// Estimates use the settings of this thread's last simulation, which may have been for another kind of ball.
// This sets them back.
void estimateAsBallsFly() {
    const BallSimConfig config = BallSimConfig::createDefault();
    FlightComputer::shared() = {config.step, config.gravity};
}

// Picks the club for a hole that is `distance` yards away, which is within reach of the longest club: the shortest club
// that covers the distance, else the longest that falls short. `clubs`: the longest first.
const Club& clubForShortWay(const Golfer& golfer, const std::vector<std::shared_ptr<Club>>& clubs, float distance) {
    auto carry = [&](const auto& club) { return statOf(golfer, ClubStatType::CarryDistance, *club); };
    auto covers = [&](const auto& club) {
        // A club covers a distance only between its least and its full carry: one with 100 to 180
        // yards covers 150, but not 90.
        return carry(club) >= distance && statOf(golfer, ClubStatType::MinCarry, *club) <= distance;
    };
    // The search runs from the back, where the shortest clubs are, so the first match is the
    // shortest.
    if (auto found = std::find_if(clubs.rbegin(), clubs.rend(), covers); found != clubs.rend()) return **found;
    auto shorter = std::ranges::find_if(clubs, [&](const auto& club) { return carry(club) < distance; });
    // If no club falls short either, the longest is taken. The list must not be empty.
    return shorter == clubs.end() ? *clubs.front() : **shorter;
}

// A ball that comes down beside the flag rolls past it. This finds the first place on the green, on the way to the
// flag, that leaves the ball enough room to roll. None if the green has no such place.
std::optional<Vec3> shortOfFlag(const Golfer& golfer, const Club& club, const Vec3& ball, const Vec3& pin,
                                float distance) {
    constexpr float mostShare = 0.4f;
    constexpr int mostTries = 50;
    const float least = statOf(golfer, ClubStatType::MinCarry, club);
    // The table is in feet: 60 becomes 20 yards. Each failed try then takes one yard off.
    float run = float(ShotSetupManager::getHoleBackOffDistanceForClubType(club.clubType)) * inYards;
    for (int i = 0; i < mostTries; ++i, run -= 1) {
        // The room to roll is at most 0.4 of the way. For a hole 30 yards away, a run of 20 yards
        // is cut to 12.
        run = std::min(run, mostShare * distance);
        const Vec3 place = pin - run / distance * (pin - ball);
        // A place nearer than the club's least carry is refused even if it is on the green.
        if (isGreenAt(place) && glm::distance(ball, place) * inYards >= least) return place;
    }
    return {};
}

}

void ShotSetupManager::setupInitialShot(Golfer& golfer, const Vec3& startPosition, bool runRelocationCheckOnStart,
                                        bool dontAllowInvalidAiming) {
    ShotSetupDataModel& setup = *golfer.shotSetupData;
    if (runRelocationCheckOnStart) {
        const bool isBack = relocateBallIfNeeded(*golfer.ball) == RELOCATION_REASON::NON_PLAYABLE_REGION;
        // The next shot is a tee shot only if the last one was and the ball has been sent back; a
        // ball that stays in play clears the flag.
        setup.IsTeeShot &= isBack;
        if (setup.IsTeeShot)
            golfer.placeBallOnTee(golfer.ball->position(), true);  // in a match, beside the other one's
    }
    // Must come before `updateAimClubSwing`, whose club choice reads the loft and draw from these
    // parameters.
    setup.playerParameters.reset();
    setup.spinnaBounceParameters.reset();
    setup.startingPosition = startPosition;
    updateAimClubSwing(golfer, dontAllowInvalidAiming);
}

ShotSetupManager::RELOCATION_REASON ShotSetupManager::relocateBallIfNeeded(Ball& ball) {
    const ShotResultsDataModel& results = *ball.shotResultsData;
    const bool isBack = results.isNonPlayable();
    ball.placeBallAtPosition(isBack ? results.startPosition : ball.position());
    return isBack ? RELOCATION_REASON::NON_PLAYABLE_REGION : RELOCATION_REASON::NONE;
}

void ShotSetupManager::updateAimClubSwing(Golfer& golfer, bool dontAllowInvalidAiming) {
    golfer.shotSetupData->aimPosition =
        computePositionOnGround(findInitialAimerPosition(golfer, dontAllowInvalidAiming));
    // Full swing and driver are only the starting point: the automatic choice below passes them on
    // as the present swing and club, and may replace both. The event follows once the choice is
    // made.
    handleSwingTypeChange(golfer, SwingType::Full);
    handleClubChange(golfer, ClubType::Driver);
    autoSelectClubAndSwingType(golfer, false, false);
    eventBus().Publish(GolferActiveClubChangedEvent(&golfer));
}

Vec3 ShotSetupManager::findInitialAimerPosition(const Golfer& golfer, bool dontAllowInvalidAiming) const {
    const auto* courses = CourseManager::instance();
    const Hole* hole = courses ? courses->CurrentHole.get() : nullptr;
    // The pin is read right below, so a hole without one has to leave here.
    if (!hole || hole->AimerLocatorPoints.empty() || !hole->CurrentPin()) return Vec3(0);
    const Vec3 pin = hole->CurrentPin()->position(), ball = golfer.ball->position(), ahead = normalized(pin - ball);
    constexpr float beyondCup = 1.5f;
    // On the green the aim lies 1.5 feet behind the cup, on the straight line from the ball.
    if (golfer.isOnGreen()) return pin + beyondCup * ahead;
    if (!golfer.clubBag) return pin;  // for a golfer whose shots are only watched

    auto clubs = clubsByCarry(golfer, golfer.ball->currentTerrainUnderBall());
    if (clubs.empty()) return pin;
    // Now the longest club is in front, as `clubForShortWay` and the reach below expect.
    std::ranges::reverse(clubs);
    const float distance = glm::distance(pin, ball) * inYards;
    const float reach = statOf(golfer, ClubStatType::CarryDistance, *clubs.front());
    if (distance > reach)
        return ShotTargetFinder::FindFarthestPointUsingLocators(ball, pin, hole->getAimerLocatorPoints(),
                                                                hole->getAimerCurveStartIndices(), reach * feet,
                                                                dontAllowInvalidAiming);
    // The longest club is kept unless even its least carry goes past the pin. If that is 120 yards
    // and the pin is 90 away, a shorter club is looked for.
    const bool isTooNear = statOf(golfer, ClubStatType::MinCarry, *clubs.front()) > distance;
    const Club& club = isTooNear ? clubForShortWay(golfer, clubs, distance) : *clubs.front();
    // Never aims past the pin; a club that falls short is aimed at its full carry.
    const float carry = std::min(distance, statOf(golfer, ClubStatType::CarryDistance, club)) * feet;
    const Vec3 place = computePositionOnGround(ball + carry * ahead);
    // Room to roll is only sought when the ball would land on the green. If there is none, the
    // landing place itself stays the aim.
    return isGreenAt(place) ? shortOfFlag(golfer, club, ball, pin, distance).value_or(place) : place;
}

void ShotSetupManager::autoSelectClubAndSwingType(Golfer& golfer, bool lockClub, bool lockSwing) {
    ShotSetupDataModel& setup = *golfer.shotSetupData;
    const Vec3 ball = golfer.ball->position();
    ClubType club{};
    SwingType swing{};
    recommendClubSwing(golfer, setup.aimPosition, GolfPhysicsUtils::GetTerrainBelowPosition(ball),
                       setup.playerParameters.loftMod, setup.playerParameters.drawFade, lockClub, lockSwing,
                       golfer.selectedClub ? golfer.selectedClub->clubType : ClubType::Driver,
                       setup.shotParameters.swingType, club, swing);
    setup.shot = std::make_shared<ShotDefault>(ball, setup.aimPosition);
    onSelectingClubAndSwingType(golfer, club, swing);
}

void ShotSetupManager::recommendClubSwing(const Golfer& golfer, const Vec3& target, TerrainType terrainBall, float loft,
                                          float draw, bool lockClub, bool lockSwing, ClubType curClub,
                                          SwingType curSwing, ClubType& outClub, SwingType& outSwing) const {
    const Vec3 way = target - golfer.ball->position();
    outClub = curClub;
    outSwing = curSwing;
    // The distance is measured on the map, without height. The height is passed as the drop: a
    // target 10 feet below the ball gives 10, one above it a negative number.
    ClubFinder::getRecommendedClub(golfer, glm::length(Vec2(way.x, way.z)), -way.y, loft, draw, terrainBall, lockClub,
                                   lockSwing, outClub, outSwing);
}

void ShotSetupManager::selectClubAndSwingType(Golfer& golfer, const Club& club) {
    golfer.shotSetupData->shot =
        std::make_shared<ShotDefault>(golfer.ball->position(), golfer.shotSetupData->aimPosition);
    onSelectingClubAndSwingType(golfer, club.clubType, golfer.isPutting() ? SwingType::Putt : SwingType::Full);
}

void ShotSetupManager::onSelectingClubAndSwingType(Golfer& golfer, ClubType recClub, SwingType recSwing) {
    handleSwingTypeChange(golfer, recSwing);
    handleClubChange(golfer, recClub);
}

void ShotSetupManager::handleClubChange(Golfer& golfer, ClubType clubType) {
    // Both parts are needed: the physics parameters are dereferenced when the club is taken.
    auto isOwned = [](const auto& club) { return club->config() && club->clubPhysicsParams; };
    const auto& clubs = golfer.clubBag->clubs;
    auto found =
        std::ranges::find_if(clubs, [&](const auto& club) { return club->clubType == clubType && isOwned(club); });
    if (found == clubs.end()) {
        LOG_WARNING("there is no " + std::string(enumText(clubType)) + " in the bag");
        // Only a golfer without a club gets the first owned one instead. If there is none, nothing
        // changes.
        if (golfer.selectedClub) return;
        found = std::ranges::find_if(clubs, isOwned);
        if (found == clubs.end()) return;
    }
    golfer.selectedClub = *found;
    golfer.shotSetupData->clubParameters = *(*found)->clubPhysicsParams;
}

void ShotSetupManager::handleSwingTypeChange(Golfer& golfer, SwingType swingType) {
    // Without a tuning the former swing parameters stay.
    if (auto tuning = GolfGameSettings::currentTuning())
        golfer.shotSetupData->shotParameters.CopyFrom(tuning->getSwingTypeInfo(swingType));
}

void ShotSetupManager::handleAimingArcUpdated(Golfer& golfer, const ShotSetupDataModel& setup) {
    PlayerParameters& own = golfer.shotSetupData->playerParameters;
    const PlayerParameters& other = setup.playerParameters;
    // Only these four values are copied; the golfer's other player parameters keep theirs.
    own.power = other.power;
    own.pushPull = other.pushPull;
    own.drawFade = other.drawFade;
    own.loftMod = other.loftMod;
}

void ShotSetupManager::computePowerAndRenderPreviewLine(std::shared_ptr<ShotSetupDataModel> setup,
                                                        const Vec3& ballPosition, std::stop_token cancel,
                                                        PowerFound found) {
    estimateAsBallsFly();
    FlightComputer::runEstimatedPowerToReachAimerTask(*setup, ballPosition, setup->aimPosition, cancel)
        .then(this,
              [setup, cancel, found = std::move(found)](float power) {
                  // The cancel may come after the estimate is done but before this runs, so it is
                  // asked again. The factor is the same as in `computePowerNow`, so both give
                  // powers on one scale.
                  if (!cancel.stop_requested()) found(setup, power * FlightComputer::POWER_NORMALIZER);
              })
        .orTold();  // cancelled, or without a shot: there is nothing to show
}

float ShotSetupManager::computePowerNow(const ShotSetupDataModel& setup, const Vec3& ballPosition) {
    estimateAsBallsFly();
    return FlightComputer::getEstimatedPowerToReachAimer(setup, ballPosition, setup.aimPosition, 1, 20, {}) *
           FlightComputer::POWER_NORMALIZER;
}

std::vector<std::shared_ptr<Club>> ShotSetupManager::clubsByCarry(const Golfer& golfer, TerrainType terrain) {
    auto clubs = ClubFinder::getClubsForTerrain(*golfer.clubBag, terrain);
    // Must come before the sort and the callers' stat look-ups, which are meant for owned clubs
    // only.
    std::erase_if(clubs, [](const auto& club) { return !club->config() || !club->clubPhysicsParams; });
    std::ranges::stable_sort(clubs, {},
                             [&](const auto& club) { return ClubFinder::getCarryDistanceInFeet(*club, golfer); });
    return clubs;
}

float ShotSetupManager::getMaxClubDistanceForTerrainUnderBall(const Golfer& golfer, TerrainType terrainUnderBall) {
    return ClubFinder::getMaxDistanceForTerrainType(golfer, terrainUnderBall);
}

int ShotSetupManager::getHoleBackOffDistanceForClubType(ClubType clubType) {
    // Indexed by the number of the `ClubType`, so the order here has to follow that enum. A type
    // beyond the table gets 0.
    constexpr int distances[] = {60, 50, 40, 30, 30, 20, 18, 2};
    const auto index = std::size_t(clubType);
    return index < std::size(distances) ? distances[index] : 0;
}

float ShotSetupManager::getInitialPutterPower(const Vec3& source, const Vec3& target) {
    // The floor of 0.05 gives even a ball at the target some power; beyond 100 feet the result
    // stays at 1.
    return std::clamp(getInitialPutterPowerUnclamped(source, target), 0.05f, 1.0f);
}

// A putt of power P rolls 93 P² + 7 P feet.
float ShotSetupManager::getInitialPutterPowerUnclamped(const Vec3& source, const Vec3& target) {
    // Solves 93 P² + 7 P = d for the positive root. For 100 feet the square root is 193, and (193
    // - 7) / 93 * 0.5 gives 1; for 0 feet it gives 0.
    return (std::sqrt(372 * glm::distance(source, target) + 49) - 7) / 93 * 0.5f;
}

}
