#include "play/ui/BallSpinAdjustController.h"

#include "physics/shots/GolfGameSettings.h"
#include "play/input/GolferEvents.h"
#include "play/modes/GearEvents.h"
#include "ui/theme/UISounds.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<BallAdjustMeter> ballAdjustMeterClass("BallAdjustMeter");
static const ComponentClass<BallSpinAdjustController> ballSpinAdjustControllerClass("BallSpinAdjustController");

static constexpr float METER_MIN = 0.23f, METER_MAX = 1;  // of a slider: where spin begins, and where it is whole

void BallAdjustMeter::describe(Fields<BallAdjustMeter>& f) {
    f("potential", &BallAdjustMeter::potential);
    f("current", &BallAdjustMeter::current);
    f.optional("isUpright", &BallAdjustMeter::isUpright);
}

void BallAdjustMeter::show(float least, float most, float now) {
    auto stretch = [this](Element& bar, float from, float to) {  // as far as the slider goes for these spins
        Vec2 low(0), high(1);
        low[isUpright] = (1 + BallSpinAdjustController::unScaleSpinVal(from)) / 2;
        high[isUpright] = (1 + BallSpinAdjustController::unScaleSpinVal(to)) / 2;
        bar.setAnchors(low, high);
        bar.setOffsets(Vec2(0), Vec2(0));
    };
    stretch(*potential, least, most);
    stretch(*current, std::min(now, 0.0f), std::max(now, 0.0f));
}

void BallSpinAdjustController::describe(Fields<BallSpinAdjustController>& f) {
    f.inherit<UIView>();
    f("forwardSpinMeter", &BallSpinAdjustController::forwardSpinMeter);
    f("sideSpinMeter", &BallSpinAdjustController::sideSpinMeter);
    f("forwardSpinSlider", &BallSpinAdjustController::forwardSpinSlider);
    f("sideSpinSlider", &BallSpinAdjustController::sideSpinSlider);
    f("spinBall", &BallSpinAdjustController::spinBall);
    f.optional("smallBallImage", &BallSpinAdjustController::smallBallImage);
    f.optional("clubImage", &BallSpinAdjustController::clubImage);
    f("ballNameLabel", &BallSpinAdjustController::ballNameLabel);
}

float BallSpinAdjustController::scaleSpinVal(float value) {
    const float size = std::abs(value);
    return size < METER_MIN ? 0 : std::copysign((size - METER_MIN) / (METER_MAX - METER_MIN), value);
}
float BallSpinAdjustController::unScaleSpinVal(float spin) {
    if (std::abs(spin) <= Ball::EPSILON) return 0;
    return std::copysign(std::abs(spin) * (METER_MAX - METER_MIN) + METER_MIN, spin);
}

void BallSpinAdjustController::created() {
    UIView::created();
    forwardSpinSlider->onValueChanged.subscribe(this, [this](float value) { handleForwardSpinChange(value); });
    sideSpinSlider->onValueChanged.subscribe(this, [this](float value) { handleSideSpinChange(value); });
    spinBall->spinDragged.subscribe(this, [this](float forwardSpin, float sideSpin) {
        forwardSpinSlider->setValue(unScaleSpinVal(std::clamp(forwardSpin, forward.least, forward.most)));
        sideSpinSlider->setValue(unScaleSpinVal(std::clamp(sideSpin, side.least, side.most)));
    });
}

void BallSpinAdjustController::enter(Golfer& newGolfer, Keep keep) {
    exit();
    golfer = newGolfer;
    if (keep == Keep::Nothing) {
        forward.now = side.now = 0;
        if (bounceSpinHandler) bounceSpinHandler->getInitialBounceSpinParams(forward.now, side.now);
        forwardSpinSlider->setValueSilently(unScaleSpinVal(forward.now));
        sideSpinSlider->setValueSilently(unScaleSpinVal(side.now));
    }
    clubChanged =
        eventBus().Subscribe<GolferActiveClubChangedEvent>(this, [this](const GolferActiveClubChangedEvent& event) {
            if (golfer && event.golfer && event.golfer->playerIndex == golfer->playerIndex) updateGear();
        });
    auto& hub = *EventHub::instance();
    hub.subscribe<SelectedGamePlayBallEvent>(this, [this](const SelectedGamePlayBallEvent& event) {
        if (golfer && event.inventoryBall) golfer->setBall(event.inventoryBall, true);
        updateGear();
    });
    hub.subscribe<SelectedGamePlayPinEvent>(this, [this](const SelectedGamePlayPinEvent& event) {
        if (golfer && event.selectedInventoryPins) golfer->updatePins(*event.selectedInventoryPins);
        updateGear();
    });
    updateGear();
    if (bounceSpinHandler) bounceSpinHandler->handleBounceParamsSet(forward.now, side.now);
}

// The larger of the two spins says how far out.
Vec2 BallSpinAdjustController::strikePlace() const {
    return normalized(Vec2(side.now, forward.now)) * std::max(std::abs(side.now), std::abs(forward.now));
}

void BallSpinAdjustController::exit() {
    if (EventBusRef::instanceValid()) eventBus().Unsubscribe(std::exchange(clubChanged, {}));
    if (EventHub::instanceValid()) EventHub::instance()->unsubscribe(this);
}

// True when the slider stands where it may; else it is moved there, which comes back with the limit's value.
bool BallSpinAdjustController::holdWithinLimits(Slider& slider, const Spin& spin, float value) {
    const float held = std::clamp(value, unScaleSpinVal(spin.least), unScaleSpinVal(spin.most));
    if (held == value) return true;
    slider.setValue(held);
    return false;
}

void BallSpinAdjustController::accept(Spin& spin, float value) {
    const float newSpin = std::clamp(scaleSpinVal(value), spin.least, spin.most);
    playSliderSound(spin, newSpin);
    spin.now = newSpin;
    updateMeters();
    if (bounceSpinHandler) bounceSpinHandler->handleBounceParamsSet(forward.now, side.now);
}

void BallSpinAdjustController::handleForwardSpinChange(float value) {
    if (!holdWithinLimits(*forwardSpinSlider, forward, value)) return;
    ForwardSpinUpdateEvent event;
    event.amount = value;
    eventBus().Publish(event);
    accept(forward, value);
}
void BallSpinAdjustController::handleSideSpinChange(float value) {
    if (!holdWithinLimits(*sideSpinSlider, side, value)) return;
    SideSpinUpdateEvent event;
    event.amount = value;
    eventBus().Publish(event);
    accept(side, value);
}

// A notch at each tenth.
void BallSpinAdjustController::playSliderSound(const Spin& spin, float newSpin) const {
    auto notch = [](float value) {
        const float rounded = std::nearbyint(std::abs(value) * 100) / 100;
        return rounded == 0 ? 0 : int(rounded * 10 + 1);
    };
    const int before = notch(spin.now), after = notch(newSpin);
    if (after != before) UISounds::playSfx(after > before ? "GP_SpinIncrementIncrease" : "GP_SpinIncrementDecrease");
}

void BallSpinAdjustController::updateSliderExtents() {
    const auto* settings = GolfGameSettings::instance();
    if (!golfer || !golfer->selectedClub || (settings && settings->debugSettings.maxAttribs)) {
        forward.least = side.least = -1;
        forward.most = side.most = 1;
    } else {
        side.most = std::clamp(golfer->getBallStat(BallStatType::BounceSideSpin) / 100, 0.0f, 1.0f);
        side.least = -side.most;
        forward.least = -std::clamp(golfer->getClubStat(ClubStatType::BackSpin) / 100, 0.0f, 1.0f);
        forward.most = std::clamp(golfer->getClubStat(ClubStatType::TopSpin) / 100, 0.0f, 1.0f);
    }
    // What is beyond them now comes back.
    for (auto [slider, spin] : {std::pair(sideSpinSlider.get(), &side), {forwardSpinSlider.get(), &forward}})
        slider->setValue(unScaleSpinVal(std::clamp(spin->now, spin->least, spin->most)));
}

void BallSpinAdjustController::updateGear() {
    updateSliderExtents();
    updateUI();
}

void BallSpinAdjustController::updateUI() {
    const auto* ball = golfer ? golfer->inventoryBall.get() : nullptr;
    if (ball && ball->config) {
        ballNameLabel->setText(ball->config->getName());
        spinBall->setBall(ball->ballId);
        if (smallBallImage) (void)GolfUIUtil::loadBallImageSetDefaultOnFail(ball->ballId, smallBallImage.get());
    }
    const auto* club = golfer && golfer->selectedClub ? golfer->selectedClub->config() : nullptr;
    if (club && clubImage) (void)clubImage->setResourceImageDefaultOnFail("Images/clubs/" + club->clubId);
    updateMeters();
}

void BallSpinAdjustController::updateMeters() {
    forwardSpinMeter->show(forward.least, forward.most, forward.now);
    sideSpinMeter->show(side.least, side.most, side.now);
    spinBall->spin(forward.now, side.now);
}

void BallSpinAdjustController::update() {
    if (auto amount = std::exchange(queuedForwardSpinUpdate, {})) forwardSpinSlider->setValue(*amount);
    if (auto amount = std::exchange(queuedSideSpinUpdate, {})) sideSpinSlider->setValue(*amount);
}

}
