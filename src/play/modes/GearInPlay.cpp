#include "play/modes/GearInPlay.h"

#include "features/equipment/InventoryEvents.h"
#include "play/modes/GolfGameModeBaseDriver.h"

namespace Game {

template <class T>
static bool isUsedUp(const T& owned) {
    return owned.quantity == 0 && owned.config && owned.config->refillType != RefillType::unlimited;
}

template <class T>
static std::shared_ptr<T> findOwned(const Map<std::string, std::shared_ptr<T>>& all, const std::string& id) {
    auto found = all.find(id);
    return found == all.end() ? nullptr : found->second;
}

// --- to a golfer

void giveBall(Golfer& golfer, std::shared_ptr<InventoryBall> ball) {
    if (!ball) return;
    if (auto& config = ball->config)
        golfer.shotSetupData->ballParameters.updateBallConfig(ball->ballId, config->corMult);
    golfer.setBall(std::move(ball), false);
}

void givePins(Golfer& golfer, std::vector<std::shared_ptr<InventoryPin>> pins) {
    golfer.updatePins(std::move(pins));
    golfer.shotSetupData->pinParameters.pinIds = golfer.getEquippedPinIds();
    golfer.updateClubBagPhysicsParams();
}

// --- comes and goes

void GearInPlay::begin() {
    balls = std::make_unique<Published<SelectedGamePlayBallEvent>>([this](auto& tell) { tell(presentBall()); });
    pins = std::make_unique<Published<SelectedGamePlayPinEvent>>([this](auto& tell) { tell(presentPins()); });
    followInventory();
}

void GearInPlay::end() {
    if (auto* hub = EventHub::instance()) hub->unsubscribe(this);
    balls = nullptr;
    pins = nullptr;
}

void GearInPlay::followInventory() {
    auto* hub = EventHub::instance();
    hub->subscribe<InventoryBallSelectedEvent>(this, [this](const InventoryBallSelectedEvent& event) {
        if (!mode.getGolfer() || (lastBall && lastBall->lockedIn) || !event.inventoryBall) return;
        publishSelectedGamePlayBallEvent(event.inventoryBall, false);
        mode.forceIntoAimState();
    });
    hub->subscribe<InventoryPinSelectedEvent>(this, [this](const InventoryPinSelectedEvent& event) {
        if (!mode.getGolfer() || (lastPins && lastPins->lockedIn)) return;
        publishSelectedGamePlayPinEvent(event.inventoryPins, false);
        mode.forceIntoAimState();
    });
}

// --- what is owned

std::shared_ptr<InventoryBall> GearInPlay::ownedBall(const std::string& ballId) const {
    return mode.inventory() ? findOwned(mode.inventory()->balls, ballId) : nullptr;
}
std::shared_ptr<InventoryPin> GearInPlay::ownedPin(const std::string& pinId) const {
    return mode.inventory() ? findOwned(mode.inventory()->pins, pinId) : nullptr;
}

// --- what is played with

void GearInPlay::setCorrectBallAndPublish(const std::string& selectedBallId, bool lockedIn) {
    auto ball = ownedBall(selectedBallId);
    if (!lockedIn && ball && isUsedUp(*ball)) {
        auto isUnlimited = [](const auto& entry) {
            return entry.second && entry.second->config && entry.second->config->refillType == RefillType::unlimited;
        };
        auto& owned = mode.inventory()->balls;
        if (auto found = std::ranges::find_if(owned, isUnlimited); found != owned.end()) ball = found->second;
    }
    publishSelectedGamePlayBallEvent(std::move(ball), lockedIn);
}

void GearInPlay::setCorrectPinAndPublish(const std::optional<std::vector<std::string>>& selectedPinIds, bool lockedIn) {
    if (!selectedPinIds) return publishSelectedGamePlayPinEvent(std::nullopt, lockedIn);
    std::vector<std::shared_ptr<InventoryPin>> usable;
    for (const std::string& pinId : *selectedPinIds) {
        auto pin = ownedPin(pinId);
        usable.push_back(!lockedIn && pin && isUsedUp(*pin) ? nullptr : std::move(pin));
    }
    publishSelectedGamePlayPinEvent(std::move(usable), lockedIn);
}

void GearInPlay::publishSelectedGamePlayBallEvent(std::shared_ptr<InventoryBall> ball, bool lockedIn) {
    const SelectedGamePlayBallEvent event{.inventoryBall = std::move(ball), .lockedIn = lockedIn};
    lastBall = event;
    if (Golfer* golfer = mode.getGolfer()) giveBall(*golfer, event.inventoryBall);
    onBall(event);
    if (balls) balls->publish(event);
}

void GearInPlay::publishSelectedGamePlayPinEvent(std::optional<std::vector<std::shared_ptr<InventoryPin>>> chosen,
                                                 bool lockedIn) {
    const SelectedGamePlayPinEvent event{.selectedInventoryPins = std::move(chosen), .lockedIn = lockedIn};
    lastPins = event;
    if (Golfer* golfer = mode.getGolfer())
        givePins(*golfer, event.selectedInventoryPins.value_or(std::vector<std::shared_ptr<InventoryPin>>()));
    onPins(event);
    if (pins) pins->publish(event);
}

const SelectedGamePlayBallEvent& GearInPlay::presentBall() {
    const Inventory* inventory = mode.inventory();
    if (!lastBall)
        lastBall = {.inventoryBall = inventory && !inventory->bags.empty()
                                         ? ownedBall(inventory->selectedBag().selectedBallId)
                                         : nullptr};
    return *lastBall;
}

const SelectedGamePlayPinEvent& GearInPlay::presentPins() {
    if (!lastPins) {
        lastPins.emplace();
        const Inventory* inventory = mode.inventory();
        if (inventory && !inventory->bags.empty())
            lastPins->selectedInventoryPins = inventory->getInventoryPins(inventory->selectedBag().selectedPinIds);
    }
    return *lastPins;
}

}
