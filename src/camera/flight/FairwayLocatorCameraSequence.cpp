/*
 * Picks the fairway camera nearest to where the ball first comes down and watches the ball from
 * there.
 */
#include "camera/flight/FairwayLocatorCameraSequence.h"

#include "physics/course/CourseManager.h"

namespace Game {

static const ComponentClass<FairwayLocatorCameraSequence> fairwayLocatorCameraSequence("FairwayLocatorCameraSequence");

void FairwayLocatorCameraSequence::Setup() {
    constexpr float field = 44;
    TappableCameraSequence::Setup();
    const Vec3 landing = getFirstBouncePosition();
    float nearest = std::numeric_limits<float>::max();
    for (const auto& locator : CourseManager::instance()->CurrentHole->FairwayCamLocators) {
        const float distance = glm::distance(locator->position(), landing);
        // On equal distances the earlier locator stays, and with no locators the node keeps its
        // position.
        if (distance < nearest) nearest = distance, node().setPosition(locator->position());
    }
    virtualCamera->lookAt = &ball->node();
    virtualCamera->field = field;
}

// Prefers the recorded collision, then what a ray along the present velocity hits, and at last a
// point 20 feet ahead of the ball.
Vec3 FairwayLocatorCameraSequence::getFirstBouncePosition() const {
    constexpr float farthest = 1e5f, guess = 20;  // feet
    if (ball->shotRecorder)
        if (const auto first = ball->shotRecorder->replay->getFirstCollision()) return first->position;
    const Vec3 way = normalized(ball->velocity);
    ColliderHit hit;
    if (world().part<PhysicsScene>().rayCast(ball->position(), way, farthest, allLayers, hit)) return hit.point;
    return ball->position() + way * guess;
}

}
