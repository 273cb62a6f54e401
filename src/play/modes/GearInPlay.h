#pragma once
#include "core/events/EventHub.h"
#include "engine/object/Event.h"
#include "models/Inventory.h"

namespace Game {

class Golfer;
class GolfGameModeBaseDriver;

// What the player has chosen to play with. Once it is locked in, a new choice counts from the next hole on,
// or in practice from the next shot on. The running mode publishes these events, and a new subscriber gets
// the present choice.
struct SelectedGamePlayBallEvent : EventHubEvent {
    std::shared_ptr<InventoryBall> inventoryBall;
    bool lockedIn = false;
};

struct SelectedGamePlayClubsEvent : EventHubEvent {};  // the club in hand has changed, or has got better

struct SelectedGamePlayPinEvent : EventHubEvent {
    // One for each slot, none for an empty slot. Nothing at all if the bag has no slots.
    std::optional<std::vector<std::shared_ptr<InventoryPin>>> selectedInventoryPins;
    bool lockedIn = false;

    std::optional<std::vector<std::shared_ptr<PinProgressionItem>>> getProgressionItems() const {
        return eachPin<std::shared_ptr<PinProgressionItem>>([](const InventoryPin& pin) { return pin.config; });
    }
    std::optional<std::vector<std::string>> getPinIds() const {  // an empty text for an empty slot
        return eachPin<std::string>([](const InventoryPin& pin) { return pin.pinId; });
    }

private:
    template <class T, class Get>
    std::optional<std::vector<T>> eachPin(Get get) const {
        if (!selectedInventoryPins) return std::nullopt;
        std::vector<T> values;
        for (auto& pin : *selectedInventoryPins) values.push_back(pin ? get(*pin) : T());
        return values;
    }
};

// What the local player plays with: the clubs, the ball and the pins.
//
// The first shot of a hole locks in ball and pins; in practice each shot does so for itself. Until then a new choice
// counts at once, even in the middle of a swing, which then begins anew. Clubs may be changed before each shot. A
// change that comes while a ball is on its way waits for the next shot. A mode that lends the player its own gear
// ignores all these choices.
//
// After each change the golfer gets the new gear at once. Then the mode is told, and a frame later everybody who
// subscribes to the events above. A new subscriber gets the present choice.
class GearInPlay final : public Object {
public:
    explicit GearInPlay(GolfGameModeBaseDriver& mode) : mode(mode) {}

    // --- from one moment to the next
    void beginHole();  // from here on, what the player's bag holds counts
    void beginShot();  // the shot is about to be set up
    void lockIn();     // the shot is on its way

    // --- for modes that settle it themselves
    // A ball that is used up is replaced by the first unlimited one, unless it is locked in.
    void setCorrectBallAndPublish(const std::string& selectedBallId, bool lockedIn);
    // Pins that are used up or not owned leave their slot empty, unless they are locked in.
    void setCorrectPinAndPublish(const std::optional<std::vector<std::string>>& selectedPinIds, bool lockedIn);
    void publishSelectedGamePlayBallEvent(std::shared_ptr<InventoryBall> ball, bool lockedIn);
    void publishSelectedGamePlayPinEvent(std::optional<std::vector<std::shared_ptr<InventoryPin>>> pins, bool lockedIn);

    std::shared_ptr<InventoryBall> ownedBall(const std::string& ballId) const;  // or none; so does the next one
    std::shared_ptr<InventoryPin> ownedPin(const std::string& pinId) const;

    Event<const SelectedGamePlayBallEvent&> onBall;  // for the mode, after the golfer has got the ball
    Event<const SelectedGamePlayPinEvent&> onPins;

    bool isPlayersOwn() const;  // the gear is not lent: the player's choice counts

    // `begin` comes when the mode is loaded, `end` when it goes. Only in between does anybody hear of the gear, and do
    // the player's choices count.
    void begin();
    void end();

private:
    using Pins = std::vector<std::shared_ptr<InventoryPin>>;
    const SelectedGamePlayBallEvent& presentBall();
    const SelectedGamePlayPinEvent& presentPins();
    void followInventory();
    const InventoryBag* bag() const;  // none when the mode knows no player
    std::shared_ptr<InventoryBall> usableBall(const std::string& ballId) const;
    Pins usablePins(const std::vector<std::string>& pinIds) const;
    // Gives these to the golfer. Returns whether they differ from the present ones.
    bool takeBall(const std::string& ballId);
    bool takePins(const std::vector<std::string>& pinIds);
    bool takeClubs();

    GolfGameModeBaseDriver& mode;
    std::optional<SelectedGamePlayBallEvent> lastBall;
    std::optional<SelectedGamePlayPinEvent> lastPins;
    bool isShotUnderWay = false;  // from its launch until the next one is set up
    std::unique_ptr<Published<SelectedGamePlayBallEvent>> balls;
    std::unique_ptr<Published<SelectedGamePlayPinEvent>> pins;
    std::unique_ptr<Published<SelectedGamePlayClubsEvent>> clubs;
};

// For any golfer, also one whose shots come from records: sets what the golfer holds, and what the next
// shot is computed with.
void giveBall(Golfer& golfer, std::shared_ptr<InventoryBall> ball);
void givePins(Golfer& golfer, std::vector<std::shared_ptr<InventoryPin>> pins);  // a slot may be empty

}
