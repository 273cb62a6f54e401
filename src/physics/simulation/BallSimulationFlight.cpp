/*
 * Carries the ball through one step in the air and turns it aside when it enters leaves. Foliage
 * is settled first, then drag, lift, wind and gravity go into the velocity, and last the spin
 * decays, so the air forces are worked out with the spin from before that decay. The time used is
 * returned.
 */
#include "physics/ground/GolfGameLayers.h"
#include "physics/shots/FlightComputer.h"
#include "physics/simulation/BallSimulation.h"

namespace Game {

float BallSimulation::advanceFlying() {
    const float step = simConfig.step;
    auto& model = *shotSetupData;

    if (!simConfig.virtualTerrain) {
        bool isInLeaves = scene.overlapsSphere(curState.position, getRadius(), GolfGameLayers::foliage());
        if (isInLeaves && !curState.foliage)
            curState.velocity = foliageDeflect(normalized(curState.velocity), glm::length(curState.velocity));
        curState.foliage = isInLeaves;
    }

    Vec3 wind(0);
    if (model.wind && simConfig.useWind) {
        auto& band = model.flightParameters;
        float height = curState.position.y - startPos.y - band.windMinHeight;
        float thickness = band.windMaxHeight - band.windMinHeight;
        // Wind grows linearly across its height band: with a band from 10 to 50 and the ball 30
        // above its start, part is 20 / 40 = 0.5.
        float part = thickness > 0 ? glm::clamp(height / thickness, 0.0f, 1.0f) : height > 0 ? 1.0f : 0.0f;
        wind = normalized(model.wind->dir) * model.wind->mult * model.wind->speed * part;
    }
    auto air = FlightComputer::getAir(curState.velocity, curState.spin, model);
    curState.velocity += (air.drag + wind + air.lift + simConfig.gravity) * step;
    curState.spin *= 1 - model.clubParameters.backspinDecay * step;
    return step;
}

// Leaves leave the ball up to 80 % of its speed: the more it is turned aside, the more it keeps.
Vec3 BallSimulation::foliageDeflect(const Vec3& direction, float speed) {
    constexpr float widest = 30, most = 0.8f;
    float aside = random.between(0.0f, widest), around = random.between(0.0f, 360.0f);
    Vec3 axis = normalized(glm::cross(direction, up));
    Vec3 deflected = rotation(around, direction) * (rotation(aside, axis) * direction);
    return deflected * (aside * speed / widest * most);
}

}
