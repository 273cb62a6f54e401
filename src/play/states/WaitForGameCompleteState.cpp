/*
 * Films an opponent's shots one after the other and shows their results while the local player
 * waits. update() drives it: as long as a camera is at work or a result stands on the screen it
 * holds back, and after that it either ends the wait or picks the next camera. film() puts a
 * camera in place, and cameraDone() marks its end, whether the camera reports that itself or
 * limitFilm() loses patience. Shot results arrive by event and hold the loop through
 * postShotPromise until WatchModeUI has faded the message out.
 */
#include "play/states/WaitForGameCompleteState.h"

#include "camera/flight/BallFlightCameraSequence.h"
#include "camera/flight/PuttingRollCameraSequence.h"
#include "camera/sequences/ClosingCameraSequences.h"
#include "camera/sequences/SwingCameraSequence.h"
#include "core/text/Translation.h"
#include "engine/blueprint/Blueprint.h"
#include "features/social/UserInfoManager.h"
#include "physics/finders/ShotFinder.h"
#include "physics/ground/TerrainUtils.h"
#include "play/input/ShotSetupManager.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/ui/GolfTextUtil.h"

namespace Game {

static const ComponentClass<WaitForGameCompleteState> waitForGameCompleteStateClass("WaitForGameCompleteState");
static const ComponentClass<WatchModeUI> watchModeUIClass("WatchModeUI");

void WaitForGameCompleteState::load() { watchModeUI = makeUI<WatchModeUI>("WatchModeUI"); }
WatchModeUI* WaitForGameCompleteState::getWatchModeUI() const { return watchModeUI.get(); }

// Only stores the values. film() hands the golfer and the ball to a camera when it starts, so a
// later call does not reach a camera that is already running.
void WaitForGameCompleteState::setWatchData(int holeIndex, std::string userId, Golfer* watched,
                                            int opponentGolferCurrentNumStrokes, int localUserCurrentNumStrokes) {
    currentHoleIndex = holeIndex;
    opponentUserId = std::move(userId);
    opponentGolfer = watched;
    numStrokesTakenByOpponent = opponentGolferCurrentNumStrokes;
    numStrokesTakenByUser = localUserCurrentNumStrokes;
}

// --- comes and goes

void WaitForGameCompleteState::onEnterState() {
    GolfGameState::onEnterState();
    postShotPromise.reset();
    if (watchModeUI) watchModeUI->enterState(*this);
    auto& results = ShotResultEvents::current().onShotResultsComplete;
    // Taken off first, so that entering again does not leave two subscriptions and show a result
    // twice.
    results.unsubscribe(this);
    results.subscribe(this, [this](Ball& played, HoleResult result, const ShotResultEvents::Data& data, int number) {
        onShotResultsComplete(played, result, data, number);
    });
    film(cameraMgr->CreateSequence<FadeOutCameraSequence>("H2HWaitForGameComplete-FadeOutCamera"));
}

// A message that ends together with the interface never reports its end, so its promise is dropped here.
void WaitForGameCompleteState::shutDown(Leaving) {
    postShotPromise.reset();
    ShotResultEvents::current().onShotResultsComplete.unsubscribe(this);
    // The base is told Cancelled whichever way of leaving the caller gave.
    GolfGameState::shutDown(Leaving::Cancelled);
}

// Listeners may leave the state, or enter it again, when they hear that it is done. A new entry must go on.
void WaitForGameCompleteState::stopWait() {
    // If a listener enters the state again during the event, say as entry 5 after entry 4, then 4
    // is no longer current and the new entry is not cancelled.
    const std::uint32_t finished = entry();
    raiseDoneEvent();
    if (isCurrentEntry(finished)) onCancelState();
}

void WaitForGameCompleteState::update() {
    if (cancelled || isComplete()) return;
    // This may end the camera, so isCameraDone is read again below and the next step can follow in
    // the same frame.
    if (!isCameraDone) limitFilm();
    if (postShotPromise || !isCameraDone) return;
    if (isWaitComplete())
        stopWait();
    else
        filmWhatComes();
}

// With this answer filmWhatComes() is reached only while the camera's ball is moving. A derived
// state that wants the next shot filmed from behind the ball has to answer false while the ball
// lies still.
bool WaitForGameCompleteState::isWaitComplete() const {
    return !cameraSequence || !cameraSequence->ball || !cameraSequence->ball->isBallInMotion();
}

// --- the cameras

// A camera may finish while it is being started.
void WaitForGameCompleteState::film(GolfCameraSequence* sequence) {
    leaveCamera();
    cameraSequence = sequence;
    // Set before the cut, as is the subscription: cameraDone() may run inside CutToSequence, and
    // setting false after it would lose that end. Without a sequence there is nothing to wait for.
    isCameraDone = !sequence;
    filmedStill = 0;
    if (!sequence) return;
    sequence->golfer = opponentGolfer.get();
    sequence->ball = opponentGolfer ? opponentGolfer->ball.get() : nullptr;
    sequence->doneEvent.subscribe(this, [this] { cameraDone(); });
    cameraMgr->CutToSequence(*sequence);
}

// A camera that finds no end of its own would hold up the match.
void WaitForGameCompleteState::limitFilm() {
    constexpr float longest = 8, longestFrame = 1;  // seconds; a longer frame means that the game was away
    const bool isMoving = opponentGolfer && opponentGolfer->ball->isBallInMotion();
    // Counts only while the ball rests, and starts again from 0 when it moves. A frame of 30 s
    // after a break adds 1 s, so coming back to the game does not use up the 8 s at once.
    filmedStill = isMoving ? 0 : filmedStill + std::min(world().time.realDelta, longestFrame);
    if (filmedStill > longest) cameraDone();
}

void WaitForGameCompleteState::cameraDone() {
    leaveCamera();
    isCameraDone = true;
    // The finished camera is still looked at here and in filmWhatComes(), so leaving a camera must
    // not clear cameraSequence. Flag and profile wait for the fade-out, which is the first camera
    // of an entry.
    if (!dynamic_cast<FadeOutCameraSequence*>(cameraSequence.get())) return;
    showFlag();
    showProfile();
}

void WaitForGameCompleteState::filmWhatComes() {
    if (!opponentGolfer) return;
    GolfCameraSequence* last = cameraSequence.get();
    // A moving ball comes first. With a resting ball the next shot is set up only after a flight,
    // a roll or the fade-out. After a swing camera nothing new starts, otherwise the same view
    // would be cut to again and again until the opponent plays.
    if (opponentGolfer->ball->isBallInMotion())
        filmFlight();
    else if (dynamic_cast<BallFlightCameraSequence*>(last) || dynamic_cast<PuttingRollCameraSequence*>(last) ||
             dynamic_cast<FadeOutCameraSequence*>(last))
        filmNextShot();
}

void WaitForGameCompleteState::filmFlight() {
    GolfCameraSequence* camera = nullptr;
    if (opponentGolfer->isPutting())
        camera = cameraMgr->CreateSequence<PuttingRollCameraSequence>("H2HWaitForGameComplete-PuttingRollCamera");
    else
        camera = cameraMgr->CreateSequence<BallFlightCameraSequence>("H2HWaitForGameComplete-BallFlightCamera");
    if (watchModeUI) watchModeUI->forceRemoveMessage();
    showFlag();
    film(camera);
}

// From behind the opponent's ball, towards the probable aim.
void WaitForGameCompleteState::filmNextShot() {
    const Vec3 aim = ShotSetupManager::instance()->findInitialAimerPosition(*opponentGolfer, true);
    // Written into the opponent's own shot setup, where it stays until something else sets the
    // aim.
    opponentGolfer->shotSetupData->aimPosition = computePositionOnGround(aim);
    GolfCameraSequence* camera = nullptr;
    if (opponentGolfer->isPutting())
        camera = cameraMgr->CreateSequence<PuttingSwingCameraSequence>("H2HWaitForGameComplete-PrePuttingSwingCamera");
    else
        camera = cameraMgr->CreateSequence<SwingCameraSequence>("H2HWaitForGameComplete-PreSwingCamera");
    camera->transitionType = CamTransitionType::FADEIN;
    camera->enableQuickTransition = true;
    showFlag();
    film(camera);
}

void WaitForGameCompleteState::showFlag() {
    // Judged for the opponent, not for the local golfer, and left alone if no mode is running.
    if (auto* mode = GolfGameModeBaseDriver::running()) mode->setFlagVisibility(opponentGolfer.get());
}

// --- what is told about the opponent

void WaitForGameCompleteState::showProfile() {
    auto* users = UserInfoManager::instance();
    if (!users) return;
    users->getSocialUserInfoData(opponentUserId)
        .then(this,
              [this, number = entry()](const SocialUserInfo& info) {
                  // The answer may come after the state was left or entered anew, perhaps for
                  // another opponent. The entry number taken at the request tells such a late
                  // answer apart.
                  if (isCurrentEntry(number) && watchModeUI) watchModeUI->setWatchInfo(info);
              })
        .ifPossible();  // the name stays empty
}

void WaitForGameCompleteState::onShotResultsComplete(Ball& played, HoleResult holeResult,
                                                     const ShotResultEvents::Data& data, int shotNumber) {
    // Results of all balls arrive here. The local player's own ball only updates a count; the
    // opponent's also brings a message.
    if (ball == &played) numStrokesTakenByUser = shotNumber;
    if (!opponentGolfer || opponentGolfer->ball != &played) return;
    numStrokesTakenByOpponent = shotNumber;
    showPostShotMessage(holeResult, data, shotNumber);
}

void WaitForGameCompleteState::showPostShotMessage(HoleResult holeResult, const ShotResultEvents::Data& data,
                                                   int shotNumber) {
    if (!watchModeUI) return;
    if (dynamic_cast<FadeOutCameraSequence*>(cameraSequence.get())) {
        cameraSequence->cancelSequence();  // it ends in black, where nobody could read this
        // Cancelling may or may not have reported the end already. Either way cameraDone() runs
        // once, and with it the flag and the profile appear.
        if (!isCameraDone) cameraDone();
    }
    const Ball& played = *opponentGolfer->ball;
    // Data of another kind, or none, gives a null pointer and so false.
    const bool isTiebreaker = dynamic_cast<const H2HTieBreakerData*>(data.get());
    PostShotMessage message;
    message.holdTime = HOLD_TIME;
    // The two texts depend on different balls. If the local player has holed out and the opponent
    // has not, only the distance is shown; if the opponent has holed out and the local player has
    // not, only the result.
    if (!ball || !ball->shotResultsData->isBallInCup)
        message.resultMessage = GolfTextUtil::getLieText(played, holeResult, shotNumber, isTiebreaker);
    if (!played.shotResultsData->isBallInCup) {
        const float feet = played.distanceToOuterLip();
        const std::string distance = TerrainUtils::isGreen(played.currentTerrainUnderBall())
                                         ? GolfTextUtil::getPuttingFormattedDistance(feet, false)
                                         : GolfTextUtil::getFormattedDistance(feet, false);
        message.distanceMessage = translate("game", "message.distance-to-hole", {{"distance", distance}});
    }
    // Set before the interface is called, and update() waits as long as it exists. If another
    // result comes meanwhile, the interface kills the earlier sequence, so the old promise cannot
    // clear the new one.
    postShotPromise = Promise<>("an opponent's result");
    watchModeUI->showPostShotMessage(*postShotPromise, message).done(this, [this] { postShotPromise.reset(); });
}

// --- its interface

void WatchModeUI::describe(Fields<WatchModeUI>& f) {
    f.inherit<BaseGameStateUI>();
    f("watchModeMsg", &WatchModeUI::watchModeMsg);
    f("bottomText", &WatchModeUI::bottomText);
    f("shotResultMessage", &WatchModeUI::shotResultMessage);
    f("shotDistance", &WatchModeUI::shotDistance);
    // A blueprint may lack this button, and then both of its getters return null.
    f.optional("mainButton", &WatchModeUI::mainButton);
}

void WatchModeUI::created() {
    BaseGameStateUI::created();
    if (!world().part<Blueprints>().isPreview) cleanUp();
}

Label* WatchModeUI::getMainButtonText() const {
    // Inactive nodes are searched too, since the button may still be hidden when its text is set.
    return mainButton ? mainButton->node().findBelow<Label>(Inactive::Include) : nullptr;
}

void WatchModeUI::setWatchInfo(const SocialUserInfo& socialUserInfo) {
    MessagePlate(bottomText).setText(translate("game", "watch.watching-player", {{"name", socialUserInfo.name}}));
}

void WatchModeUI::showPreShotMessage(const PreShotMessage& shotMessage) {
    constexpr float small = 0.7f, large = 1.2f;
    preShotSequence.kill();
    const MessagePlate plate(watchModeMsg);
    plate.setText(shotMessage.message);
    plate.setAlpha(0);
    plate.setScale(small);
    Sequence steps;
    steps.then(plate.scaleTo(this, large, SHOW_HIDE_MESSAGE_LENGTH)).with(plate.fadeTo(this, 1, HIDE_DURATION));
    steps.then(plate.scaleTo(this, 1, SHOW_HIDE_MESSAGE_LENGTH));
    // The fade is taken off the hold time, never below 0. With a hold of 2 s the plate grows and
    // settles until 0.6 s, waits 1.8 s, shrinks from 2.4 s to 2.6 s and fades in the last 0.1 s.
    steps.wait(std::max(Seconds(shotMessage.holdTime) - HIDE_DURATION, Seconds(0)));
    // Read before the shrinking is added, because that makes the sequence longer.
    const Seconds leaves = steps.length();
    steps.then(plate.scaleTo(this, small, HIDE_DURATION));
    steps.at(leaves + HIDE_DURATION / 2, plate.fadeTo(this, 0, HIDE_DURATION / 2));
    preShotSequence = steps.onRealTime();
}

Promise<> WatchModeUI::showPostShotMessage(const Promise<>& watchModePromise, const PostShotMessage& shotMessage) {
    postShotSequence.kill();
    MessagePlate(watchModeMsg).setAlpha(0);
    const MessagePlate result(shotResultMessage), distance(shotDistance);
    result.setText(shotMessage.resultMessage);
    distance.setText(shotMessage.distanceMessage);
    result.setAlpha(0);
    distance.setAlpha(0);
    // A hold of 3 s gives 3.1 s here, and the fade of 0.1 s ends at 3.2 s. The lower limit keeps
    // the fade-out from starting before the fade-in is over.
    const Seconds leaves = std::max(Seconds(shotMessage.holdTime), HIDE_DURATION) + HIDE_DURATION / 2;
    Sequence steps;
    steps.then(result.fadeTo(this, 1, HIDE_DURATION)).with(distance.fadeTo(this, 1, HIDE_DURATION));
    steps.at(leaves, result.fadeTo(this, 0, HIDE_DURATION / 2));
    steps.at(leaves, distance.fadeTo(this, 0, HIDE_DURATION / 2));
    postShotSequence = steps.onRealTime();
    postShotSequence.onComplete(this, [watchModePromise] { watchModePromise.resolve(); });
    return watchModePromise;
}

void WatchModeUI::forceRemoveMessage() {
    if (!preShotSequence.isActive() || !postShotSequence.isActive()) return;
    // Finished, not killed: the labels reach the end of their fade and the promise of the result
    // resolves. After a kill the waiting state would still hold it.
    preShotSequence.finish();
    postShotSequence.finish();
}

void WatchModeUI::cleanUp() {
    preShotSequence.kill();
    postShotSequence.kill();
    for (auto& label : {watchModeMsg, bottomText, shotResultMessage, shotDistance}) MessagePlate(label).setText("");
}

}
