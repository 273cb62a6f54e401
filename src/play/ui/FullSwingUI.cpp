/*
 * Turns the drag of a finger into power, curl and accuracy and hands them to the launcher. pull()
 * reads the finger's place through pullOf(), moves the ball, reports the curl and, once the pull
 * is long enough, shows the meter and swings the needle. letGo() then launches with the pull that
 * getFinalPull() picks, or puts all back through resetShot(). Length gives the power, the step
 * aside the curl, and the needle's angle the accuracy. In a replay the needle's speed and position
 * come in through the two update methods for its events.
 */
#include "play/ui/FullSwingUI.h"

#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "play/input/Golfer.h"
#include "play/modes/GameModeBaseDriver.h"
#include "play/states/SwingState.h"
#include "play/ui/AimSwingStateUI.h"
#include "play/ui/ShotTutorials.h"
#include "play/ui/SwingArc.h"
#include "play/ui/TutorialBox.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<FullSwingUI> fullSwingUIClass("FullSwingUI");

namespace {

constexpr float sameInput = 1e-5f;
constexpr float evenPower = 0.001f;        // this near to 0 the ball reaches the aim
constexpr float powerRange = 400;          // units from no power to all of it, without the dead zone
constexpr float stripe = 50;               // units
constexpr float arcRange = 50;             // degrees to each side
constexpr float mostTilt = 14;             // degrees of the arc, for full curl
constexpr float leastRoundTrip = 0.1f;     // seconds
constexpr double swingHeldBefore = 0.085;  // the swing counts as it was that many seconds before the ball was let go
constexpr Seconds buttonInTime{0.3}, buttonOutTime{0.15};
constexpr float buttonWay = 450;  // units; off the widest canvas, too

// The dead zone is cut out of the scale, so power grows from 0 at its edges without a jump. With a
// zone of 20, pulls from 480 to 520 give 0, a pull of 80 gives (-420 + 20) / 400 = -1, and the
// longest, 600, gives (100 - 20) / 400 = 0.2.
float powerOf(float pulled, float deadZone) {
    const float off = pulled - FullSwingUI::PULL_BACK_AREA;
    if (std::abs(off) <= deadZone) return 0;
    return (off - std::copysign(deadZone, off)) / powerRange;
}
bool reachesAim(float power) { return std::abs(power) <= evenPower; }

// 0 at full power, 1 at the end of the strip.
float beyondFull(float pulled) {
    return std::max(pulled - FullSwingUI::PULL_BACK_AREA, 0.0f) /
           (FullSwingUI::longestPull - FullSwingUI::PULL_BACK_AREA);
}

}

void FullSwingUI::describe(Fields<FullSwingUI>& f) {
    f.inherit<BallPullUI>();
    f("accuracyRect", &FullSwingUI::accuracyRect);
    f("needle", &FullSwingUI::needle);
    f("buttonUIRect", &FullSwingUI::buttonUIRect);
    f("shotUIanimator", &FullSwingUI::shotUIanimator);
    f("aimButton", &FullSwingUI::aimButton);
    f("arc", &FullSwingUI::arc);
    f("stripes", &FullSwingUI::stripes);
    f("powerField", &FullSwingUI::powerField), f("figure", &FullSwingUI::figure);
    f("rule", &FullSwingUI::rule);
    f.method("handleAimButton", &FullSwingUI::handleAimButton);
}

void FullSwingUI::created() {
    BallPullUI::created();
    swingTutorialController = node().get<SwingTutorialController>();
    // On long screens the window for the ball's spin would cover half of the figure.
    hear<BallAdjustBeginEvent>(this, [this](const auto&) { figure->fadeTo(0, buttonOutTime); });
    hear<BallAdjustEndEvent>(this, [this](const auto&) { figure->fadeTo(1, buttonOutTime); });
}

void FullSwingUI::onEnterState() {
    BallPullUI::onEnterState();
    aimButton->setInteractable(!inReplayMode);
    // A ball may forgive a little: up to the end of this zone it flies as straight as from the very middle.
    const float sweetSpot = launcher->getGolfer()->getBallStat(BallStatType::SwingSweetSpot);
    // At a sweet spot of 0 the inner zone is the plain tolerance, at 1 it is the whole arc. Both
    // zones are shares of accuracy and become degrees here: 0.24 * 50 = 12.
    arc->setZones((sweetSpot + SwingState::TOLERANCE * (1 - sweetSpot)) * arcRange, MAX_ACCURACY_DEAD_ZONE * arcRange);
    buttonUIRect->node().setActive(!isTutorialMode);
    rule->setActive(!isTutorialMode && !inReplayMode && !isLearned(Gesture::Swing));
    currentAccuracy = currentCurl = 0;
    // Makes updateNeedleSpeed() publish the attributes on entry even if they are the same as for
    // the last shot; otherwise it would keep quiet.
    needleAttributes.setDirty();
    updateNeedleSpeed();
    resetShot();
}

void FullSwingUI::onExitState() {
    BallPullUI::onExitState();
    if (!isTutorialMode) return;
    swingTutorialController->turnOffReleaseBall();
    swingTutorialController->setState(SwingTutorialState::NONE);
}

// --- the gesture

void FullSwingUI::pullBegan() {
    handleAccuracyChange(0);
    handleCurlChange(0);
    resetNeedle();
    showAimButton(false);
    UISounds::playSfx("GP_SwingBegin");
}

FullSwingUI::Pull FullSwingUI::pullOf(const Vec2& start, const Vec2& now) const {
    // A finger above its start counts as no pull, and one beyond the strip as the longest.
    const float length = std::clamp(start.y - now.y, 0.0f, longestPull);
    // The further the ball is pulled, the further aside it can go for curl.
    const float room = MAX_PULL_BACK_WIDTH * launcher->getMaxCurl() * length / PULL_BACK_AREA;
    // With a getMaxCurl() of 1 and a pull of 250, room is 300 * 250 / 500 = 150, so the ball stops
    // 170 units to either side.
    const float aside = std::clamp(now.x, -CURL_DEAD_ZONE - room, CURL_DEAD_ZONE + room);
    // With hardly any room, as when the pull begins or no curl is allowed, the division below
    // would be by almost zero, so curl stays 0. Its sign is the reverse of the side: with a room
    // of 150, 95 units to the right give -(95 - 20) / 150 = -0.5.
    const bool isCurled = room >= sameInput && std::abs(aside) > CURL_DEAD_ZONE;
    return {length, aside, powerOf(length, isTutorialMode ? TUTORIAL_POWER_DEAD_ZONE : POWER_DEAD_ZONE),
            isCurled ? -(aside - std::copysign(CURL_DEAD_ZONE, aside)) / room : 0};
}

// In the tutorial the meter comes only at full power. Otherwise it comes as soon as the pull gives
// any, which is from 80 units on.
bool FullSwingUI::showsMeter(float power) const { return isTutorialMode ? reachesAim(power) : power >= -1; }

void FullSwingUI::pull(const Vec2& start, const Vec2& now) {
    updateNeedleSpeed();
    const Pull pulled = pullOf(start, now);
    currentPull = pulled;
    ball->element().setAnchoredPosition({pulled.aside, -pulled.length});
    showPull(pulled.length, reachesAim(pulled.power) ? PowerState::PERFECT
                            : pulled.power < 0       ? PowerState::UNDER
                                                     : PowerState::OVER);
    handleCurlChange(pulled.curl);

    if (isTutorialMode) followInTutorial();
    const auto isFarEnough = [&](const Vec2& place) { return showsMeter(pullOf(start, place).power); };
    // The finger may have passed the mark between two frames. While the meter is still hidden,
    // secondsSince() looks for that moment, so that the needle starts from it and not from this
    // frame.
    showMeter(showsMeter(pulled.power), isMeterShown ? 0 : secondsSince(isFarEnough));
    accuracyRect->node().setLocalAngles({0, 0, -pulled.curl * mostTilt * launcher->getMaxCurl()});
    if (!isMeterShown) return;
    // The needle's speed depends on the pull, which has changed since the last frame: the average of both counts.
    const auto before = heldBefore(world().time.realDelta - secondsSinceEnd());
    // Without an earlier place the present length is used twice, and the average is just its own
    // value.
    const float lengthBefore = before ? pullOf(start, *before).length : pulled.length;
    const float tooFar = (beyondFull(pulled.length) + beyondFull(lengthBefore)) / 2;
    // Speed here is the time of a round trip, so a smaller number is faster. With 2 seconds, a
    // haste of 1 and a pull of 550 in both frames, tooFar is 0.5 and the trip takes 1.5 seconds.
    // The lower bound keeps the time above zero.
    moveNeedle(std::max(needleAttributes.getNeedleSpeed() - tooFar * overPowerHaste(), leastRoundTrip));
}

void FullSwingUI::followInTutorial() {
    swingTutorialController->setState(reachesAim(currentPull.power) ? SwingTutorialState::RELEASE_BALL
                                                                    : SwingTutorialState::CENTER_BALL);
    // A very short pull gives less than -1, because the dead zone is added to what is missing:
    // with no pull, (-500 + 45) / 400 is about -1.14.
    swingTutorialController->currentPower = std::max(currentPull.power, -1.0f);
    swingTutorialController->currentAccuracy = currentAccuracy;
}

void FullSwingUI::letGo() {
    const std::optional<Pull> last = getFinalPull();
    // Both the pull that counts and the present one need power, so a player can call the shot off
    // by pushing the ball back before letting go. The tutorial accepts nothing but full power.
    const bool isShot =
        last && (isTutorialMode ? reachesAim(last->power) : last->power > -1 && currentPull.power >= -1);
    if (isShot) return launchBall(*last);
    resetShot();
    hintDelay.finish();  // the hand shows at once how far to pull
}

void FullSwingUI::launchBall(Pull last) {
    // Must come before the grade is worked out, because stopNeedle() corrects currentAccuracy. In
    // a replay, updateNeedlePosition() has already set it.
    if (!inReplayMode) stopNeedle();
    endPull();
    close();
    const SwingShotType grade = SwingState::determineSwingShotType(last.power, currentAccuracy);
    shotUIanimator->setInteger(parameterId("shot"), int(grade == SwingShotType::PERFECT ? ShotResult::PERFECT
                                                        : grade == SwingShotType::GREAT ? ShotResult::GOOD
                                                                                        : ShotResult::NORMAL));
    if (!inReplayMode && reachesAim(last.power) && grade != SwingShotType::NORMAL) learn(Gesture::Swing);
    if (isTutorialMode)
        AnalyticsUtils::post(
            "ftue-step-complete",
            {{"WHAT", "swing-tutorial-complete"}, {"TRIES", swingTutorialController->numTries}, {"MODE", "ftue"}});
    // The pull that counts may be older than the one last shown, so the launcher is told its curl
    // and power anew before the launch.
    handleCurlChange(last.curl);
    launcher->handlePowerChange(last.power);
    launcher->launchBall(last.power, currentAccuracy, last.curl);  // last: the mode may leave the state at once
}

void FullSwingUI::resetShot() {
    endPull();
    stopTimers();
    currentPull = {};
    shotUIanimator->setInteger(parameterId("shot"), int(ShotResult::NONE));
    // Hiding the meter doesn't turn the needle back, and nothing happens here if it was hidden
    // already, so the needle is reset separately.
    showMeter(false);
    resetNeedle();
    bringBallBack(Meanwhile::Wait, [this](Vec2 place) { showPull(-place.y, PowerState::OFF); });
    waitForFinger();
}

void FullSwingUI::waitForFinger() {
    showAimButton(!isTutorialMode);
    if (inReplayMode) return;
    if (isTutorialMode) return swingTutorialController->setState(SwingTutorialState::DRAG_BALL);
    // Kept in hintDelay so that stopTimers() can cancel it and letGo() can bring it on early.
    hintDelay = callLater(this, hintTime, [this] { swingTutorialController->toggleDragHint(true); }).onRealTime();
}

void FullSwingUI::stopTimers() {
    hintDelay.kill();
    if (!isTutorialMode) swingTutorialController->toggleDragHint(false);
}

void FullSwingUI::handleAimButton() {
    // The press does nothing in a state that can't go to aiming, where the cast gives null, or
    // while the ball is pulled.
    if (auto* aimer = dynamic_cast<IAimer*>(gameState.get()); aimer && launcher && !isPulled()) aimer->gotoAim();
}

// --- power, accuracy, curl

std::optional<FullSwingUI::Pull> FullSwingUI::getFinalPull() const {
    if (PlayParts::isPlayingBattle()) return currentPull;  // in a battle the last moment counts
    // If the ball wasn't held that long, there is no place to read, and the empty result makes
    // letGo() treat the touch as no shot.
    const auto place = heldBefore(swingHeldBefore), start = pullStart();
    return place && start ? std::optional(pullOf(*start, *place)) : std::nullopt;
}

void FullSwingUI::handleAccuracyChange(float accuracy) {
    // Tiny changes are dropped, so a needle or finger at rest doesn't tell the animator and the
    // launcher the same thing in every frame.
    if (std::abs(accuracy - currentAccuracy) <= sameInput) return;
    currentAccuracy = accuracy;
    // The animator's scale goes from 0 to 1: accuracy -1 becomes 0, the middle 0.5, and 1 stays 1.
    shotUIanimator->setFloat(parameterId("angle"), (accuracy + 1) * 0.5f);
    launcher->handleAccuracyChange(accuracy, MIN_ACCURACY_DEAD_ZONE, MAX_ACCURACY_DEAD_ZONE);
}

void FullSwingUI::handleCurlChange(float curl) {
    if (std::abs(curl - currentCurl) <= sameInput) return;
    currentCurl = curl;
    launcher->handleCurlChange(launcher->getMaxCurl() * curl);
}

// --- the needle

void FullSwingUI::updateNeedleSpeed() {
    // In a replay updateNeedleAttributes() supplies these numbers, and the launcher's own would
    // overwrite them.
    if (inReplayMode) return;
    needleAttributes.setNeedleSpeed(launcher->getNeedleSpeed());
    needleAttributes.setOverShootNeedleSpeedAdditive(
        launcher->getGolfer()->getBallStat(BallStatType::OverShootNeedleSpeed));
    needleAttributes.setOverPowerNeedleSpeedPercent(launcher->getOverPowerNeedleSpeedPercent());
    // This runs with each pull, and the dirty mark lets an event out only when there is something
    // new to tell.
    if (!needleAttributes.isDirty()) return;
    eventBus().Publish(needleAttributes);
    needleAttributes.clearDirty();
}

// The seconds by which the longest pull shortens the needle's way there and back.
float FullSwingUI::overPowerHaste() const {
    // One bonus is a share already, the other is in percent. With a round trip of 2 seconds, 0.2
    // and 30 percent make 0.5, so the haste is 1 second. The clamp keeps it within one whole round
    // trip, and a negative share slows the needle down.
    const float share =
        needleAttributes.getOverShootNeedleSpeedAdditive() + needleAttributes.getOverPowerNeedleSpeedPercent() / 100;
    return needleAttributes.getNeedleSpeed() * std::clamp(share, -1.0f, 1.0f);
}

void FullSwingUI::resetNeedle() {
    swing.reset();
    accuracyAngle = 0;
    accuracyRect->node().setLocalAngles(Vec3(0));
    needle->node().setLocalAngles(Vec3(0));
    eventBus().Publish(swing.state);
}

void FullSwingUI::moveNeedle(float roundTrip) {
    if (swing.advance(roundTrip) && !inReplayMode) eventBus().Publish(swing.state);
    const float angle = swing.angle();
    // accuracyAngle still holds the angle of the last call here. showNeedle() overwrites it, so it
    // has to stay at the end.
    if (Needle::isAboutToPassMiddle(accuracyAngle, angle)) {
        shotUIanimator->setTrigger(parameterId("refresh"));
        UISounds::playSfx("GP_SwingMeterHeartbeat");
        eventBus().Publish(swing.state);
    }
    showNeedle();
}

// Puts the needle back to where it was seen when the finger lifted, which may be well before this frame.
void FullSwingUI::stopNeedle() {
    swing.goBack(secondsSinceSeen());
    swing.state.isActive = false;
    showNeedle();
    // Published after the step back, so that listeners get the corrected place together with the
    // news that the needle has stopped.
    eventBus().Publish(swing.state);
}

void FullSwingUI::showNeedle() {
    accuracyAngle = swing.angle();
    needle->node().setLocalAngles({0, 0, -accuracyAngle});
    // Degrees become a share of one side of the arc: 25 of 50 give an accuracy of 0.5.
    handleAccuracyChange(accuracyAngle / arcRange);
}

void FullSwingUI::updateNeedleAttributes(const NeedleAttributesUpdateEvent& event) {
    needleAttributes.set(event);
    pullOnce();
}

void FullSwingUI::updateNeedlePosition(const NeedlePositionUpdateEvent& event) {
    swing.state = event;
    // A needle that has stopped is only drawn, which also sets the accuracy that launchBall() uses
    // in a replay.
    event.isActive ? pullOnce() : showNeedle();
}

// --- what the player sees of it

void FullSwingUI::showMeter(bool isShown, double secondsAgo) {
    // Only a real change goes on, so calling this in each frame doesn't start the needle anew.
    if (std::exchange(isMeterShown, isShown) == isShown) return;
    shotUIanimator->setBool(parameterId("accuracy"), isShown);
    if (!isShown) return;
    handleAccuracyChange(0);
    resetNeedle();
    // Has to follow resetNeedle(), which would wipe out the head start.
    if (!inReplayMode) swing.setOff(secondsAgo);
}

void FullSwingUI::showPull(float pulled, PowerState state) {
    shotUIanimator->setInteger(parameterId("power"), int(state));
    // A pull of 120 lights the first three stripes, which begin at 0, 50 and 100.
    for (std::size_t i = 0; i < stripes.size(); ++i) stripes[i]->setAlpha(pulled > float(i) * stripe ? 1 : 0);
    // Anywhere in the dead zone the player reads 100, though a pull of 480 would come to 96. Other
    // values are rounded: 333 gives 66.6 and shows 67.
    const int percent = state == PowerState::PERFECT ? 100 : int(pulled / PULL_BACK_AREA * 100 + 0.5f);
    if (std::exchange(shownPercent, percent) == percent) return;
    std::string figure = inPercent(std::to_string(percent));
    // Makes the percent sign smaller, wherever the language puts it. The text from inPercent()
    // must contain a plain one, because replace() throws if find() has no result.
    powerField->setText(figure.replace(figure.find('%'), 1, "<size=60%>%</size>"), Marks::Read);
}

void FullSwingUI::showAimButton(bool isShown) {
    // The running move is stopped first and the new one begins where the button is now, so a quick
    // change of mind turns it around without a jump.
    aimButtonTween.kill();
    const Vec2 from = buttonUIRect->anchoredPosition(), to(isShown ? 0 : buttonWay, 0);
    aimButtonTween = tween(this, from, to, isShown ? buttonInTime : buttonOutTime,
                           [this](Vec2 place) { buttonUIRect->setAnchoredPosition(place); })
                         .ease(isShown ? Ease::outCubic : Ease::inCubic)
                         .onRealTime();
}

}
