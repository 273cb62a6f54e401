/*
 * Measures a recorded flight against the hole in a single pass over neighbouring snapshots, adding
 * up path lengths and noting the furthest point, the nearest point to the hole and the first pass
 * over the cup. Without a recording the figures keep their cleared values.
 */
#include "physics/finders/BallSimPathInfo.h"

#include "core/math/MathUtil.h"
#include "physics/simulation/ShotRecorder.h"

namespace Game {

// Whether this piece of the path passes over the cup: seen from above, its line's nearest point to the cup lies on the
// piece and within the cup.
static bool passesOver(const Vec3& from, const Vec3& to, const Vec3& cup) {
    using MathUtil::stripY;
    const Vec3 way = stripY(to - from), toCup = stripY(cup - from);
    // A piece with no horizontal length, such as a vertical drop, gets 0 here and is judged by its
    // starting point.
    const float square = glm::dot(way, way), along = square > 0 ? glm::dot(toCup, way) / square : 0;
    return along >= 0 && along <= 1 && glm::length(toCup - way * along) <= Cup::passedRadius;
}

void BallSimPathInfo::set(std::shared_ptr<BallSimulation> simulation) {
    // Clearing resets sim too, so it has to come before the assignment.
    clear();
    sim = std::move(simulation);
    if (!sim || !sim->internalRecorder || !sim->internalRecorder->replay) return;
    const SnapshotList& snapshots = sim->internalRecorder->replay->getSnapshots();
    if (snapshots.empty()) return;
    const Vec3 start = startPosition(), hole = holePosition();
    const float toHole = distanceToTarget();
    furthestPointFromStart = start;
    float furthest = 0, closest = std::numeric_limits<float>::max();
    for (std::size_t i = 0; i + 1 < snapshots.size(); ++i) {
        const Vec3 p = snapshots[i]->position, q = snapshots[i + 1]->position, piece = q - p;
        const float length = glm::length(piece), from = glm::distance(p, start), to = glm::distance(q, start);
        totalPathLength += length;
        if (to > furthest) furthest = to, furthestPointFromStart = q;
        if (!angleAdjustPoint) {
            float part = 1;
            if (from < toHole && to > toHole) {
                // With the hole 100 feet from the start and a piece that runs straight away from
                // 90 to 110 feet, part is 0.5 and the point lies halfway along.
                part = std::clamp((toHole - from) / length, 0.0f, 1.0f);
                angleAdjustPoint = p + piece * part;
            }
            // Whole pieces are added until the point is found, so for a ball that fell short this
            // equals the total path length.
            pathLengthUntilAngleAdjustPoint += part * length;
        }

        const Vec3 ahead = normalized(piece);
        // Only a piece that comes level with the hole can supply the nearest point; the point is
        // found in three dimensions, but its distance is compared without height.
        if (const float along = glm::dot(hole - p, ahead); along >= 0 && along <= length) {
            const Vec3 nearest = p + ahead * along;
            const float distance = glm::length(MathUtil::stripY(nearest - hole));
            if (distance < closest) closest = distance, closestPointToHole = nearest;
        }
        if (!wasOverCup && passesOver(p, q, hole)) {
            wasOverCup = true;
            // The speed is taken from the snapshot that begins the piece, and later passes do not
            // replace it.
            velocityOverCup = glm::length(snapshots[i]->velocity);
        }
    }
}

}
