/*
 * Turns the positions of two sliders into forward and side spin for the ball, within limits that
 * come from the golfer's club and ball. Drags on the ball's picture and queued replay values are
 * passed to the sliders too, so handleSpinChange is where they all become a spin, which it stores,
 * draws and hands to bounceSpinHandler. Sliders work in their own values, with a dead zone around
 * the middle, while the Spin fields hold -1 to 1. News of another club, ball or pin runs
 * updateGear, which must set the limits before it draws. These subscriptions last from enter() to
 * exit().
 */
#include "play/ui/BallSpinAdjustController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/input/SwingEvents.h"
#include "play/modes/GearInPlay.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<BallAdjustMeter> ballAdjustMeterClass("BallAdjustMeter");
static const ComponentClass<BallSpinAdjustController> ballSpinAdjustControllerClass("BallSpinAdjustController");

static constexpr float METER_MIN = 0.23f, METER_MAX = 1;  // of a slider: where spin begins, and where it is whole

// A blueprint may leave out isUpright; the bars then run along x.
void BallAdjustMeter::describe(Fields<BallAdjustMeter>& f) {
    f("potential", &BallAdjustMeter::potential);
    f("current", &BallAdjustMeter::current);
    f.optional("isUpright", &BallAdjustMeter::isUpright);
}

// Spins become slider values first, so that the bars end where the slider's handle would stand,
// dead zone included. The slider's -1 to 1 then becomes an anchor from 0 to 1: a spin of -0.5 is
// -0.615 on the slider and 0.1925 as an anchor.
void BallAdjustMeter::show(float least, float most, float now) {
    auto stretch = [this](Element& bar, float from, float to) {  // as far as the slider goes for these spins
        Vec2 low(0), high(1);
        // As an index, isUpright picks x when false and y when true; the other axis keeps 0 to 1,
        // the full breadth.
        low[isUpright] = (1 + BallSpinAdjustController::unScaleSpinVal(from)) / 2;
        high[isUpright] = (1 + BallSpinAdjustController::unScaleSpinVal(to)) / 2;
        bar.setAnchors(low, high);
        bar.setOffsets(Vec2(0), Vec2(0));
    };
    stretch(*potential, least, most);
    // One end is always zero spin, the middle at 0.5, so the bar grows from there to whichever
    // side the spin has.
    stretch(*current, std::min(now, 0.0f), std::max(now, 0.0f));
}

void BallSpinAdjustController::describe(Fields<BallSpinAdjustController>& f) {
    f.inherit<UIView>();
    f("forwardSpinMeter", &BallSpinAdjustController::forwardSpinMeter);
    f("sideSpinMeter", &BallSpinAdjustController::sideSpinMeter);
    f("forwardSpinSlider", &BallSpinAdjustController::forwardSpinSlider);
    f("sideSpinSlider", &BallSpinAdjustController::sideSpinSlider);
    f("spinBall", &BallSpinAdjustController::spinBall);
    f("clubImage", &BallSpinAdjustController::clubImage);
    f("ballNameLabel", &BallSpinAdjustController::ballNameLabel);
    f("topSpinLabel", &BallSpinAdjustController::topSpinLabel);
    f("backSpinLabel", &BallSpinAdjustController::backSpinLabel);
    f("ballAttributes", &BallSpinAdjustController::ballAttributes);
    f("otherBalls", &BallSpinAdjustController::otherBalls);
    f.method("previousBall", &BallSpinAdjustController::previousBall);
    f.method("nextBall", &BallSpinAdjustController::nextBall);
}

// A slider at 0.615 gives (0.615 - 0.23) / 0.77 = 0.5, and at -0.615 it gives -0.5. Below 0.23 to
// either side the spin is exactly 0.
float BallSpinAdjustController::scaleSpinVal(float value) {
    const float size = std::abs(value);
    return size < METER_MIN ? 0 : std::copysign((size - METER_MIN) / (METER_MAX - METER_MIN), value);
}
float BallSpinAdjustController::unScaleSpinVal(float spin) {
    // Without this a spin of zero would come out as 0.23, the edge of the dead zone, and not as
    // the middle.
    if (std::abs(spin) <= Ball::EPSILON) return 0;
    return std::copysign(std::abs(spin) * (METER_MAX - METER_MIN) + METER_MIN, spin);
}

void BallSpinAdjustController::created() {
    UIView::created();
    forwardSpinSlider->onValueChanged.subscribe(
        this, [this](float value) { handleSpinChange<ForwardSpinUpdateEvent>(*forwardSpinSlider, forward, value); });
    sideSpinSlider->onValueChanged.subscribe(
        this, [this](float value) { handleSpinChange<SideSpinUpdateEvent>(*sideSpinSlider, side, value); });
    // The picture reports spins, not slider values. They are clamped before they are converted, so
    // a drag past a limit rests on that limit.
    spinBall->spinDragged.subscribe(this, [this](float forwardSpin, float sideSpin) {
        forwardSpinSlider->setValue(unScaleSpinVal(std::clamp(forwardSpin, forward.least, forward.most)));
        sideSpinSlider->setValue(unScaleSpinVal(std::clamp(sideSpin, side.least, side.most)));
    });
}

void BallSpinAdjustController::enter(Golfer& newGolfer, Keep keep) {
    // Drops the subscriptions of an earlier entry, so that entering twice does not leave two sets
    // of them.
    exit();
    golfer = newGolfer;
    if (keep == Keep::Nothing) {
        forward.now = side.now = 0;
        // The handler may replace the zeros with starting values. The sliders then take them
        // silently, because the limits for this golfer are not worked out until updateGear below.
        if (bounceSpinHandler) bounceSpinHandler->getInitialBounceSpinParams(forward.now, side.now);
        forwardSpinSlider->setValueSilently(unScaleSpinVal(forward.now));
        sideSpinSlider->setValueSilently(unScaleSpinVal(side.now));
    }
    clubChanged = hear<GolferActiveClubChangedEvent>(this, [this](const GolferActiveClubChangedEvent& event) {
        // Another player's change of club must not move the limits of this one.
        if (golfer && event.golfer && event.golfer->playerIndex == golfer->playerIndex) updateGear();
    });
    hear<SelectedGamePlayBallEvent>(this, [this](const SelectedGamePlayBallEvent& event) {
        isBallSettled = event.lockedIn;
        if (golfer && event.inventoryBall) golfer->setBall(event.inventoryBall, true);
        updateGear();
    });
    hear<SelectedGamePlayPinEvent>(this, [this](const SelectedGamePlayPinEvent& event) {
        if (golfer && event.selectedInventoryPins) golfer->updatePins(*event.selectedInventoryPins);
        updateGear();
    });
    // Also runs when the spin was kept: the club or ball may have changed since, and a spin beyond
    // the new limits is pulled in.
    updateGear();
    // The handler gets the spin even if no slider moved during the entry.
    if (bounceSpinHandler) bounceSpinHandler->handleBounceParamsSet(forward.now, side.now);
}

// The larger of the two spins decides how far from the middle it lies.
Vec2 BallSpinAdjustController::strikePlace() const {
    // With side 0.6 and forward 0.8 the direction is (0.6, 0.8) and the distance 0.8, which gives
    // (0.48, 0.64). With both at 1 the place is still on the rim, not outside it.
    return normalized(Vec2(side.now, forward.now)) * std::max(std::abs(side.now), std::abs(forward.now));
}

void BallSpinAdjustController::exit() {
    // The token is emptied as it is handed over, so a second exit does not use the old one again.
    // The checks keep an exit during shutdown from touching a bus that is gone.
    if (EventBusRef::instanceValid()) eventBus().Unsubscribe(std::exchange(clubChanged, {}));
    if (EventHub::instanceValid()) EventHub::instance()->unsubscribe(this);
}

// A slider beyond its limits is moved back. That calls this again, with the limit's value.
template <class UpdateEvent>
void BallSpinAdjustController::handleSpinChange(Slider& slider, Spin& spin, float value) {
    const float low = unScaleSpinVal(spin.least), high = unScaleSpinVal(spin.most);
    if (const float held = std::clamp(value, low, high); held != value) return slider.setValue(held);
    if (low < value && value < high) {
        UpdateEvent event;
        // The event carries the slider's value and not the spin. The replay setters expect the
        // same measure, since update() gives their amounts to the slider unconverted.
        event.amount = value;
        eventBus().Publish(event);
    }
    // Converting to slider values and back can miss a limit by a rounding error, hence the second
    // clamp.
    const float newSpin = std::clamp(scaleSpinVal(value), spin.least, spin.most);
    // Must come before the new spin is stored, because the sound depends on the difference between
    // the two.
    playSliderSound(spin, newSpin);
    spin.now = newSpin;
    updateMeters();
    if (bounceSpinHandler) bounceSpinHandler->handleBounceParamsSet(forward.now, side.now);
}

// Clicks at each tenth between the limits.
void BallSpinAdjustController::playSliderSound(const Spin& spin, float newSpin) {
    auto rounded = [](float value) { return std::nearbyint(value * 100) / 100; };
    // Zero is notch 0, and the size alone counts: 0.18 lies in notch 2 and 0.22 in notch 3, so
    // going from one to the other clicks upwards. From -0.15 to 0.15 the notch stays 2 and nothing
    // sounds.
    auto notch = [](float value) { return value == 0 ? 0 : int(std::abs(value) * 10 + 1); };
    const float before = rounded(spin.now), after = rounded(newSpin);
    // Silent when either end of the step, rounded to hundredths, has reached a limit.
    if (std::min(before, after) <= spin.least || std::max(before, after) >= spin.most) return;
    if (notch(after) == notch(before)) return;
    UISounds::playSfx(notch(after) > notch(before) ? "GP_SpinIncrementIncrease" : "GP_SpinIncrementDecrease");
}

void BallSpinAdjustController::updateSliderExtents() {
    const auto* settings = GolfGameSettings::instance();
    // Without a golfer or a club there are no stats to read, so the whole range is open, as with
    // the debug setting.
    if (!golfer || !golfer->selectedClub || (settings && settings->debugSettings.maxAttribs)) {
        forward.least = side.least = -1;
        forward.most = side.most = 1;
    } else {
        // Stats are percentages. The ball limits side spin equally to both sides, while the club
        // limits forward spin separately: back spin 60 and top spin 35 give -0.6 to 0.35. Clamping
        // keeps zero within the limits, which the later clamps and meters count on.
        side.most = std::clamp(golfer->getBallStat(BallStatType::BounceSideSpin) / 100, 0.0f, 1.0f);
        side.least = -side.most;
        forward.least = -std::clamp(golfer->getClubStat(ClubStatType::BackSpin) / 100, 0.0f, 1.0f);
        forward.most = std::clamp(golfer->getClubStat(ClubStatType::TopSpin) / 100, 0.0f, 1.0f);
    }
    // A slider that is beyond the new limits comes back.
    for (auto [slider, spin] : {std::pair(sideSpinSlider.get(), &side), {forwardSpinSlider.get(), &forward}})
        slider->setValue(unScaleSpinVal(std::clamp(spin->now, spin->least, spin->most)));
}

void BallSpinAdjustController::updateGear() {
    updateSliderExtents();
    updateUI();
}

// Without a ball or a club, the parts that show it keep what they showed before.
void BallSpinAdjustController::updateUI() {
    const auto* ball = golfer ? golfer->inventoryBall.get() : nullptr;
    if (ball && ball->config) {
        ballNameLabel->setText(ball->config->getName());
        spinBall->setBall(ball->ballId);
        ballAttributes->setBallProgressionItem(ball->config);
    }
    const auto* club = golfer && golfer->selectedClub ? golfer->selectedClub->config() : nullptr;
    if (club) clubImage->setResourceImageDefaultOnFail("Images/clubs/" + club->clubId);
    const auto write = [](Label& label, const char* stat, float most) {
        // A limit of 0.35 is written as 35 percent. Back spin is stored as a negative limit, so
        // the caller turns its sign.
        label.setText(translate("inventory", stat) + " " + inPercent(std::to_string(int(std::lround(most * 100)))));
    };
    write(*topSpinLabel, "stat.top-spin", forward.most);
    write(*backSpinLabel, "stat.back-spin", -forward.least);
    // Needed even if no slider moved, because the limits that the meters show may have changed.
    updateMeters();
}

void BallSpinAdjustController::updateMeters() {
    forwardSpinMeter->show(forward.least, forward.most, forward.now);
    sideSpinMeter->show(side.least, side.most, side.now);
    spinBall->spin(forward.now, side.now);
}

// --- another ball

// The balls that everybody has and those that the player owns, in the order in which they are shown.
static std::vector<std::string> ballsOf(const Inventory& inventory) {
    std::vector<std::pair<int, std::string>> balls;
    // Until the game data is cached the list is empty, and changeBall then does nothing.
    if (const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData())
        for (const auto& [ballId, ball] : gameData->ballProgressionConfig) {
            const auto* owned = inventory.balls.get(ballId);
            // A hidden ball is listed only for a player who owns at least one.
            const bool isForAll = ball->refillType == RefillType::unlimited && !ball->metadata.hidden;
            if (isForAll || (owned && *owned && (*owned)->quantity > 0))
                balls.emplace_back(ball->metadata.orderId, ballId);
        }
    // Only the order number is compared; balls that share one stay in the order of the
    // configuration.
    std::ranges::stable_sort(balls, {}, &std::pair<int, std::string>::first);
    std::vector<std::string> ids;
    for (auto& [order, ballId] : balls) ids.push_back(std::move(ballId));
    return ids;
}

// The present ball may be used up and no longer in the list. Then the next one is the first, and the one
// before is the last.
void BallSpinAdjustController::changeBall(int steps) {
    const User& user = player();
    // selectedBag() is read below, so there must be a bag.
    if (isBallSettled || !golfer || user.inventory->bags.empty()) return;
    const auto balls = ballsOf(*user.inventory);
    if (balls.empty()) return;
    const auto present = std::ranges::find(balls, golfer->inventoryBall ? golfer->inventoryBall->ballId : "");
    const int count = int(balls.size());
    // For a missing ball the start lies just outside the list. With three balls, one step forward
    // from -1 gives 0, and one step back from 3 gives 5 % 3 = 2. Adding the count keeps the sum
    // from being negative when stepping back from 0.
    const int from = present != balls.end() ? int(present - balls.begin()) : steps > 0 ? -1 : count;
    const std::string& ballId = balls[std::size_t((from + steps + count) % count)];
    if (ballId == user.inventory->selectedBag().selectedBallId) return;
    // Held until the request ends, whether it succeeds or fails. The golfer's ball is not set here
    // but when SelectedGamePlayBallEvent is heard.
    ballLock = InputLock("SELECT_BALL_LOCK");
    getService<InventoryServiceApi>()
        .selectBall(user, ballId, "spinAdjust")
        .finally(this, [this] { ballLock.release(); })
        .ifPossible();  // the present ball stays
}

void BallSpinAdjustController::update() {
    // Taking the amount out applies it once; of several set before a frame, the last one counts.
    // It passes through the slider, so the limits hold for replays too.
    if (auto amount = std::exchange(queuedForwardSpinUpdate, {})) forwardSpinSlider->setValue(*amount);
    if (auto amount = std::exchange(queuedSideSpinUpdate, {})) sideSpinSlider->setValue(*amount);
}

}
