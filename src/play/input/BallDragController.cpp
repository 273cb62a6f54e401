#include "play/input/BallDragController.h"

#include "camera/GolfCameraManager.h"
#include "engine/physics/PhysicsScene.h"
#include "physics/ball/Ball.h"
#include "physics/ground/GolfGameLayers.h"
#include "play/ui/ScreenPlaces.h"

namespace Game {

static constexpr float farthest = 100;  // feet from the eye

BallDragController::BallDragController(Ball& realBall) : realBall(realBall), grabBall(realBall.position()) {}

Vec3 BallDragController::getRealBallPosition() const { return realBall ? realBall->position() : grabBall; }

void BallDragController::updateGrabBallPosition(const Canvas& canvas, const Vec2& canvasPoint, On on) {
    const auto* cameras = GolfCameraManager::instance();
    const Camera* camera = cameras ? cameras->CurrentCamera() : nullptr;
    if (!realBall || !camera) return;
    const Ray ray = camera->ray(screenPoint(canvas, canvasPoint));
    const float down = -ray.direction.y;
    if (down <= Ball::EPSILON) return;  // the sky
    if (on == On::Level) {
        grabBall = ray.at((ray.origin.y - realBall->position().y) / down);
        return;
    }
    ColliderHit hit;
    auto& scene = World::current().part<PhysicsScene>();
    scene.refresh();
    if (!scene.rayCast(ray.origin, ray.direction, farthest, GolfGameLayers::ballPlacement(), hit)) return;
    // The ball's middle is as high above the ground as that of the real ball, so both are in line with
    // what lies between them.
    grabBall =
        hit.point - ray.direction * (realBall->getYOffsetToPlaceBall(realBall->currentTerrainUnderBall()) / down);
}

}
