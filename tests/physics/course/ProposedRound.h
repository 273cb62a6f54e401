#pragma once
#include "Links.h"
#include "engine/math/Functions.h"
#include "engine/random/Random.h"
#include "physics/shots/FlightComputer.h"

namespace Game {

// A hole as it is played by somebody who takes every aim that the game proposes.
struct ProposedRound {
    explicit ProposedRound(Links& links) : links(links), golfer(*links.golfer), ball(*golfer.ball) {}

    void start(int tee, int pin) {
        Hole& hole = links.hole();
        hole.PlaceFlagAtPin(pin, &Node::create("flag"));
        cup = ball.holePosition = hole.CurrentPin()->position();
        ball.placeBallAtPosition(hole.Tees[std::size_t(tee)]->position());
        strokes = 0;
        isHoled = false;
    }

    bool isOnGreen() const { return isHoled || lie() == TerrainType::Green; }
    TerrainType lie() const { return GolfPhysicsUtils::GetTerrainBelowPosition(ball.position()); }

    // Where the first aim of a shot from here lies.
    Vec3 proposedAim() const {
        const Hole& hole = links.hole();
        const Vec3 from = ball.position(), ahead = normalized(cup - from);
        const float distance = glm::distance(cup, from),
                    reach = ClubFinder::getMaxDistanceForTerrainType(golfer, lie());
        if (distance > reach)
            return onGround(ShotTargetFinder::FindFarthestPointUsingLocators(
                from, cup, hole.getAimerLocatorPoints(), hole.getAimerCurveStartIndices(), reach, false));
        // On to the green, but short of the flag by what the longest club for this lie runs on.
        constexpr float runs[] = {60, 50, 40, 30, 30, 20, 18, 2}, mostShare = 0.4f;
        const ClubType longest = ClubFinder::getMaxDistanceClubForTerrainType(golfer, lie())->clubType;
        for (float run = runs[std::size_t(longest)]; run > 0; run -= 3) {
            const Vec3 place = onGround(cup - ahead * std::min(run, mostShare * distance));
            if (isGreen(place)) return place;
        }
        return onGround(cup);
    }

    // Plays to the aim. `power` and `turn` (degrees) are what the swing adds to a perfect one.
    std::shared_ptr<BallSimulation> play(const Vec3& aim, float power = 1, float turn = 0) {
        golfer.setUp(aim);
        auto& setup = *golfer.shotSetupData;
        setup.aimPosition = aim;
        setup.playerParameters = {};
        setup.playerParameters.power =
            power * FlightComputer::POWER_NORMALIZER *
            FlightComputer::getEstimatedPowerToReachAimer(setup, ball.position(), aim, 1, 20, {});
        setup.playerParameters.pushPull = turn;
        BallSimConfig config = ball.setupBallSimConfig(setup, SimType::SimRecord);
        auto shot = SimulationManager::instance()->simulateImmediately("proposed", config, golfer.shotSetupData,
                                                                       ball.position(), cup);
        // Out of bounds and from the water the ball goes back, and the stroke counts.
        ++strokes;
        const BoundaryManager& borders = *links.hole().HoleBoundaryManager;
        isLost = shot->isOnWater() || borders.IsOutOfBound(shot->position()) ||
                 borders.CheckPointInHazard(shot->position()) >= 0;
        isHoled = shot->isSunk();
        if (!isLost && !isHoled) ball.placeBallAtPosition(shot->position());
        return shot;
    }

    static Vec3 onGround(const Vec3& place) { return computePositionOnGround({place.x, 400, place.z}); }
    static bool isGreen(const Vec3& place) {
        return GolfPhysicsUtils::GetTerrainBelowPosition(place + engine::up) == TerrainType::Green;
    }

    // Some place on the hole with one of these lies.
    std::optional<Vec3> findLie(const std::vector<TerrainType>& lies, Random& luck) const {
        constexpr int tries = 4000;
        constexpr float border = 150, nearest = 60;  // feet: around the way from tee to cup; from the cup
        const Hole& hole = links.hole();
        const Vec3 tee = hole.Tees[0]->position();
        const Vec3 low = glm::min(tee, cup) - border, high = glm::max(tee, cup) + border;
        for (int i = 0; i < tries; ++i) {
            const Vec3 place = onGround({luck.between(low.x, high.x), 0, luck.between(low.z, high.z)});
            const TerrainType lie = GolfPhysicsUtils::GetTerrainBelowPosition(place + engine::up);
            if (std::find(lies.begin(), lies.end(), lie) != lies.end() &&
                !hole.HoleBoundaryManager->IsOutOfBound(place) && glm::distance(place, cup) > nearest)
                return place;
        }
        return {};
    }
    // A place on the green, so far from the cup.
    std::optional<Vec3> findPutt(float feet, Random& luck) const {
        constexpr int tries = 50;
        for (int i = 0; i < tries; ++i)
            if (const Vec3 place = onGround(cup + rotation(luck.between(0.0f, 360.0f), engine::up) * forward * feet);
                isGreen(place))
                return place;
        return {};
    }

    Links& links;
    SampleGolfer& golfer;
    Ball& ball;
    Vec3 cup;
    int strokes = 0;
    bool isLost = false, isHoled = false;  // the last ball
};

}
