/*
 * Gives states on the course their golfer, ball, camera, interface and pop-up screen, and ends
 * these with the entry. A camera can be let go in two ways: leaveCamera only stops listening and
 * lets it film on, while cancelCamera also ends the sequence. Screens load asynchronously, so
 * their arrival is checked against the entry that asked for them. The pulled-ball states add the
 * player's starting aim and the needle's timing.
 */
#include "play/states/GolfGameState.h"

#include "play/modes/GameModeApis.h"
#include "presentation/rendering/GolfRenderQualityManager.h"
#include "ui/views/UIManager.h"

namespace Game {

void GolfGameState::setGolfer(Golfer& newGolfer) {
    golfer = newGolfer;
    ball = newGolfer.ball;
}

void GolfGameState::internal_load() {
    GameState::internal_load();
    auto* owner = dynamic_cast<IContainsGolfer*>(objectData.get());
    // An owner that has no golfer leaves golfer and ball empty until setGolfer is called.
    golfer = owner ? owner->getGolfer() : nullptr;
    ball = golfer ? golfer->ball : nullptr;
    courseMgr = CourseManager::instance();
    cameraMgr = GolfCameraManager::instance();
}

Node* GolfGameState::ownerNode() const {
    auto* owner = dynamic_cast<Component*>(objectData.get());
    return owner ? &owner->node() : nullptr;
}

void GolfGameState::shutDown(Leaving how) {
    if (stateUI) stateUI->exitState();
    closeScreen();
    if (how == Leaving::Cancelled)
        cancelCamera();
    else
        leaveCamera();
}

void GolfGameState::unload() {
    closeScreen();
    leaveCamera();
    if (stateUI) stateUI->node().destroy();
}

// Closes this view only: by now another one may have taken its place in the layer.
static void close(const Ref<UIView>& view) {
    if (view && view->layer && !isLeaving(*view)) view->layer->unloadAndHideView(view.get()).ifPossible();
}

ViewPromise GolfGameState::openScreen(const ViewPromise& loading) {
    // The view is passed on to the caller even when it has just been closed here, so a later step
    // may receive one that is on its way out.
    return loading.then(UIManager::instance(),
                        [self = Ref<GolfGameState>(this), number = entry()](const Ref<UIView>& view) {
                            if (self && self->isCurrentEntry(number))
                                self->screen = view;
                            else
                                close(view);
                            return view;
                        });
}
void GolfGameState::closeScreen() { close(std::exchange(screen, nullptr)); }

void GolfGameState::startCamera(GolfCameraSequence* sequence, std::function<void()> whenDone) {
    // Drops the listener on the previous sequence, whose end would otherwise still call its old
    // callback.
    leaveCamera();
    cameraSequence = sequence;
    if (!sequence) return whenDone();
    sequence->golfer = golfer.get();
    sequence->ball = ball;
    // Subscribed before the cut, because a sequence may finish while it is being started. The
    // listener is removed before whenDone runs, since whenDone may leave the state or start
    // another camera.
    sequence->doneEvent.subscribe(this, [this, whenDone = std::move(whenDone)] {
        leaveCamera();
        whenDone();
    });
    if (cameraMgr->CurrentSequence() != sequence) cameraMgr->CutToSequence(*sequence);
}

void GolfGameState::leaveCamera() {
    if (cameraSequence) cameraSequence->doneEvent.unsubscribe(this);
}

void GolfGameState::cancelCamera() {
    leaveCamera();
    // The member is emptied before the sequence is cancelled, so code that runs during the cancel
    // finds no camera here.
    Ref<GolfCameraSequence> sequence = std::exchange(cameraSequence, nullptr);
    if (sequence) sequence->cancelSequence();
}

void PulledBallState::onEnterState() {
    GolfGameState::onEnterState();
    // Needs a golfer with a shot set-up. The copy keeps the starting values while the set-up
    // changes during the pull.
    aimed = golfer->shotSetupData->playerParameters;
}

void PulledBallState::shutDown(Leaving) { GolfGameState::shutDown(Leaving::Exited); }

float PulledBallState::getOverPowerNeedleSpeedPercent() const { return ClubInfo::overPowerNeedleSpeedPercent; }

float PulledBallState::needleRoundTrip(BallStatType ballStat, const Object* mode) const {
    constexpr float leastRoundTrip = 0.1f;
    auto* modifier = dynamic_cast<const IArrowSpeedModifier*>(mode);
    const float faster = golfer->getBallStat(ballStat) + (modifier ? modifier->getArrowSpeedModifier() : 0),
                ofClub = golfer->getClubStat(ClubStatType::NeedleSpeed);
    // A club time of 2 seconds with 0.3 from the ball and 0.2 from the mode gives 2 - 0.5 * 2 = 1
    // second. A sum of -1 or less doubles it to 4, and a sum of 1 or more would give 0, so the
    // minimum of 0.1 applies.
    return std::max(ofClub - std::clamp(faster, -1.0f, 1.0f) * ofClub, leastRoundTrip);
}

// While a finger holds the ball, the picture leaves out details that nobody looks at.
static void setBallDragState(bool isInDrag) {
    if (auto* quality = GolfRenderQualityManager::instance()) quality->setBallDragState(isInDrag);
}
void PulledBallState::onShotStart() { setBallDragState(true); }
void PulledBallState::onShotEnd() { setBallDragState(false); }

}
