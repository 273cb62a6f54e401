/*
 * Lets a finger take the ball on the interface and pull it, and carries each pull through its
 * phases. While Ready, the meter follows the ball on the screen; a drag makes it Pulled, update
 * then feeds the positions to pull, and endPull leads to Returning. Positions are in the meter's
 * own space, and held collects them with their times. A replay takes the same path but gets its
 * positions from setBallPosition instead of the finger. The launcher is set between entry and exit
 * alone, and each pull it hears begin must also end for it.
 */
#include "play/ui/BallPullUI.h"

#include "camera/GolfCameraManager.h"
#include "core/math/MathUtil.h"
#include "engine/math/Functions.h"
#include "engine/picture/WindowLoop.h"
#include "physics/ball/Ball.h"
#include "play/modes/GameModeManager.h"
#include "play/ui/ScreenPlaces.h"
#include "presentation/ball/BallContactShadowHandler.h"

namespace Game {

static const ComponentClass<BallPicture> ballPictureClass("BallPicture");

static constexpr float margin = 1.06f;  // of the picture around the ball, for its soft edge
static constexpr Seconds returnTime{0.3};

void BallPicture::show(const Ball& ball, const Camera& camera) {
    const auto* mesh = ball.node().findBelow<MeshRenderer>();
    const Canvas* canvas = element().canvas();
    if (!mesh || !canvas) return;
    const Vec3 middle = mesh->node().position(), eye = camera.node().position();
    const float radius = mesh->node().localScale().x / 2 * margin, distance = glm::distance(eye, middle);
    // Keeps the ratio below at 0.5 or less, so the arcsine is defined and the view no wider than
    // 60 degrees.
    if (distance <= radius * 2) return;
    const float side = std::max(2 * radius * unitsPerFoot(*canvas, camera, middle), least);
    element().setSize({Extent::fixed(side), Extent::fixed(side)});
    View view = View::perspective(eye, lookRotation(middle - eye, up), 2 * arcSine(radius / distance) * toDegrees, 1, 1,
                                  distance / 2);
    view.root = &ball.node();
    drawAlone(*this, side, view);
}

void BallPullUI::describe(Fields<BallPullUI>& f) {
    f.inherit<BaseGameStateUI>();
    f("meter", &BallPullUI::meter);
    f("ball", &BallPullUI::ball);
}

void BallPullUI::created() {
    BaseGameStateUI::created();
    fadeInTime = 0.18s, fadeOutTime = 0.14s;
    mayHaveComeEarly = true;
    ballInputManager = node().add<InputDrag>();
    ballInputManager->blockingUI = false;
    // A drag may begin when the ball is ready and the finger is over it, was pressed on it in this
    // very frame, or came early.
    ballInputManager->conditionsDelegate = [this] {
        const bool isNew = ballInputManager->secondsDown() == 0;  // it may have left the ball within one slow frame
        return phase == Phase::Ready && (ballInputManager->isOverSceneNode(ball->node()) ||
                                         (isNew && ballInputManager->hasBegunOn(ball->node())) || hasComeEarly());
    };
    ballInputManager->onDragBeginEvent.subscribe(this, [this] { handleBallDragStart(); });
    ballInputManager->onDragEndEvent.subscribe(this, [this] { handleBallDragEnd(); });
    ballInputManager->onMoved.subscribe(this, [this](Vec2 pixels, double time) {
        // A point counts while the ball is pulled and if it can be placed on the meter.
        if (const auto place = onMeter(pixels); isPulled() && place) held.push(*place, time);
    });
}

// A player who knows where the ball will be may press there before the interface appears. If the finger has been down
// for longer, it was busy with something else and does not mean the ball.
bool BallPullUI::hasComeEarly() const {
    constexpr double early = 0.5;  // seconds
    return mayHaveComeEarly && ballInputManager->secondsDown() < early && ballInputManager->hasBegunOn(ball->node());
}

void BallPullUI::onEnterState() {
    launcher = dynamic_cast<IBallLauncher*>(gameState.get());
    assert(launcher && "it is entered by a state that launches a ball");
    inReplayMode = GameModeManager::isReplayGameMode();
    ballInputManager->inReplayMode = inReplayMode;
    // The meter is placed before the picture is drawn and centred on it, so the ball appears where
    // the real one is seen.
    placeOverBall();
    const Camera* camera = GolfCameraManager::filming();
    if (const Ball* real = launcher->getBall(); real && camera) ball->show(*real, *camera);
    ball->element().setAnchoredPosition(Vec2(0));
}

void BallPullUI::onExitState() {
    // Read before endPull, which changes the phase.
    mayHaveComeEarly = phase != Phase::Pulled;  // a finger that still holds the ball has had its turn
    // Must run while the launcher is still set, as it reports the end of the shot to it.
    endPull();
    close();
    stopTimers();
    ballInputManager->reset();
    launcher = nullptr;
}

void BallPullUI::placeOverBall() {
    if (const Ball* real = launcher->getBall()) standOver(*meter, BallContactShadowHandler::seenPlace(*real));
}

std::optional<Vec2> BallPullUI::onMeter(std::optional<Vec2> pixels) const {
    const Canvas* canvas = meter->canvas();
    // No finger or no canvas gives no place, and callers have to reckon with that.
    if (!pixels || !canvas) return {};
    return Vec2(meter->node().toLocal(Vec3(canvasPoint(*canvas, *pixels), 0)));
}

void BallPullUI::handleBallDragStart(std::optional<Vec2> position) {
    if (phase != Phase::Ready) return;
    // Changed first, so that a second start during the calls below returns at once.
    phase = Phase::Pulled;
    ballTween.kill();
    stopTimers();
    currentBallPosition = position ? position : finger();
    // The pull is measured from the press, even if the finger has moved on by the frame that notices it.
    const bool wasPressed = !position && ballInputManager->hasBegunOn(ball->node());
    startDragPosition = wasPressed ? onMeter(ballInputManager->getPressPosition()) : currentBallPosition;
    mayHaveComeEarly = false;
    held.clear();
    if (currentBallPosition) held.push(*currentBallPosition, world().time.real);
    BallDragStartEvent started;
    // Without a known start the event carries NaN, which a listener cannot mistake for a real
    // place.
    started.position = startDragPosition ? Vec3(*startDragPosition, 0) : MathUtil::VECTOR3_NAN;
    eventBus().Publish(started);
    pullBegan();
    launcher->onShotStart();
}

void BallPullUI::update() {
    if (phase == Phase::Closed) return;
    // Once the finger is up the chance to have come early is gone. While closed, update returns
    // before this, so a press made ahead of entry still counts.
    mayHaveComeEarly &= ballInputManager->isMouseDown();
    if (phase != Phase::Pulled) return placeOverBall();
    if (inReplayMode) {
        // In a replay the positions come from outside, so the pull waits until the needle is
        // active.
        if (isNeedleActive()) pullOnce();
        return;
    }
    setBallPosition(finger());
    // The event goes out before the pull is worked out, so listeners have the new place first.
    if (startDragPosition && currentBallPosition) {
        ballDragUpdate.position = Vec3(*currentBallPosition, 0);
        eventBus().Publish(ballDragUpdate);
    }
    pullOnce();
}

void BallPullUI::setBallPosition(std::optional<Vec2> position) {
    currentBallPosition = position;
    // Live points enter held through onMoved, with their own times; those of a replay are added
    // here with the time of the frame.
    if (inReplayMode && position) held.push(*position, world().time.real);
}

// A picture is seen when it has been drawn. Where that takes long, the eye is well behind the needle.
double BallPullUI::secondsSinceSeen() const { return secondsSinceEnd() + world().part<WindowFrame>().took; }

void BallPullUI::pullOnce() {
    if (phase == Phase::Pulled && startDragPosition && currentBallPosition)
        pull(*startDragPosition, *currentBallPosition);
}

void BallPullUI::handleBallDragEnd() {
    if (phase != Phase::Pulled) return;
    // If something else took the finger away, the pull is cancelled instead of becoming a shot. A
    // replay lets go in either case.
    if (inReplayMode || !ballInputManager->wasTakenAway())
        letGo();
    else
        cancelPull();
}

void BallPullUI::endPull() {
    // Makes a second call harmless: letting go and leaving the state can both end a pull, but the
    // launcher hears of it once.
    if (phase != Phase::Pulled) return;
    phase = Phase::Returning;
    startDragPosition.reset();
    pullEnded();
    eventBus().Publish(BallDragEndEvent());
    launcher->onShotEnd();
}

void BallPullUI::close() {
    phase = Phase::Closed;
    ballTween.kill();
    ball->element().setAnchoredPosition(Vec2(0));
}

void BallPullUI::bringBallBack(Meanwhile meanwhile, std::function<void(Vec2)> onWay) {
    // With Wait the ball cannot be taken until it is back; otherwise a new pull may catch it on
    // its way, and handleBallDragStart stops the tween.
    phase = meanwhile == Meanwhile::Wait ? Phase::Returning : Phase::Ready;
    ballTween.kill();
    const Vec2 from = ball->element().anchoredPosition();
    constexpr float there = 1;
    ballTween = tween(this, from, Vec2(0), glm::length(from) < there ? Seconds(0) : returnTime,
                      [this, onWay = std::move(onWay)](Vec2 place) {
                          ball->element().setAnchoredPosition(place);
                          if (onWay) onWay(place);
                      })
                    .ease(Ease::outCubic)
                    .onRealTime()
                    .onComplete([this] { phase = Phase::Ready; });
    // A ball less than 1 unit from its place is put back within this call, so the phase is Ready
    // on return and not a frame later.
    if (glm::length(from) < there) ballTween.finish();
}

void BallPullUI::lookAway() {
    if (phase == Phase::Closed || phase == Phase::Away) return;
    cancelPull();
    ballTween.finish();  // so that what is said of the pull ends with it
    stopTimers();
    close();
    // Set last, because close leaves the phase at Closed, and comeBack answers to Away alone.
    phase = Phase::Away;
}

void BallPullUI::comeBack() {
    if (phase != Phase::Away) return;
    phase = Phase::Ready;
    // The phase must be Ready by now, or the press that is waited for could not start a drag.
    waitForFinger();
}

void BallPullUI::setIsDragging(bool isDragging) { ballInputManager->setIsDragging(isDragging); }

}
