/*
 * Makes balls from blueprints and sets how they look. A new ball is initialized before it gets its
 * design. A changed design on an active ball starts a routine that forces the finest detail level
 * for a short time. Trail and shadow calls do nothing on a ball without those parts.
 */
#include "engine/blueprint/Blueprint.h"
#include "engine/log/Log.h"
#include "physics/ball/Ball.h"

namespace Game {

Ball* Ball::create(const std::string& blueprint) {
    World& world = World::current();
    try {
        Ball* ball = Blueprint::load(world, blueprint)->instantiate().get<Ball>();
        if (ball) ball->initialize();
        return ball;
    } catch (const std::exception&) {
        world.report(Failure::current(), "making a ball");
        return nullptr;
    }
}

Ball* Ball::createBall(const std::string& ballId, bool preloadBall) {
    Ball* ball = createDefaultBall();
    if (ball) ball->updateMeshRenderer(ballId, preloadBall);
    return ball;
}

void Ball::updateMeshRenderer(const std::string& newBallId, bool preloadBall) {
    auto& models = world().part<BallModels>().api;
    MeshRenderer* design = models ? models->getMeshRenderer(newBallId) : nullptr;
    if (!design) return;
    // The same design again only renames the ball and may preload the model; material, mesh and
    // detail level stay as they are.
    bool isNew = appliedMeshRenderer != design;
    if (isNew) {
        if (meshRenderer) {
            meshRenderer->setMaterial(design->sharedMaterial());
            meshRenderer->setMeshName(design->meshName());
        }
        appliedMeshRenderer = design;
    }
    node().rename(newBallId);
    ballId = newBallId;
    if (preloadBall) models->preload(ballId);
    if (!isNew || !node().isActiveInTree()) return;
    // Ends a preload still running for the former design, which would otherwise release the level
    // during the new one.
    endDetailPreload();
    detailPreload = startRoutine(preloadDetail());
}

// Shows the finest level for two frames, so that it is ready when the camera comes near.
Routine Ball::preloadDetail() {
    if (!levelOfDetail) co_return;
    preloadInProgress = true;
    levelOfDetail->forceLODOverride(0);
    co_await nextFrame();
    co_await nextFrame();
    endDetailPreload();
}

void Ball::endDetailPreload() {
    // A new design, the routine's own end and the ball's destruction all lead here; the flag lets
    // just the first call release the level.
    if (!std::exchange(preloadInProgress, false)) return;
    if (levelOfDetail) levelOfDetail->clearForcedLOD(false);
    stopRoutine(detailPreload);
}

void Ball::enableShadow(bool isEnabled) {
    if (projectedShadow) projectedShadow->setActive(isEnabled);
}

void Ball::setTrailBasedOnCarryTime() {
    if (ballTrail) ballTrail->changeBallTrailBasedOnCarryTime();
}

void Ball::setTrailProperties(TrailHandleMethod trailHandleMethod, TrailType type) {
    if (ballTrail) ballTrail->setTrailProperties(trailHandleMethod, type);
}

}
