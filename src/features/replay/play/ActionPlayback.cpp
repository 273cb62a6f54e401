#include "features/replay/play/ActionPlayback.h"

#include "engine/describe/TypeName.h"
#include "engine/picture/Scenery.h"
#include "play/input/TargetAimer.h"
#include "play/states/GameStateManager.h"
#include "play/states/PuttingState.h"
#include "play/ui/AimSwingStateUI.h"
#include "play/ui/FullSwingUI.h"
#include "play/ui/PuttingUI.h"

namespace Game {

using namespace UserActions;

static constexpr float unsteady = 0.5f;  // seconds: when steps come that much too early or late, the clock is set anew
static constexpr float longestGlide = 0.12f;  // seconds: a little more than lies between two steps of one kind

ActionPlayback::ActionPlayback(PlaybackMode& mode, Node& interface) : mode(mode), interface(interface) {}

// --- what is played

static ActionPlayback::Step stepOf(const std::shared_ptr<ReplayUserAction>& action) {
    const auto newer = action->upToDate();
    return {newer ? newer : action, action->time};
}

ActionPlayback::Steps ActionPlayback::stepsOf(const ReplayShotData& shot) {
    Steps steps;
    float before = 0;  // a second beginning sets the clock back
    for (auto& action : shot.userActions) {
        const bool begins = dynamic_cast<const ShotStarted*>(action.get());
        if (steps.empty() && !begins) continue;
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

void ActionPlayback::cutFlyBys(Steps& steps) {
    for (;;) {
        const auto begin = first<FlyByStart>(steps), end = first<FlyByComplete>(steps);
        if (begin == steps.end() || end == steps.end() || end < begin) return;
        const float from = begin->time, length = end->time - from;
        for (auto step = begin; step != end; ++step) step->time = from;
        for (auto step = end; step != steps.end(); ++step) step->time -= length;
        steps.erase(end);
        steps.erase(begin);
    }
}

void ActionPlayback::start(std::shared_ptr<const ReplayShotData> newShot, Steps newSteps) {
    shot = std::move(newShot), steps = std::move(newSteps);
    isFollowing = false;
    next = 0;
    startedAt = interface.world().time.real - (steps.empty() ? 0 : steps.front().time);
    isNeedleActive = true;
    target.reset(), pulledTo.reset();
    lastTimes.clear();
    shownZoom = shownRotation = shownPan = 0;
    log.clear();
}

void ActionPlayback::follow(std::shared_ptr<const ReplayShotData> newShot) {
    start(std::move(newShot), {});
    isFollowing = true;
    taken = 0;
    takeNew();
}

// When a shot begins a second time, all steps before that are dropped.
void ActionPlayback::takeNew() {
    const auto& actions = shot->userActions;
    if (taken >= actions.size()) return;
    for (; taken < actions.size(); ++taken) {
        if (dynamic_cast<const ShotStarted*>(actions[taken].get())) steps.clear(), next = 0;
        steps.push_back(stepOf(actions[taken]));
    }
    const float due = steps.back().time - behind;
    if (std::abs(clock() - due) > unsteady) startedAt = interface.world().time.real - due;
}

float ActionPlayback::secondsLate() const { return next < steps.size() ? clock() - steps[next].time : -behind; }

float ActionPlayback::clock() const { return float(interface.world().time.real - startedAt); }

void ActionPlayback::catchUp() {
    if (!isFollowing && next < steps.size()) startedAt = interface.world().time.real - steps[next].time;
}

bool ActionPlayback::play() {
    if (isFollowing) takeNew();
    if (next >= steps.size())
        return isFollowing && (steps.empty() || !dynamic_cast<const ShotComplete*>(steps.back().action.get()));
    const float now = clock();
    if (steps[next].time - now >= 0) return glide(now), true;
    const Step step = steps[next++];  // the mode may begin another shot
    log.emplace_back(engine::detail::familyOf<ReplayUserAction>()->of(typeid(*step.action))->name);
    lastTimes[typeid(*step.action)] = step.time;
    perform(*step.action);
    return true;
}

// --- the table

template <class Action, class F>
static bool when(const ReplayUserAction& action, F then) {
    const auto* found = dynamic_cast<const Action*>(&action);
    if (found) then(*found);
    return found != nullptr;
}

void ActionPlayback::perform(const ReplayUserAction& action) {
    const auto onAim = [this](auto does) {
        if (ReplayAimState* state = aim()) does(*state);
    };
    const auto onBalls = [this](auto does) {
        if (auto* balls = window().getShotAdjustWindow()->getBallChangeController()) does(*balls);
    };
    const auto onPins = [this](auto does) {
        if (auto* pins = window().getShotAdjustWindow()->getPinChangeController()) does(*pins);
    };
    const auto spin = [this]() -> BallSpinAdjustController& {
        return *window().getShotAdjustWindow()->ballSpinAdjustController;
    };
    (void)(
        // the way through the shot
        when<ShotStarted>(action, [this](auto&) { isNeedleActive = true; }) ||
        when<PreAimMessage>(action, [this](auto& message) { mode.showMessage(message); }) ||
        when<GoToAim>(action, [this](auto&) { isNeedleActive = true, mode.goToAim(); }) ||
        when<GoToSwing>(action, [this](auto&) { isNeedleActive = true, mode.goToSwing(); }) ||
        when<GoToPutting>(action, [this](auto&) { isNeedleActive = true, mode.goToPutting(); }) ||
        when<TakeShot>(action, [this](auto&) { mode.takeShot(); }) ||
        // fingers
        when<DragBallStart2>(action,
                             [this](auto& drag) {
                                 if (const auto place = placeIn(drag.position)) dragBegins(*place);
                             }) ||
        when<DragBallUpdate3>(action, [this](auto& to) { drag(to); }) ||
        when<DragBallEnd>(action, [this](auto&) { dragEnds(); }) ||
        when<UserActions::TargetPositionUpdate>(action, [this](auto& to) { setTarget(to); }) ||
        when<UserActions::TargetRadiusUpdate>(
            action, [&](auto& ring) { onAim([&](auto&) { TargetAimer::current()->setRadius(ring.radius); }); }) ||
        when<NeedleAttributeUpdate>(action,
                                    [this](auto& needle) {
                                        NeedleAttributesUpdateEvent event;
                                        event.setNeedleSpeed(needle.needleSpeed);
                                        event.setOverShootNeedleSpeedAdditive(needle.overShootNeedleSpeedAdditive);
                                        event.setOverPowerNeedleSpeedPercent(needle.overPowerNeedleSpeedPercent);
                                        if (auto* swing = meter()) swing->updateNeedleAttributes(event);
                                    }) ||
        when<NeedlePositionUpdate>(action,
                                   [this](auto& needle) {
                                       if (!isNeedleActive) return;
                                       isNeedleActive = needle.isActive;
                                       NeedlePositionUpdateEvent event;
                                       event.position = needle.position, event.isActive = needle.isActive;
                                       event.currentMinAngle = needle.currentMin,
                                       event.currentMaxAngle = needle.currentMax;
                                       if (auto* swing = meter()) swing->updateNeedlePosition(event);
                                   }) ||
        // the view; the part of a step that was shown on the way there is taken off
        when<InputZoomUpdate>(action,
                              [&](auto& step) {
                                  onAim([&](auto& state) {
                                      state.updateCameraZoom(step.delta - std::exchange(shownZoom, 0));
                                  });
                              }) ||
        when<InputRotationUpdate>(action,
                                  [&](auto& step) {
                                      onAim([&](auto& state) {
                                          state.updateCameraRotation(step.delta - std::exchange(shownRotation, 0));
                                      });
                                  }) ||
        when<InputPanUpdate2>(action,
                              [&](auto& step) {
                                  shownPan = 0;
                                  if (const auto place = placeIn(step.delta))
                                      onAim([&](auto& state) { state.updateCameraPan(*place); });
                              }) ||
        // ball and pins
        when<SelectBall>(action, [this](auto& ball) { mode.selectBall(ball.ballId); }) ||
        when<BallChangeSelect>(action, [this](auto& ball) { mode.selectBall(ball.ballId); }) ||
        when<SelectPin>(action,
                        [this](auto& pins) { mode.selectPins(pins.pinIds.value_or(std::vector<std::string>())); }) ||
        when<PinChangeSelect>(action, [this](auto& pins) { mode.selectPins(pins.pinIds); }) ||
        // the window in which they are chosen
        when<BallAdjustBegin>(action, [this](auto&) { window().handleBallAdjustPress(true); }) ||
        when<BallAdjustEnd>(action, [this](auto&) { window().handleBallAdjustPress(false); }) ||
        when<BallChangeBegin>(action, [this](auto&) { window().getShotAdjustWindow()->onBallChangeButton(); }) ||
        when<PinChangeBegin>(action, [this](auto&) { window().getShotAdjustWindow()->onPinChangeButton(); }) ||
        when<SideSpinUpdate>(action, [&](auto& side) { spin().setReplaySideSpin(side.amount); }) ||
        when<ForwardSpinUpdate>(action, [&](auto& forward) { spin().setReplayForwardSpin(forward.amount); }) ||
        when<BallSelectPreview>(
            action, [&](auto& ball) { onBalls([&](auto& page) { page.handlePreviewBallSelect(ball.ballId); }); }) ||
        when<BallPreview>(
            action,
            [&](auto& ball) { onBalls([&](auto& page) { page.handlePreviewBall(ball.ballId, ball.opening); }); }) ||
        when<BallSortUpdate>(action,
                             [&](auto& sort) {
                                 onBalls(
                                     [&](auto& page) { page.handleBallSort(sort.ascending, sort.sortFilterIndex); });
                             }) ||
        when<BallScrollUpdated>(
            action, [&](auto& to) { onBalls([&](auto& page) { page.handleScrollRectPos(to.scrollPos); }); }) ||
        when<PinPreview>(
            action, [&](auto& pin) { onPins([&](auto& page) { page.handlePinPreview(pin.pinId, pin.opening); }); }) ||
        when<PinSortUpdate>(
            action,
            [&](auto& sort) { onPins([&](auto& page) { page.handleSort(sort.sortFilterIndex, sort.tabIndex); }); }) ||
        when<PinScrollUpdated>(
            action, [&](auto& to) { onPins([&](auto& page) { page.handleScrollRectPos(to.scrollPos); }); }) ||
        (mode.performOwn(action), true));
}

// --- between two steps

static bool glides(const ReplayUserAction& action) {
    const std::type_info& kind = typeid(action);
    return kind == typeid(DragBallUpdate3) || kind == typeid(UserActions::TargetPositionUpdate) ||
           kind == typeid(UserActions::TargetRadiusUpdate) || kind == typeid(InputZoomUpdate) ||
           kind == typeid(InputRotationUpdate) || kind == typeid(InputPanUpdate2);
}

// Finds the next step of this kind, unless something else happens before it. `share`: how far the player was on the way
// to it.
template <class Action>
const Action* ActionPlayback::coming(float now, float& share) {
    for (std::size_t i = next; i < steps.size() && glides(*steps[i].action); ++i) {
        const auto* action = dynamic_cast<const Action*>(steps[i].action.get());
        if (!action) continue;
        const auto last = lastTimes.find(typeid(Action));
        const float before = last == lastTimes.end() ? -1 : last->second;
        const float from = std::max(before, steps[i].time - longestGlide), way = steps[i].time - from;
        share = way > 0 ? std::clamp((now - from) / way, 0.0f, 1.0f) : 0;
        return share > 0 ? action : nullptr;
    }
    return nullptr;
}

void ActionPlayback::glide(float now) {
    float share = 0;
    ReplayAimState* state = aim();
    if (const auto* to = coming<DragBallUpdate3>(now, share); to && !state && pulledTo && meter())
        meter()->setBallPosition(Vec2(lerp(*pulledTo, to->position, share)));
    if (!state) return;
    if (const auto* to = coming<UserActions::TargetPositionUpdate>(now, share); to && target && !to->isBallDragEnd)
        state->setTarget(lerp(target->position, to->position, share),
                         lerp(target->fdcPosition, to->fdcPosition, share));
    if (const auto* to = coming<InputZoomUpdate>(now, share)) {
        state->updateCameraZoom(to->delta * share - shownZoom);
        shownZoom = to->delta * share;
    }
    if (const auto* to = coming<InputRotationUpdate>(now, share)) {
        state->updateCameraRotation(to->delta * share - shownRotation);
        shownRotation = to->delta * share;
    }
    // Moves by a share of the way that is left, from where the view stands by now.
    const auto* to = coming<InputPanUpdate2>(now, share);
    const auto place = to && share < 1 ? placeIn(to->delta) : std::nullopt;
    const auto view = place ? state->getAimingCameraInfo() : std::nullopt;
    if (!view) return;
    state->updateCameraPan(lerp(view->first, *place, (share - shownPan) / (1 - shownPan)));
    shownPan = share;
}

// --- fingers

void ActionPlayback::setTarget(const UserActions::TargetPositionUpdate& to) {
    target = to;
    ReplayAimState* state = aim();
    if (!state) return;
    state->setTarget(to.position, to.fdcPosition);
    if (to.isBallDragEnd) state->letGo();
}

void ActionPlayback::aimAgain() {
    if (target) setTarget(*target);
}

// While aiming, the ring moves to where it was recorded: the finger was on another screen.
void ActionPlayback::dragBegins(const Vec3& place) {
    pulledTo = place;
    if (ReplayAimState* state = aim()) return state->hold();
    if (BallPullUI* ball = meter()) ball->handleBallDragStart(Vec2(place));
}

void ActionPlayback::drag(const DragBallUpdate3& to) {
    const auto place = placeIn(to.position);
    if (!place) return;
    pulledTo = place;
    if (ReplayAimState* state = aim()) {
        if (to.mouse2Aimer) state->dragTo(onThisScreen(*place), *to.mouse2Aimer);
    } else if (BallPullUI* ball = meter()) {
        ball->setBallPosition(Vec2(*place));
    }
}

void ActionPlayback::dragEnds() {
    pulledTo.reset();
    if (aim()) return;
    if (BallPullUI* ball = meter()) ball->handleBallDragEnd();
}

// The same place on this screen: as far from the middle, measured by the height, so that cameras see the same there.
Vec2 ActionPlayback::onThisScreen(const Vec3& pixels) const {
    const Vec2 here = interface.world().part<Scenery>().screenSize();
    const auto& device = shot->deviceData;
    if (!device || device->verticalScreenResolution <= 0) return Vec2(pixels);
    const Vec2 there(float(device->horizontalScreenResolution), float(device->verticalScreenResolution));
    return here / 2.0f + (Vec2(pixels) - there / 2.0f) * (here.y / there.y);
}

// --- the states that are played in

static GameState* presentState() {
    const auto* states = GameStateManager::instance();
    return states ? states->getCurrentState() : nullptr;
}

ReplayAimSwingState* ActionPlayback::aimSwing() const { return dynamic_cast<ReplayAimSwingState*>(presentState()); }
ReplayAimState* ActionPlayback::aim() const { return aimSwing() ? aimSwing()->aiming() : nullptr; }

BallPullUI* ActionPlayback::meter() const {
    if (dynamic_cast<PuttingState*>(presentState())) return interface.findBelow<PuttingUI>(Inactive::Include);
    return aimSwing() ? interface.findBelow<FullSwingUI>(Inactive::Include) : nullptr;
}
AimSwingStateUI& ActionPlayback::window() const { return *interface.findBelow<AimSwingStateUI>(Inactive::Include); }

}
