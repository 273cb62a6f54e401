#include "camera/sequences/AnimatorCameraSequence.h"

#include "engine/animation/ClipPlayer.h"
#include "physics/course/CourseManager.h"

namespace Game {

// In the film the sun runs through the picture, and its rings in the lens would race across the hole.
static void showLensFlare(bool isShown) {
    const auto* courses = CourseManager::instance();
    if (courses && courses->CurrentHole && courses->CurrentHole->HoleLensFlare)
        courses->CurrentHole->HoleLensFlare->setEnabled(isShown);
}

void AnimatorCameraSequence::Setup() {
    GolfCameraSequence::Setup();
    Node* found =
        CourseManager::instance() ? CourseManager::instance()->getCurrentHoleFlybyAnimationController() : nullptr;
    film = found ? found->get<ClipPlayer>() : nullptr;
    eye = film && !found->children().empty() ? found->children().front() : nullptr;
}

void AnimatorCameraSequence::Play() {
    if (film) film->play();
    if (!eye || !film->isPlaying()) return RaiseDoneEvent();
    showLensFlare(false);
    lateUpdate();  // a cut late in a frame is seen in it
    film->onEnd.subscribe(this, [this] {
        stop();
        RaiseDoneEvent();
    });
}

void AnimatorCameraSequence::lateUpdate() {
    if (!eye || !film || !film->isPlaying()) return;
    node().setPosition(eye->position());
    node().setRotation(eye->rotation());
}

void AnimatorCameraSequence::stop() {
    showLensFlare(true);
    if (!film) return;
    film->onEnd.unsubscribe(this);
    film->stop();
}

void AnimatorCameraSequence::cancelSequence() {
    GolfCameraSequence::cancelSequence();
    stop();
}

}
