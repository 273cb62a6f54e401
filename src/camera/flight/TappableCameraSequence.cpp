/*
 * Shows a long tee shot from one of two views, a fixed fairway camera or one that flies with the
 * ball, and lets a tap end either early. A tap and a landing both finish the part through
 * complete; wasTapped tells its owner which it was. Both views are arranged in Setup and go live
 * with a cut in Play.
 */
#include "camera/flight/TappableCameraSequence.h"

#include "camera/CameraGround.h"
#include "engine/interface/PointerInput.h"
#include "physics/course/CourseManager.h"
#include "presentation/PlayParts.h"

namespace Game {

static const ComponentClass<FairwayLocatorCameraSequence> fairwayLocatorCameraSequence("FairwayLocatorCameraSequence");
static const ComponentClass<DescentFollowCameraSequence> descentFollowCameraSequence("DescentFollowCameraSequence");

bool TappableCameraSequence::canTrackInputs() const {
    const auto& modes = PlayParts::current().modes;
    const bool onlyLooks = modes && modes->isReplay();
    const bool isLearning = PlayParts::isPlaying(GameModeKind::Tutorial);  // which is enough
    return golfer && isLocalGolfer() && canUseFairwayLocator() && !onlyLooks && !isLearning;
}

void TappableCameraSequence::Setup() {
    ShotPartCameraSequence::Setup();
    // A part can film more than once, and a tap from the last time must not count again.
    tapped = false;
    finger.reset();
}

void TappableCameraSequence::update() {
    constexpr float steady = 6;  // pixels: a finger that slips further wants something else
    ShotPartCameraSequence::update();
    if (!isFilming() || !canTrackInputs()) return;
    auto& input = world().part<Input>();
    for (const auto& pointer : input.pointers()) {
        // A press over the interface is not remembered, so its release is ignored below. Press and
        // release within one frame still count, as both are looked at in the same pass.
        if (input.wentDown(pointer) && !world().part<PointerInput>().isOverInterface(pointer.id)) finger = pointer.id;
        if (!input.wentUp(pointer) || finger != pointer.id) continue;
        finger.reset();
        // Compares the release with where the finger went down: 5 pixels make a tap, 6 no longer
        // do.
        if (glm::distance(pointer.position, pointer.start) >= steady) continue;
        // Set before complete, whose listeners may ask wasTapped at once to choose the next view.
        tapped = true;
        return complete();
    }
}

void FairwayLocatorCameraSequence::Setup() {
    constexpr float field = 44;
    TappableCameraSequence::Setup();
    const Vec3 landing = getFirstBouncePosition();
    float nearest = std::numeric_limits<float>::max();
    for (const auto& locator : CourseManager::instance()->CurrentHole->FairwayCamLocators) {
        const float distance = glm::distance(locator->position(), landing);
        if (distance < nearest) nearest = distance, node().setPosition(locator->position());
    }
    virtualCamera->lookAt = &ball->node();
    virtualCamera->field = field;
}

Vec3 FairwayLocatorCameraSequence::getFirstBouncePosition() const {
    constexpr float farthest = 1e5f, guess = 20;  // feet
    // The recorded first collision is best. Without one, a ray along the ball's present way stands
    // in for its arc, and if that hits nothing, a point 20 feet ahead.
    if (ball->shotRecorder)
        if (const auto first = ball->shotRecorder->replay->getFirstCollision()) return first->position;
    const Vec3 way = normalized(ball->velocity);
    ColliderHit hit;
    if (world().part<PhysicsScene>().rayCast(ball->position(), way, farthest, allLayers, hit)) return hit.point;
    return ball->position() + way * guess;
}

void DescentFollowCameraSequence::created() {
    TappableCameraSequence::created();
    // Runs whenever the virtual camera is about to be placed, so the ball's spot in the picture
    // follows its present height.
    virtualCamera->onPlacing.subscribe(this, [this](float) { lookAhead(); });
}

void DescentFollowCameraSequence::lookAhead() {
    constexpr float high = 80, placeHigh = 0.33f, placeLow = -0.25f;  // feet above the landing; places in the picture
    const auto landing = ball && ball->shotRecorder ? ball->shotRecorder->replay->getFirstCollision() : nullptr;
    const float height = landing ? ball->position().y - landing->position.y : high;
    // The ball sinks through the picture as it nears the ground: 0.33 at 80 feet above the
    // landing, 0.04 at 40 and -0.25 at the landing itself. With no known landing it stays at 0.33.
    node().get<AimAtTarget>()->place.y = lerp(placeLow, placeHigh, height / high);
}

void DescentFollowCameraSequence::Setup() {
    constexpr float distance = 20, aboveBall = 30, field = 46;  // feet, degrees
    TappableCameraSequence::Setup();
    // The level direction is reversed to start behind the ball; groundDirection still finds one
    // when the ball drops straight down.
    node().setPosition(ball->position() + raised(-groundDirection(), aboveBall) * distance);
    virtualCamera->follow = virtualCamera->lookAt = &ball->node();
    virtualCamera->field = field;
}

}
