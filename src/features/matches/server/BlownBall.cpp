#include "features/matches/server/BlownBall.h"

#include "engine/math/Functions.h"
#include "physics/shots/FlightComputer.h"

namespace Game {

namespace {

// How the wind speeds up a ball that it does not yet carry along: the higher the ball is, the more.
Vec3 pushAt(const SnapshotData& moment, float startHeight, const ShotSetupDataModel& setup) {
    const FlightParameters& band = setup.flightParameters;
    const float height = moment.position.y - startHeight - band.windMinHeight,
                thickness = std::max(band.windMaxHeight - band.windMinHeight, 0.1f);
    return setup.wind->dir * setup.wind->mult * setup.wind->speed * glm::clamp(height / thickness, 0.0f, 1.0f);
}

// The share of a sideways speed that the air takes in a second.
float dragAt(const SnapshotData& moment, const ShotSetupDataModel& setup) {
    const float speed = glm::length(moment.velocity);
    return speed > 1 ? glm::length(FlightComputer::getAir(moment.velocity, moment.spin, setup).drag) / speed : 0;
}

}

void letWindBlow(ReplayShotData& shot, const MatchWindInfo& wind, const Vec3& north) {
    ShotSetupDataModel& setup = *shot.shotSetupData;
    setup.wind.emplace();
    setup.wind->setAngle(float(wind.angle), north);
    setup.wind->setSpeed(wind.speed);
    const SnapshotList& flight = shot.shotReplayData->getSnapshots();
    const auto landing = shot.shotReplayData->getFirstCollision();
    if (flight.empty() || !landing || landing->time <= 0 || setup.IsPutting()) return;

    struct Drift {
        Vec3 speed, way;
    };
    std::vector<Drift> drifts(1);  // at each moment until the ball lands, if nobody aims against the wind
    for (std::size_t i = 1; i < flight.size() && flight[i]->time <= landing->time; ++i) {
        const SnapshotData& before = *flight[i - 1];
        const float passed = flight[i]->time - before.time;
        const Vec3 push =
            pushAt(before, flight.front()->position.y, setup) - drifts.back().speed * dragAt(before, setup);
        drifts.push_back({drifts.back().speed + push * passed,
                          drifts.back().way + (drifts.back().speed + push * (passed / 2)) * passed});
    }
    if (drifts.size() < 2) return;
    const Vec3 whole = drifts.back().way, aimedAside = whole / flight[drifts.size() - 1]->time;
    for (std::size_t i = 0; i + 1 < drifts.size(); ++i) {
        flight[i]->position += drifts[i].way - aimedAside * flight[i]->time;
        flight[i]->velocity += drifts[i].speed - aimedAside;
    }
    const Vec3 line = normalized(setup.aimPosition - flight.front()->position);
    setup.aimPosition -= whole - line * glm::dot(whole, line);
}

}
