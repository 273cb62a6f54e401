/*
 * Plays one hole from tee to cup, taking each shot from a search instead of a swing. The seed
 * settles the conditions once; then each turn of the loop reads the lie, sets the golfer up, waits
 * for a search and moves the ball to where the shot ended. Ball, shot setup and flag belong to the
 * links and are changed in place. A hole must be loaded into the links first.
 */
#pragma once
#include "Links.h"

namespace Game {

// What became of a hole that a golfer played by the searches alone.
struct HoleScore {
    int strokes = 0;  // with penalties
    bool isHoled = false;
    std::string story;  // one shot a line
};

// The seed chooses tee, pin and wind.
inline HoleScore playHole(Links& links, std::uint64_t seed) {
    constexpr int mostStrokes = 15;
    Random luck(seed);
    SampleGolfer& golfer = *links.golfer;
    Ball& ball = *golfer.ball;
    Hole& hole = links.hole();
    const BoundaryManager& borders = *hole.HoleBoundaryManager;
    auto& searches = *SimulationManager::instance();
    // The draws run pin, tee, wind angle, wind speed. Another order would give each seed a
    // different round.
    const int pin = luck.between(0, int(hole.Pins.size())), tee = luck.between(0, int(hole.Tees.size()));
    hole.PlaceFlagAtPin(pin, &Node::create("flag"));
    const Vec3 cup = hole.CurrentPin()->position();
    ball.holePosition = cup;
    ball.placeBallAtPosition(hole.Tees[std::size_t(tee)]->position());
    auto& setup = *golfer.shotSetupData;
    setup.IsTeeShot = true;
    setup.wind = Wind();
    setup.wind->setAngle(luck.between(0.0f, 360.0f), hole.GetNorth());
    setup.wind->setSpeed(luck.between(0.0f, 10.0f));

    const ShotContext context(ShotContext::AiRules::NONE, {}, 0, 0, nullptr, 10, -1, -1);
    HoleScore score;
    while (score.strokes < mostStrokes) {
        ++score.strokes;
        const Vec3 from = ball.position();
        const TerrainType lie = GolfPhysicsUtils::GetTerrainBelowPosition(from);
        std::shared_ptr<BallSimulation> shot;
        if (lie == TerrainType::Green) {
            golfer.setUp(cup);
            shot = links.wait(searches.findShotToSink(context, golfer, ball, 4s));
        } else {
            const float reach = ClubFinder::getMaxDistanceForTerrainType(golfer, lie);
            Vec3 aim = cup;
            if (glm::distance(from, cup) > reach)
                aim = ShotTargetFinder::FindFarthestPointUsingLocators(from, cup, hole.getAimerLocatorPoints(),
                                                                       hole.getAimerCurveStartIndices(), reach, true);
            // The point is raised 100 ft before the ground is sought, because an aim between two
            // places may lie under a hill.
            golfer.setUp(computePositionOnGround(aim + engine::up * 100.0f));
            shot = links.wait(searches.findDistanceShot(context, golfer, 4s, 20));
        }
        // The search had not even a best attempt to offer. The stroke already counts, and the hole
        // stays unholed.
        if (!shot) return score;
        const Vec3 end = shot->position();
        const TerrainType lands = GolfPhysicsUtils::GetTerrainBelowPosition(end);
        score.story += std::string(enumText(lie)) + " " + std::string(enumText(golfer.selected)) + " " +
                       std::to_string(int(glm::distance(from, end))) + " ft -> " + std::string(enumText(lands)) + ", " +
                       std::to_string(int(glm::distance(end, cup))) + " ft left\n";
        if (shot->isSunk()) {
            score.isHoled = true;
            return score;
        }
        setup.IsTeeShot = false;
        Boundary* hazard = nullptr;
        // Out of bounds on the first shot makes the count 2, so the next try is the third stroke.
        if (borders.IsOutOfBound(end)) {
            ++score.strokes;  // and again from the same place
        } else if (borders.isPointInHazard(end, &hazard)) {
            ++score.strokes;
            const Vec2 drop = borders.GetValidBallRelocatePoint(from, end, *hazard);
            // The drop is a point on the map: its y is the world's z, and the height is taken from
            // where the shot ended.
            ball.placeBallAtPosition({drop.x, end.y, drop.y});
        } else {
            ball.placeBallAtPosition(end);
        }
    }
    // A penalty on the last shot can bring the count to 16.
    return score;
}

}
