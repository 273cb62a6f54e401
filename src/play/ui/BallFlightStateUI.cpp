/*
 * Turns the outcome of a swing into short texts and holds the state open while they are read. The
 * swing event stores the quality text ahead of the flight; onEnterState then finds the golfer,
 * clears the plates and shows that text. When the mode reports the result,
 * determineShotResultMessages picks up to three lines, which come in along one sequence whose end
 * settles uiCanExitPromise. Exit and unload both run cleanup, so its steps must bear being
 * repeated.
 */
#include "play/ui/BallFlightStateUI.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "physics/ground/TerrainUtils.h"
#include "play/input/Golfer.h"
#include "play/modes/GameModeBaseDriver.h"
#include "play/states/GolfGameState.h"
#include "play/ui/GolfTextUtil.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

namespace {

const ComponentClass<BallFlightStateUI> ballFlightStateUIClass("BallFlightStateUI");

constexpr Seconds resultTime = 3s;    // for which a result stays at least
constexpr Seconds resultLead = 1.1s;  // the part of it before the first line appears
constexpr Seconds qualityTime = 2s, fadeTime = 0.2s, entranceTime = 0.3s;
constexpr float entranceWay = 100;  // units

std::string message(const char* key, const Replacements& replacements = {}) {
    return translate("game", std::string("message.") + key, replacements);
}

// How far the ball was driven. Empty unless it was a tee shot with a long club.
std::string driveDistance(const Ball& ball) {
    const auto& setup = ball.shotSetupData;
    // The setup is tested first because it may be absent. A shot from the tee with an iron gives
    // an empty text, and so does a second shot with a wood.
    const bool isDrive =
        setup && setup->IsTeeShot && (setup->clubParameters.name == "Driver" || setup->clubParameters.name == "Wood");
    return isDrive ? GolfTextUtil::getFormattedDistance(ball.shotResultsData->totalDistance, false) : "";
}

}

void BallFlightStateUI::describe(Fields<BallFlightStateUI>& f) {
    f.inherit<BaseGameStateUI>();
    f("infoField", &BallFlightStateUI::infoField);
    f("shotResultMessage", &BallFlightStateUI::shotResultMessage);
    f("swingQualityMessage", &BallFlightStateUI::swingQualityMessage);
    f.optional("waitingForServerMessage", &BallFlightStateUI::waitingForServerMessage);
    f("shotDistance", &BallFlightStateUI::shotDistance);
    f("topShotMessage", &BallFlightStateUI::topShotMessage);
    f.optional("toggleCameraTip", &BallFlightStateUI::toggleCameraTip);
}

void BallFlightStateUI::created() {
    BaseGameStateUI::created();
    // Subscribed at creation and not on entry, because onEnterState already shows the text that
    // onSwing has stored.
    SwingEvents::current().onSwing.subscribe(this, [this](Ball&, SwingShotType shotType) { onSwing(shotType); });
    const auto* mode = GameModeManager::getCurrentGameMode();
    // The mode is asked once, so these flags hold for as long as this view exists.
    isLuckyShot = mode && mode->kind() == GameModeKind::LuckyShot;
    isMiniGolf = mode && mode->kind() == GameModeKind::MiniGolf;
}

// Keeps the quality for showSwingQuality. A swing that is neither perfect nor great gives an empty
// text, which also replaces that of the swing before.
void BallFlightStateUI::onSwing(SwingShotType shotType) {
    shotQuality = shotType;
    swingQualityText = shotType == SwingShotType::PERFECT ? translate("game", "crestal-shot")
                       : shotType == SwingShotType::GREAT ? translate("game", "great-shot")
                                                          : "";
}

void BallFlightStateUI::onEnterState() {
    auto* state = dynamic_cast<GolfGameState*>(gameState.get());
    // If the state is of another kind there is no golfer, and the messages for quality, server and
    // result all return early.
    golfer = state ? state->getGolfer() : nullptr;
    // The plates are cleared before the quality is shown; the other way round its text would
    // vanish at once.
    for (auto& label : {shotResultMessage, shotDistance, swingQualityMessage, topShotMessage, toggleCameraTip,
                        waitingForServerMessage})
        MessagePlate(label).setActive(false);
    showSwingQuality();
    auto& results = ShotResultEvents::current().onShotResultsComplete;
    // Dropped before it is made again, so that entering twice in a row does not handle one result
    // twice.
    results.unsubscribe(this);
    results.subscribe(this, [this](Ball& ball, HoleResult result, const ShotResultEvents::Data& data, int number) {
        onShotResultsComplete(ball, result, data, number);
    });
}

void BallFlightStateUI::showSwingQuality() {
    // The praise is for the player at this device and for full shots, not for putts or for
    // somebody else's swing.
    if (!golfer || golfer->isPutting() || !golfer->isLocal()) return;
    const MessagePlate quality(swingQualityMessage);
    quality.setText(swingQualityText);
    if (swingQualityText.empty()) return;
    quality.setAlpha(1);
    // The text stands for 2 seconds, then fades for 0.2, and the plate is switched off after about
    // 2.2 seconds.
    swingQualityTween = Sequence().onRealTime().at(qualityTime, quality.fadeTo(this, 0, fadeTime));
    swingQualityTween.onComplete(this, [quality] { quality.setActive(false); });
}

void BallFlightStateUI::showWaitingForServerText() {
    if (!golfer || !golfer->isLocal() || !waitingForServerMessage) return;
    // The earlier fade is brought to its end first. If a hide were still under way, it would
    // otherwise work against the new fade and switch off the plate just shown.
    waitingForServerTween.finish();
    const MessagePlate waiting(waitingForServerMessage);
    waiting.setText(translate("game", "alert.connection-waiting"));
    waiting.setAlpha(0);
    waitingForServerTween = Sequence().onRealTime().then(waiting.fadeTo(this, 1, fadeTime));
}

void BallFlightStateUI::hideWaitingForServerText(Seconds delay) {
    if (!golfer || !golfer->isLocal() || !waitingForServerMessage) return;
    waitingForServerTween.finish();
    const MessagePlate waiting(waitingForServerMessage);
    // The note remains for the given delay before it fades: with a delay of 1 second it is gone
    // after 1.2.
    waitingForServerTween = Sequence().onRealTime().at(delay, waiting.fadeTo(this, 0, fadeTime));
    waitingForServerTween.onComplete(this, [waiting] { waiting.setActive(false); });
}

bool BallFlightStateUI::showsInfo() const { return infoField && infoField->node().isActiveInTree(); }
void BallFlightStateUI::setInfoText(const std::string& info) { infoField->setText(info); }
void BallFlightStateUI::setCameraTip(bool isTappable) { MessagePlate(toggleCameraTip).setActive(isTappable); }

// Appears with the next frame: the cameras cut in this one.
void BallFlightStateUI::show(const ViewPromise& showPromise, bool reverseAnimation) {
    // Kept in a member so that cleanup can stop it if the state ends before that frame comes.
    ballFlightTween = Sequence().onRealTime();
    ballFlightTween.onComplete(
        this, [this, showPromise, reverseAnimation] { BaseGameStateUI::show(showPromise, reverseAnimation); });
}

void BallFlightStateUI::onShotResultsComplete(Ball& ball, HoleResult holeResult, const ShotResultEvents::Data& data,
                                              int shotNumber) {
    // Other balls may be reported by the same event; the one that counts belongs to the golfer of
    // the entered state.
    if (!golfer || golfer->ball != &ball) return;
    // The first shot begins a new hole, so the green may be announced again. This must come before
    // the messages are chosen, as a tee shot can land on the green.
    if (shotNumber == 1) ignoreOnTheGreen = false;
    // Holds its own copy of the promise, so the late call settles the one that belonged to this
    // result. One that is already settled is left alone.
    auto leave = [promise = uiCanExitPromise] {
        if (promise) promise->resolveIfPending();
    };
    if (ball.shotResultsData->isBallInCup && !data) return leave();  // the effect at the cup shows it

    // Called once for a result, because choosing the texts also plays crowd sounds and may set
    // ignoreOnTheGreen.
    const Messages messages = determineShotResultMessages(ball, holeResult, data.get(), shotNumber);
    resultTween.kill();
    resultTween = Sequence().onRealTime();
    // An empty text is still set, which removes what the last result left there, but it gets no
    // entrance.
    auto enter = [this](const Ref<Label>& label, const std::string& text, Seconds from) {
        const MessagePlate plate(label);
        plate.setText(text);
        if (text.empty()) return;
        plate.setAlpha(0);
        resultTween.at(from, plate.fadeTo(this, 1, entranceTime)).with(plate.riseFrom(this, entranceWay, entranceTime));
    };
    enter(shotResultMessage, messages.result, 0.1s);
    enter(shotDistance, messages.distance, 0s);
    enter(topShotMessage, messages.topShot, 0s);
    if (!messages.result.empty()) GameSoundManager::play(SoundClipTypes::GP_ShotResult);
    // The wait is 3 - 1.1 = 1.9 seconds with a result line and the full 3 without one. The exit is
    // allowed after it, so a result with no text still lets the state end.
    resultTween.wait(messages.result.empty() ? resultTime : resultTime - resultLead).onComplete(this, leave);
}

// The first case that fits wins. Tie-breaker and approach shot come before the sunk ball because
// they word that case themselves, and the place where the ball lies is what remains.
BallFlightStateUI::Messages BallFlightStateUI::determineShotResultMessages(const Ball& ball, HoleResult holeResult,
                                                                           const ShotResultData* data, int shotNumber) {
    const auto& results = *ball.shotResultsData;
    // A lucky shot gets no text at all. Mini golf gets one when the ball went out of bounds or
    // into a hazard.
    if (isLuckyShot || (isMiniGolf && !results.isOutOfBound && !results.isInHazard())) return {};
    if (dynamic_cast<const H2HTieBreakerData*>(data)) return ofTieBreaker(ball, holeResult, shotNumber);
    if (auto* approach = dynamic_cast<const ApproachShotData*>(data)) return ofApproachShot(ball, *approach);
    if (results.isBallInCup) return ofSunkBall(holeResult, data);
    Messages messages = ofPlace(ball, holeResult, data, shotNumber);
    if (GolfTextUtil::isBadTeeShot(ball, shotNumber)) GameSoundManager::play(SoundClipTypes::GP_CrowdNegative);
    return messages;
}

BallFlightStateUI::Messages BallFlightStateUI::ofTieBreaker(const Ball& ball, HoleResult holeResult,
                                                            int shotNumber) const {
    if (ball.shotResultsData->isBallInCup) return {.result = message("in-the-cup")};
    const TerrainType terrain = ball.currentTerrainUnderBall();
    const float distance = ball.distanceToOuterLip();
    // On the green the distance takes the format for putts, elsewhere the one for longer shots.
    const std::string text = TerrainUtils::isGreen(terrain) ? GolfTextUtil::getPuttingFormattedDistance(distance, false)
                                                            : GolfTextUtil::getFormattedDistance(distance, false);
    // One crowd sound at the most: a green reached in regulation rules out the groan for a bad tee
    // shot.
    if (GolfTextUtil::isGreenInRegulation(ball, holeResult, terrain))
        GameSoundManager::play(SoundClipTypes::GP_CrowdPositiveNormal);
    else if (GolfTextUtil::isBadTeeShot(ball, shotNumber))
        GameSoundManager::play(SoundClipTypes::GP_CrowdNegative);
    return {.result = GolfTextUtil::getLieText(ball, holeResult, shotNumber, true),
            .distance = message("distance-to-hole", {{"distance", text}})};
}

BallFlightStateUI::Messages BallFlightStateUI::ofApproachShot(const Ball& ball, const ApproachShotData& data) const {
    Messages messages;
    // No line for the top shots if the quantity is below 1.
    if (data.topX >= 1)
        messages.topShot = translate("battle", "ingame-top-shot", {{"quantity", std::to_string(data.topX)}});
    const bool isSunk = ball.shotResultsData->isBallInCup;
    const auto format = isSunk ? NumberFormat::Thousands : NumberFormat::Plain;
    messages.result = message(isSunk ? "in-the-cup-points" : "points-scored", {{"score", toText(data.score, format)}});
    // A sunk ball has no distance left, so that line stays empty for it.
    if (!isSunk)  // in the unit of the battle's results
        messages.distance = GolfTextUtil::getPuttingFormattedDistance(ball.distanceToOuterLip(), false);
    return messages;
}

static std::string tieBreakerPoints(const ShotResultData* data) {
    // Empty when the data is of another kind, or null, or carries no points, so callers can append
    // the result without a test.
    auto* regulation = dynamic_cast<const GIRData*>(data);
    return regulation && regulation->tieBreakerScore > 0
               ? message("tb-points", {{"points", std::to_string(regulation->tieBreakerScore)}})
               : "";
}

BallFlightStateUI::Messages BallFlightStateUI::ofSunkBall(HoleResult holeResult, const ShotResultData* data) const {
    if (dynamic_cast<const TutorialShotData*>(data)) return {.result = message("nice-putt")};
    const std::string points = tieBreakerPoints(data);
    // The points text may open with a separator meant to follow a distance. A text like " / 5
    // points" is cut at index 3 and leaves "5 points". If nothing but spaces and slashes is found,
    // the index is npos, and substr would throw on it.
    const std::size_t begin = points.find_first_not_of(" /");  // without a distance before it
    return {.result = GolfTextUtil::getHoleResultText(holeResult),
            .distance = begin == std::string::npos ? "" : points.substr(begin)};
}

BallFlightStateUI::Messages BallFlightStateUI::ofPlace(const Ball& ball, HoleResult holeResult,
                                                       const ShotResultData* data, int shotNumber) {
    const TerrainType terrain = ball.currentTerrainUnderBall();
    const auto& results = *ball.shotResultsData;
    auto cheer = [](bool isGood) {
        if (isGood) GameSoundManager::play(SoundClipTypes::GP_CrowdPositiveNormal);
    };
    // Comes before the terrain, since the ball is played again from the same place. If both flags
    // are set, the water is named.
    if (results.isOutOfBound || results.isInHazard())
        return {.result = message(results.isInHazard() ? "in-water" : "out-of-bounds"),
                .distance = message("same-place-again")};
    if (TerrainUtils::isRough(terrain)) return {.result = message("in-rough")};
    if (TerrainUtils::isSand(terrain)) return {.result = message("in-sand")};
    const bool isTutorial = dynamic_cast<const TutorialShotData*>(data);
    // Stands before the test for the green, so that a tutorial putt does not use up the one
    // announcement of the green.
    if (isTutorial && ball.shotSetupData->IsPutting()) return {};  // the tutorial gives advice already
    if (TerrainUtils::isGreen(terrain)) {
        // The exchange reads the old value and sets the new one in a single step: the first ball
        // on the green finds false and gets its text, later ones on the hole find true and get
        // none.
        if (std::exchange(ignoreOnTheGreen, true)) return {};
        auto* regulation = dynamic_cast<const GIRData*>(data);
        // A tee shot on the green is called "on-green", not in regulation. For later shots the
        // mode's own verdict counts if it sent one; otherwise it is worked out from the ball.
        const bool isInRegulation =
            shotNumber != 1 && (regulation ? regulation->gir == GreenInRegulationType::SUCCEEDED
                                           : GolfTextUtil::isGreenInRegulation(ball, holeResult, terrain));
        // In the tutorial the crowd cheers for the green whether or not it was reached in
        // regulation.
        cheer(isInRegulation || isTutorial);
        // The points follow the distance directly and bring their own separator.
        return {.result = message(isInRegulation ? "green-in-reg" : "on-green"),
                .distance = GolfTextUtil::getPuttingFormattedDistance(ball.distanceToOuterLip(), false) +
                            tieBreakerPoints(data)};
    }
    if (terrain == TerrainType::Fairway) {
        const bool isInRegulation = GolfTextUtil::isFairwayInRegulation(ball, terrain, shotNumber);
        cheer(isInRegulation);
        return {.result = message(isInRegulation ? "fairway-in-reg" : "on-fairway"), .distance = driveDistance(ball)};
    }
    if (terrain == TerrainType::Fringe) return {.result = message("on-fringe"), .distance = driveDistance(ball)};
    // Other ground gets no text.
    return {};
}

void BallFlightStateUI::beginUnload(const ViewPromise& unloadPromise) {
    // Before the base class unloads, so that no tween or result still reaches the labels while
    // they go.
    cleanup();
    BaseGameStateUI::beginUnload(unloadPromise);
}

void BallFlightStateUI::cleanup() {
    // These two are finished so that their plates reach their last state. The two below are
    // killed, because their ends would show the view or settle the exit for a state already left.
    swingQualityTween.finish();
    waitingForServerTween.finish();
    ballFlightTween.kill();
    resultTween.kill();
    golfer = nullptr;
    shotQuality = SwingShotType::NORMAL;
    ShotResultEvents::current().onShotResultsComplete.unsubscribe(this);
}

}
