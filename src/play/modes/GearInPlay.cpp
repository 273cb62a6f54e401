/*
 * Turns the choices in the player's bag into what the golfer holds and what the shot is computed
 * with. Choices arrive as inventory events or through `beginHole`, are looked up in the mode's
 * inventory and end in one of the two publish methods, which equip the golfer and tell the mode
 * and the subscribers. The remembered `lastBall` and `lastPins` also serve as the lock: inventory
 * events are turned away while `lockedIn` is set there, and `beginHole` opens it again by
 * publishing unlocked events. Clubs have no such lock and are held back by `isShotUnderWay`, which
 * `lockIn` sets and `beginShot` or `beginHole` clears.
 */
#include "play/modes/GearInPlay.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/InventoryServiceApi.h"
#include "play/input/ShotSetupManager.h"
#include "play/input/SwingEvents.h"
#include "play/modes/GolfGameModeBaseDriver.h"

namespace Game {

// An item without a config never counts as used up, nor does an unlimited one, even with a
// quantity of 0.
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
    // Without a ball the golfer keeps the one held before, although the publish method still
    // remembers and publishes the empty choice.
    if (!ball) return;
    // Has to come before the ball is moved into the golfer, since `ball` is empty afterwards.
    if (auto& config = ball->config)
        golfer.shotSetupData->ballParameters.updateBallConfig(ball->ballId, config->corMult);
    golfer.setBall(std::move(ball), false);
}

// The order matters: the golfer takes the pins first, then the ids are read back from the golfer
// because `pins` has been moved from, and the physics parameters follow once both are in place.
void givePins(Golfer& golfer, std::vector<std::shared_ptr<InventoryPin>> pins) {
    golfer.updatePins(std::move(pins));
    golfer.shotSetupData->pinParameters.pinIds = golfer.getEquippedPinIds();
    golfer.updateClubBagPhysicsParams();
}

// --- comes and goes

void GearInPlay::begin() {
    balls = std::make_unique<Published<SelectedGamePlayBallEvent>>([this](auto& tell) { tell(presentBall()); });
    pins = std::make_unique<Published<SelectedGamePlayPinEvent>>([this](auto& tell) { tell(presentPins()); });
    clubs = std::make_unique<Published<SelectedGamePlayClubsEvent>>();
    // Comes after the three publishers are made, so that a choice arriving from here on can be
    // passed on.
    followInventory();
}

// Unsubscribes first, so that no inventory event can come in while the publishers go. The publish
// methods still work afterwards: they test the pointers and just equip the golfer and tell the
// mode.
void GearInPlay::end() {
    if (auto* hub = EventHub::instance()) hub->unsubscribe(this);
    balls = nullptr;
    pins = nullptr;
    clubs = nullptr;
}

// These events tell what is in the player's bag; they also come once when the mode begins. If the gear changes during a
// swing, the player has to aim anew.
void GearInPlay::followInventory() {
    auto* hub = EventHub::instance();
    auto isFree = [](const auto& last) { return !last || !last->lockedIn; };
    // `takeBall` stands last because it acts at once. `isPlayersOwn` before it guarantees the
    // golfer that it dereferences. As long as nothing has been published, the choice counts as
    // free.
    hub->subscribe<InventoryBallSelectedEvent>(this, [this, isFree](const InventoryBallSelectedEvent& event) {
        if (event.inventoryBall && isPlayersOwn() && isFree(lastBall) && takeBall(event.inventoryBall->ballId))
            mode.forceIntoAimState();
    });
    hub->subscribe<InventoryPinSelectedEvent>(this, [this, isFree](const InventoryPinSelectedEvent& event) {
        // A missing pin becomes an empty id instead of being left out, so that the pins after it
        // keep their slots.
        std::vector<std::string> pinIds;
        for (auto& pin : event.inventoryPins) pinIds.push_back(pin ? pin->pinId : "");
        if (isPlayersOwn() && isFree(lastPins) && takePins(pinIds)) mode.forceIntoAimState();
    });
    // A club change during a shot is dropped here; `beginShot` makes up for it by filling the bag
    // from the mode's clubs again.
    auto followClubs = [this] {
        if (isPlayersOwn() && !isShotUnderWay && takeClubs()) mode.forceIntoAimState();
    };
    hub->subscribe<InventoryClubSelectedEvent>(this,
                                               [followClubs](const InventoryClubSelectedEvent&) { followClubs(); });
    hub->subscribe<InventoryClubUpdatedEvent>(this, [followClubs](const InventoryClubUpdatedEvent&) { followClubs(); });
}

// --- from one moment to the next

void GearInPlay::beginHole() {
    // Cleared before the early return, so that a hole without a bag or golfer does not inherit the
    // flag from the last shot.
    isShotUnderWay = false;
    if (!bag() || !mode.getGolfer()) return;
    setCorrectBallAndPublish(bag()->selectedBallId, false);
    setCorrectPinAndPublish(bag()->selectedPinIds, false);
    if (isPlayersOwn()) takeClubs();
}

void GearInPlay::beginShot() {
    // The flag is read and cleared in one go, so a second call for the same shot does nothing. On
    // the first shot of a hole `beginHole` has already cleared it; on the second, `lockIn` has set
    // it and the clubs are filled anew.
    if (!std::exchange(isShotUnderWay, false) || !isPlayersOwn()) return;
    takeClubs();
    if (mode.isGearFreeBeforeEachShot()) beginHole();
}

// Locks what the golfer really holds, not what the bag has selected, so a replaced ball stays the
// replaced one.
void GearInPlay::lockIn() {
    const Golfer* golfer = mode.getGolfer();
    if (!golfer) return;
    isShotUnderWay = true;
    publishSelectedGamePlayBallEvent(golfer->inventoryBall, true);
    publishSelectedGamePlayPinEvent(golfer->equippedPins, true);
}

// --- what is owned

const InventoryBag* GearInPlay::bag() const {
    const Inventory* inventory = mode.inventory();
    return inventory && !inventory->bags.empty() ? &inventory->selectedBag() : nullptr;
}

// Compares the inventories by address: a lent one is another object, even with the same contents.
// If this is true, golfer, bag and inventory all exist, which the take methods rely on.
bool GearInPlay::isPlayersOwn() const {
    const auto user = playerIfAny();
    return mode.getGolfer() && bag() && user && user->inventory.get() == mode.inventory();
}

std::shared_ptr<InventoryBall> GearInPlay::ownedBall(const std::string& ballId) const {
    return mode.inventory() ? findOwned(mode.inventory()->balls, ballId) : nullptr;
}
std::shared_ptr<InventoryPin> GearInPlay::ownedPin(const std::string& pinId) const {
    return mode.inventory() ? findOwned(mode.inventory()->pins, pinId) : nullptr;
}

// A ball that is not owned gives none, without a replacement. If there is no unlimited ball, the
// used-up one is returned after all.
std::shared_ptr<InventoryBall> GearInPlay::usableBall(const std::string& ballId) const {
    const auto ball = ownedBall(ballId);
    if (!ball || !isUsedUp(*ball)) return ball;
    for (auto& [id, other] : mode.inventory()->balls)
        if (other && other->config && other->config->refillType == RefillType::unlimited) return other;
    return ball;
}

GearInPlay::Pins GearInPlay::usablePins(const std::vector<std::string>& pinIds) const {
    Pins usable;
    for (const std::string& pinId : pinIds) {
        auto pin = ownedPin(pinId);
        usable.push_back(pin && isUsedUp(*pin) ? nullptr : std::move(pin));
    }
    return usable;
}

// --- what is played with

bool GearInPlay::takeBall(const std::string& ballId) {
    auto ball = usableBall(ballId);
    const auto& held = mode.getGolfer()->inventoryBall;
    // The same id with another config object counts as a new ball; a mere change of quantity does
    // not.
    if (!ball || (held && held->ballId == ball->ballId && held->config == ball->config)) return false;
    publishSelectedGamePlayBallEvent(std::move(ball), false);
    return true;
}

bool GearInPlay::takePins(const std::vector<std::string>& pinIds) {
    auto usable = usablePins(pinIds);
    const Pins worn = mode.getGolfer()->equippedPins.value_or(Pins());
    // Compares config pointers in order and skips empty slots: A, none, B equals A, B, none, but
    // B, A counts as a change.
    auto configs = [](const Pins& all) {  // whatever slots they are in
        std::vector<const PinProgressionItem*> found;
        for (auto& pin : all)
            if (pin) found.push_back(pin->config.get());
        return found;
    };
    if (configs(usable) == configs(worn)) return false;
    publishSelectedGamePlayPinEvent(std::move(usable), false);
    return true;
}

// Returns whether the club in hand has changed. The others do not matter: the aim decides which of them is used.
bool GearInPlay::takeClubs() {
    Golfer& golfer = *mode.getGolfer();
    auto* setups = ShotSetupManager::instance();
    if (!golfer.clubBag || !setups) return false;
    // The golfer keeps the same bag object and gets just its clubs replaced. The temporary bag has
    // to be destroyed by hand, after its clubs have been copied.
    ClubBag& filled = ClubFactory::createClubBag(*mode.clubs(), golfer);
    golfer.clubBag->clubs = filled.clubs;
    ClubFactory::destroyClubBag(&filled);
    if (!golfer.selectedClub) return false;
    // Noted before `handleClubChange`, since the club in hand may be another object afterwards.
    const auto* before = golfer.selectedClub->config();
    setups->handleClubChange(golfer, golfer.selectedClub->clubType);
    if (golfer.selectedClub->config() == before) return false;
    eventBus().Publish(GolferActiveClubChangedEvent(&golfer));
    if (clubs) clubs->publish({});
    return true;
}

void GearInPlay::setCorrectBallAndPublish(const std::string& selectedBallId, bool lockedIn) {
    publishSelectedGamePlayBallEvent(lockedIn ? ownedBall(selectedBallId) : usableBall(selectedBallId), lockedIn);
}

void GearInPlay::setCorrectPinAndPublish(const std::optional<std::vector<std::string>>& selectedPinIds, bool lockedIn) {
    // No list at all is passed on as such, which differs from a list of empty slots.
    if (!selectedPinIds) return publishSelectedGamePlayPinEvent(std::nullopt, lockedIn);
    Pins chosen;
    if (lockedIn)
        for (const std::string& pinId : *selectedPinIds) chosen.push_back(ownedPin(pinId));
    else
        chosen = usablePins(*selectedPinIds);
    publishSelectedGamePlayPinEvent(std::move(chosen), lockedIn);
}

void GearInPlay::publishSelectedGamePlayBallEvent(std::shared_ptr<InventoryBall> ball, bool lockedIn) {
    const SelectedGamePlayBallEvent event{.inventoryBall = std::move(ball), .lockedIn = lockedIn};
    // Remembered before anybody is told, so that whoever asks for the present choice during
    // `onBall` gets the new one. Without a golfer the event is still remembered and published.
    lastBall = event;
    if (Golfer* golfer = mode.getGolfer()) giveBall(*golfer, event.inventoryBall);
    onBall(event);
    if (balls) balls->publish(event);
}

void GearInPlay::publishSelectedGamePlayPinEvent(std::optional<std::vector<std::shared_ptr<InventoryPin>>> chosen,
                                                 bool lockedIn) {
    const SelectedGamePlayPinEvent event{.selectedInventoryPins = std::move(chosen), .lockedIn = lockedIn};
    lastPins = event;
    // The golfer gets an empty list if there are no slots, while the event keeps the difference.
    if (Golfer* golfer = mode.getGolfer())
        givePins(*golfer, event.selectedInventoryPins.value_or(std::vector<std::shared_ptr<InventoryPin>>()));
    onPins(event);
    if (pins) pins->publish(event);
}

const SelectedGamePlayBallEvent& GearInPlay::presentBall() {
    // Looked up once, if nothing has been published yet, and then kept. It is not locked in, so
    // the player can still choose, and a used-up ball is not replaced here.
    if (!lastBall) lastBall = {.inventoryBall = bag() ? ownedBall(bag()->selectedBallId) : nullptr};
    return *lastBall;
}

const SelectedGamePlayPinEvent& GearInPlay::presentPins() {
    if (!lastPins) {
        // Filled even without a bag, so that the reference returned below is valid; the event then
        // holds no pins.
        lastPins.emplace();
        if (bag()) lastPins->selectedInventoryPins = mode.inventory()->getInventoryPins(bag()->selectedPinIds);
    }
    return *lastPins;
}

}
