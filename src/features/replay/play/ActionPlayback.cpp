/*
 * Plays a recorded shot by repeating the player's actions at the times at which they were made.
 * Actions become timed steps, and play, called over and over, performs the next one when the clock
 * reaches it or otherwise glides part of the way towards it. The clock is real time minus
 * startedAt, so moving startedAt is how waits are shortened and delays corrected. A shot is either
 * given whole to start or followed while its actions are still arriving, in which case the clock
 * is kept a fixed time behind the newest. Steps act on the present game state and are passed over
 * where that state is missing.
 */
#include "features/replay/play/ActionPlayback.h"

#include "core/math/MathUtil.h"
#include "engine/picture/Scenery.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/record/ReplayUserActions.h"
#include "play/input/AimMarks.h"
#include "play/states/GameState.h"
#include "play/states/PuttingState.h"
#include "play/ui/AimSwingStateUI.h"
#include "play/ui/FullSwingUI.h"
#include "play/ui/PuttingUI.h"

namespace Game {

using namespace UserActions;

static constexpr float unsteady = 0.5f;  // seconds: when steps come that much too early or late, the clock is set anew
static constexpr float longestGlide = 0.12f;  // seconds: a little more than lies between two steps of one kind
static constexpr float longestPause = 2;      // seconds: the player may have thought for longer

ActionPlayback::ActionPlayback(PlaybackMode& mode, Node& interface) : mode(mode), interface(interface) { listKinds(); }

// --- what is played

static ActionPlayback::Step stepOf(const std::shared_ptr<ReplayUserAction>& action) {
    const auto newer = action->upToDate();
    // The time comes from the recorded action even when a newer form of it is performed.
    return {newer ? newer : action, action->time};
}

// Joins several beginnings into one line of time. If the first part ends at 3 and a second begins
// at 0 again, its step at 1 is placed at 4. Actions before the first beginning are dropped.
ActionPlayback::Steps ActionPlayback::stepsOf(const ReplayShotData& shot) {
    Steps steps;
    float before = 0;  // a second beginning sets the clock back
    for (auto& action : shot.userActions) {
        const bool begins = dynamic_cast<const ShotStartedEvent*>(action.get());
        if (steps.empty() && !begins) continue;
        // The last step already contains the earlier shift, so shifts add up over further
        // beginnings.
        if (begins && !steps.empty()) before = steps.back().time;
        steps.push_back(stepOf(action));
        steps.back().time += before;
    }
    return steps;
}

template <class Action>
static auto first(ActionPlayback::Steps& steps) {
    return std::ranges::find_if(steps, [](auto& step) { return dynamic_cast<const Action*>(step.action.get()); });
}

// Takes the time of each fly-by out. With a start at 2 and an end at 7, a step at 4 moves to 2 and
// one at 8 moves to 3. The two markers are then removed, so the next round finds the next pair.
void ActionPlayback::cutFlyBys(Steps& steps) {
    for (;;) {
        const auto begin = first<FlyByStartedEvent>(steps), end = first<FlyByCompleteEvent>(steps);
        // An end that lies before its start also stops the loop, as the length would be negative.
        if (begin == steps.end() || end == steps.end() || end < begin) return;
        const float from = begin->time, length = end->time - from;
        for (auto step = begin; step != end; ++step) step->time = from;
        for (auto step = end; step != steps.end(); ++step) step->time -= length;
        // The later one goes first; erasing the earlier one would make the iterator to the later
        // one invalid.
        steps.erase(end);
        steps.erase(begin);
    }
}

void ActionPlayback::start(std::shared_ptr<const ReplayShotData> newShot, Steps newSteps) {
    shot = std::move(newShot), steps = std::move(newSteps);
    isFollowing = false;
    next = 0;
    // Makes the clock read the time of the first step at once, so there is no wait before it.
    startedAt = interface.world().time.real - (steps.empty() ? 0 : steps.front().time);
    isNeedleActive = true;
    // What an earlier shot left behind must go, or the first glide would set out from its target
    // or ball position.
    target.reset(), pulledTo.reset();
    lastTimes.clear();
    shownZoom = shownRotation = shownPan = 0;
    log.clear();
}

// Begins with an empty list and fills it from the record, which may go on growing. The flag is set
// after start, because start clears it.
void ActionPlayback::follow(std::shared_ptr<const ReplayShotData> newShot) {
    start(std::move(newShot), {});
    isFollowing = true;
    taken = 0;
    takeNew();
}

// When a shot begins a second time, all steps before that are dropped.
void ActionPlayback::takeNew() {
    const auto& actions = shot->userActions;
    // With nothing new the clock is left alone. Past this point at least one step is added, so the
    // list has a last element.
    if (taken >= actions.size()) return;
    for (; taken < actions.size(); ++taken) {
        if (dynamic_cast<const ShotStartedEvent*>(actions[taken].get())) steps.clear(), next = 0;
        steps.push_back(stepOf(actions[taken]));
    }
    // The newest step should be due after the set delay. With a delay of 1 and a newest step at
    // 10, the clock should read 9: at 9.3 it is left to run, at 9.6 it is set back to 9. Small
    // differences are let pass so that the motion doesn't jerk.
    const float due = steps.back().time - behind;
    if (std::abs(clock() - due) > unsteady) startedAt = interface.world().time.real - due;
}

// Positive when the next step is overdue: a clock at 5 and a step at 4.8 give 0.2. With no step
// waiting, the full delay is still in hand, hence the negative value.
float ActionPlayback::secondsLate() const { return next < steps.size() ? clock() - steps[next].time : -behind; }

float ActionPlayback::clock() const { return float(interface.world().time.real - startedAt); }

void ActionPlayback::catchUp() {
    // Jumps over the wait for the next step. While following, the clock is left to takeNew.
    if (!isFollowing && next < steps.size()) startedAt = interface.world().time.real - steps[next].time;
}

// Performs at most one step for each call and returns whether there is more to come. When
// following, an empty queue means waiting, until the last step taken is the completion of the
// shot.
bool ActionPlayback::play() {
    if (isFollowing) takeNew();
    if (next >= steps.size())
        return isFollowing && (steps.empty() || !dynamic_cast<const ShotCompleteEvent*>(steps.back().action.get()));
    const float now = clock(), early = steps[next].time - now;
    // A wait of 5 seconds moves the start back by 3, so that 2 remain. The glide below still uses
    // the reading from before this change.
    if (early > longestPause && !isFollowing) startedAt -= early - longestPause;
    if (early >= 0) return glide(now), true;
    // Copied, and counted before it is performed: start replaces the list, and counting afterwards
    // would skip the first step of the new shot.
    const Step step = steps[next++];  // the mode may begin another shot
    log.emplace_back(step.action->name());
    // Tells coming where the glide to the next step of this kind sets out.
    lastTimes[typeid(*step.action)] = step.time;
    if (!kinds.perform(*step.action)) mode.performOwn(*step.action);
    return true;
}

// --- what is done for each kind

void ActionPlayback::listKinds() {
    // These helpers skip the action when its state or page isn't there. The handlers below take
    // copies of them, because they are called long after this method has returned and its locals
    // are gone.
    const auto onAim = [this](auto does) {
        if (ReplayAimState* state = aim()) does(*state);
    };
    const auto onMeter = [this](auto does) {
        if (BallPullUI* ball = meter()) does(*ball);
    };
    const auto adjust = [this]() -> ShotAdjustWindowController& { return *window().getShotAdjustWindow(); };
    const auto onBalls = [adjust](auto does) {
        if (auto* page = adjust().getBallChangeController()) does(*page);
    };
    const auto onPins = [adjust](auto does) {
        if (auto* page = adjust().getPinChangeController()) does(*page);
    };

    // the way through the shot
    kinds.on<ShotStartedEvent>([this](auto&) { isNeedleActive = true; });
    kinds.on<PreShotMessageEvent>([this](auto& message) { mode.showMessage(message); });
    kinds.on<GoToAimEvent>([this](auto&) { isNeedleActive = true, mode.goToAim(); });
    kinds.on<GoToSwingEvent>([this](auto&) { isNeedleActive = true, mode.goToSwing(); });
    kinds.on<GoToPuttingEvent>([this](auto&) { isNeedleActive = true, mode.goToPutting(); });
    kinds.on<TookShotEvent>([this](auto&) { mode.takeShot(); });

    // fingers
    kinds.on<BallDragStartEvent>([this](auto& begin) { dragBegins(begin.position); });
    kinds.on<BallDragUpdateEvent>([this](auto& to) { drag(to); });
    kinds.on<BallDragEndEvent>([this](auto&) { dragEnds(); });
    kinds.on<TargetPositionUpdate>([this](auto& to) { setTarget(to); });
    kinds.on<TargetRadiusUpdate>(
        [=](auto& ring) { onAim([&](auto&) { TargetAimer::current()->setRadius(ring.radius); }); });
    kinds.on<NeedleAttributesUpdateEvent>(
        [=](auto& its) { onMeter([&](auto& ball) { ball.updateNeedleAttributes(its); }); });
    kinds.on<NeedlePositionUpdateEvent>([this, onMeter](auto& needle) {
        // The update that stops the needle is still shown, and later ones are ignored until a step
        // such as GoToSwingEvent makes the needle active again.
        if (!isNeedleActive) return;
        isNeedleActive = needle.isActive;
        onMeter([&](auto& ball) { ball.updateNeedlePosition(needle); });
    });

    // the view; the part of a step that was shown on the way there is taken off
    kinds.on<InputZoomEvent>([this, onAim](auto& step) {
        // If the step is 10 and gliding has shown 7 of it, 3 are added here. The exchange also
        // sets the count to 0 for the next step.
        onAim([&](auto& state) { state.updateCameraZoom(step.delta - std::exchange(shownZoom, 0)); });
    });
    kinds.on<InputRotationEvent>([this, onAim](auto& step) {
        onAim([&](auto& state) { state.updateCameraRotation(step.delta - std::exchange(shownRotation, 0)); });
    });
    kinds.on<InputPanEvent>([this, onAim](auto& step) {
        // Unlike zoom and rotation, a pan names the place to reach and not a difference, so it is
        // given whole and nothing is taken off.
        shownPan = 0;
        if (!MathUtil::isVectorNaN(step.delta)) onAim([&](auto& state) { state.updateCameraPan(step.delta); });
    });

    // ball and pins
    kinds.on<SelectBall>([this](auto& ball) { mode.selectBall(ball.ballId); });
    kinds.on<BallSelectedEvent>([this](auto& ball) { mode.selectBall(ball.ballId); });
    // A choice without a list of pins is passed on as an empty list.
    kinds.on<SelectPin>([this](auto& pins) { mode.selectPins(pins.pinIds.value_or(std::vector<std::string>())); });
    kinds.on<PinSelectedEvent>([this](auto& pins) { mode.selectPins(pins.pinIds); });

    // the window in which they are chosen
    kinds.on<BallAdjustBeginEvent>([this](auto&) { window().handleBallAdjustPress(true); });
    kinds.on<BallAdjustEndEvent>([this](auto&) { window().handleBallAdjustPress(false); });
    kinds.on<BallChangeBeginEvent>([=](auto&) { adjust().onBallChangeButton(); });
    kinds.on<PinChangeBeginEvent>([=](auto&) { adjust().onPinChangeButton(); });
    kinds.on<SideSpinUpdateEvent>(
        [=](auto& spin) { adjust().ballSpinAdjustController->setReplaySideSpin(spin.amount); });
    kinds.on<ForwardSpinUpdateEvent>(
        [=](auto& spin) { adjust().ballSpinAdjustController->setReplayForwardSpin(spin.amount); });
    kinds.on<SelectBallPreviewEvent>(
        [=](auto& ball) { onBalls([&](auto& page) { page.handlePreviewBallSelect(ball.ballId); }); });
    kinds.on<PreviewBallEvent>(
        [=](auto& ball) { onBalls([&](auto& page) { page.handlePreviewBall(ball.ballId, ball.opening); }); });
    kinds.on<UpdateBallSort>(
        [=](auto& sort) { onBalls([&](auto& page) { page.handleBallSort(sort.ascending, sort.sortFilterIndex); }); });
    kinds.on<BallScrollUpdatedEvent>(
        [=](auto& to) { onBalls([&](auto& page) { page.handleScrollRectPos(to.pageScroll); }); });
    kinds.on<PinPreviewEvent>(
        [=](auto& pin) { onPins([&](auto& page) { page.handlePinPreview(pin.pinId, pin.opening); }); });
    kinds.on<PinSortUpdateEvent>(
        [=](auto& sort) { onPins([&](auto& page) { page.handleSort(sort.sortFilterIndex, sort.tabIndex); }); });
    kinds.on<PinScrollUpdatedEvent>(
        [=](auto& to) { onPins([&](auto& page) { page.handleScrollRectPos(to.scrollPos); }); });
}

// --- between two steps

// Finds the next step of this kind, unless something else happens before it.
template <class Action>
ActionPlayback::Coming<Action> ActionPlayback::coming(float now) const {
    // Steps of other kinds are looked past, but one with Pace::Once ends the search, since gliding
    // beyond it would show its consequences too early.
    for (std::size_t i = next; i < steps.size() && steps[i].action->pace() != Pace::Once; ++i) {
        const auto* action = dynamic_cast<const Action*>(steps[i].action.get());
        if (!action) continue;
        const auto last = lastTimes.find(typeid(Action));
        const float before = last == lastTimes.end() ? -1 : last->second;
        // Sets out from the last step of this kind, but no earlier than longestGlide before the
        // next. With steps at 4.00 and 4.10, the clock at 4.05 gives a share of 0.5; had the last
        // been at 1.00, the glide would begin at 3.98.
        const float from = std::max(before, steps[i].time - longestGlide), way = steps[i].time - from;
        // Two steps at the same time leave no way between them, and the test avoids dividing by
        // zero.
        const float share = way > 0 ? std::clamp((now - from) / way, 0.0f, 1.0f) : 0;
        if (share > 0) return {action, share};
        break;
    }
    return {};
}

void ActionPlayback::glide(float now) {
    if (ReplayAimState* state = aim()) {
        // The stored target is not changed by gliding, so each call measures from the same
        // starting point. Before a first target has been played there is nothing to set out from.
        if (const auto [to, share] = coming<TargetPositionUpdate>(now); to && target)
            state->setTarget(lerp(target->position, to->position, share),
                             lerp(target->fdcPosition, to->fdcPosition, share));
        glideView(*state, now);
    } else if (BallPullUI* ball = meter()) {
        if (const auto [to, share] = coming<BallDragUpdateEvent>(now); to && pulledTo)
            ball->setBallPosition(Vec2(lerp(*pulledTo, to->position, share)));
    }
}

void ActionPlayback::glideView(ReplayAimState& state, float now) {
    if (const auto [to, share] = coming<InputZoomEvent>(now); to) {
        // Adds just what is new since the last call: for a step of 10, a share of 0.3 shows 3, and
        // a share of 0.5 then adds 2.
        state.updateCameraZoom(to->delta * share - shownZoom);
        shownZoom = to->delta * share;
    }
    if (const auto [to, share] = coming<InputRotationEvent>(now); to) {
        state.updateCameraRotation(to->delta * share - shownRotation);
        shownRotation = to->delta * share;
    }
    // Moves by a share of the way that is left, from where the view stands by now.
    const auto [to, share] = coming<InputPanEvent>(now);
    // A full share is left to the step itself; stored in shownPan, it would make the division
    // below one by zero.
    const bool isOnWay = to && share < 1 && !MathUtil::isVectorNaN(to->delta);
    const auto view = isOnWay ? state.getAimingCameraInfo() : std::nullopt;
    if (!view) return;
    // With shares of 0.25 and then 0.5, the second call moves by 0.25 / 0.75, a third of what is
    // left, and so arrives at half of the whole way.
    state.updateCameraPan(lerp(view->first, to->delta, (share - shownPan) / (1 - shownPan)));
    shownPan = share;
}

// --- fingers

void ActionPlayback::setTarget(const TargetPositionUpdate& to) {
    // Kept even when there is no aiming state now, so that aimAgain can apply it later.
    target = to;
    ReplayAimState* state = aim();
    if (!state) return;
    state->setTarget(to.position, to.fdcPosition);
    // Letting go follows the last placement, so the aim is released at its final position.
    if (to.isBallDragEnd) state->letGo();
}

void ActionPlayback::aimAgain() {
    if (target) setTarget(*target);
}

// While aiming, the ring moves to where it was recorded: the finger was on another screen.
void ActionPlayback::dragBegins(const Vec3& place) {
    if (MathUtil::isVectorNaN(place)) return;
    // The starting point for gliding to the first drag update.
    pulledTo = place;
    if (ReplayAimState* state = aim()) return state->hold();
    if (BallPullUI* ball = meter()) ball->handleBallDragStart(Vec2(place));
}

void ActionPlayback::drag(const BallDragUpdateEvent& to) {
    if (MathUtil::isVectorNaN(to.position)) return;
    pulledTo = to.position;
    if (ReplayAimState* state = aim()) {
        // Places are converted for aiming, while the meter below gets the recorded position as it
        // is.
        if (to.mouse2Aimer) state->dragTo(onThisScreen(to.position), *to.mouse2Aimer);
    } else if (BallPullUI* ball = meter()) {
        ball->setBallPosition(Vec2(to.position));
    }
}

void ActionPlayback::dragEnds() {
    // Without a starting point the ball no longer glides until another drag begins.
    pulledTo.reset();
    // While aiming, the release comes from a target update marked as the end of the drag.
    if (aim()) return;
    if (BallPullUI* ball = meter()) ball->handleBallDragEnd();
}

// The same place on this screen: as far from the middle, measured by the height, so that cameras see the same there.
Vec2 ActionPlayback::onThisScreen(const Vec3& pixels) const {
    const Vec2 here = interface.world().part<Scenery>().screenSize();
    const auto& device = shot->deviceData;
    if (!device || device->verticalScreenResolution <= 0) return Vec2(pixels);
    const Vec2 there(float(device->horizontalScreenResolution), float(device->verticalScreenResolution));
    // From a screen of 1000 by 2000 to one of 600 by 1000, the point (700, 1500) lies (200, 500)
    // from the middle. Halved and added to the new middle (300, 500), this gives (400, 750).
    return here / 2.0f + (Vec2(pixels) - there / 2.0f) * (here.y / there.y);
}

// --- the states that are played in

static GameState* presentState() {
    const auto* states = GameStateManager::instance();
    return states ? states->getCurrentState() : nullptr;
}

ReplayAimSwingState* ActionPlayback::aimSwing() const { return dynamic_cast<ReplayAimSwingState*>(presentState()); }
ReplayAimState* ActionPlayback::aim() const { return aimSwing() ? aimSwing()->aiming() : nullptr; }

// This also finds the full swing meter while the player is still aiming, as both belong to one
// state. Callers that treat the two differently therefore have to ask aim first. Inactive nodes
// are searched too, so a hidden meter is found.
BallPullUI* ActionPlayback::meter() const {
    if (dynamic_cast<PuttingState*>(presentState())) return interface.findBelow<PuttingUI>(Inactive::Include);
    return aimSwing() ? interface.findBelow<FullSwingUI>(Inactive::Include) : nullptr;
}
// The interface must contain this window, shown or hidden, because the result is used without a
// test.
AimSwingStateUI& ActionPlayback::window() const { return *interface.findBelow<AimSwingStateUI>(Inactive::Include); }

}
