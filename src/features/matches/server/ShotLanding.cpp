#include "features/matches/server/ShotLanding.h"

#include "physics/ground/Cup.h"

namespace Game {

namespace {

constexpr float cupReach = 0.5f;              // feet: nothing but the cup is deeper than its rim, so near to its middle
constexpr float inCupBelow = Cup::depth / 4;  // feet below the rim; a ball beside the cup lies above it
constexpr float roundedBy = 0.1f;             // feet or seconds between a record's results and its flight

float across(const Vec3& a, const Vec3& b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

void mend(float& said, float shown) {
    if (!(std::abs(said - shown) <= roundedBy)) said = shown;
}
void mend(Vec3& said, const Vec3& shown) {
    if (!(glm::distance(said, shown) <= roundedBy)) said = shown;
}

}

// Whether the flight has reached the green, by its two ends. None if that depends on an end at the green's edge.
static std::optional<bool> reaches(HoleInPlay::Green from, HoleInPlay::Green to, bool isHoled) {
    using enum HoleInPlay::Green;
    if (isHoled) return true;
    if (from == On || to == Beside) return false;
    return from == Beside && to == On ? std::optional(true) : std::nullopt;
}

ShotLanding::ShotLanding(const ShotReplayDataModel& flight, const HoleInPlay& hole) {
    const SnapshotData& end = flight.lastSnapshot();
    const ShotResultsDataModel& said = flight.results;
    from = flight.getFirstSnapshot()->position;
    seconds = end.time;
    isHoled = across(end.position, hole.cup) <= cupReach && end.position.y < hole.cup.y - inCupBelow;
    reachesGreen = reaches(hole.greenAt(from), hole.greenAt(end.position), isHoled);
    if (isHoled) {
        rest = hole.cup;
        return;
    }
    const bool isSaidWell = glm::distance(said.stopPosition, end.position) <= roundedBy;
    rest = isSaidWell ? said.stopPosition : end.position;
    feet = glm::distance(rest, hole.cup), feetAcross = across(rest, hole.cup);
    const auto touched = flight.getLastCollision();
    isLost = (touched && touched->material == "Water") || hole.isOutOfPlay(rest);
}

// A record that agrees with its flight stays as it is, to the last digit: copies of it are recognized by their text.
void ShotLanding::correct(UserShotTakenAction& shot) const {
    shot.ballInHole = isHoled, shot.distToHole = feet, shot.ballShotTime = seconds;
    ShotReplayDataModel& flight = *shot.shotReplayData;
    ShotResultsDataModel& said = flight.results;
    const Vec3 end = flight.lastSnapshot().position;
    const auto touched = flight.getFirstCollision();
    flight.sunk = said.isBallInCup = isHoled;
    if (!isLost) said.isOutOfBound = false, said.inHazardIndex = said.inNonPlayableGreenIndex = -1;
    if (isLost && !said.isNonPlayable()) said.isOutOfBound = true;
    mend(flight.settleTime, seconds), mend(said.totalTime, seconds);
    mend(said.startPosition, from);
    if (!isLost) mend(said.stopPosition, rest), mend(said.distanceToHole, feet);
    mend(said.totalDistance, glm::distance(from, end));
    if (touched) mend(said.carryDistance, glm::distance(from, touched->position));
    shot.shotDistance = said.totalDistance;
}

}
